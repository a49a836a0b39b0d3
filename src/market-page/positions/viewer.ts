import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { sameValue } from '../../lib/sameValue';
import type { Holding } from '../../markets/holding';
import { ownAccount } from '../../people/ownAccount';
import type { MarketDetail } from '../../server/records/markets';
import { getSignedIn, useSignedIn } from '../../session/signedIn';
import { useReading } from '../../ui/useReading';
import { subscribeMoneySettled } from '../../wallet/tradingAccount';
import type { Game } from '../sports/game';
import type { ViewerAccountRead } from './viewerPosition';
import { createViewerRun } from './viewerRun';

/** Who looks at the page, and what they hold of it. */
export type Viewer = {
  userId: string | null;
  handle: string | null;
  avatarUrl?: string;
  /** The position in the page's own market. */
  position: Holding | null;
  /** All that are on the page, those on the game's other lines too, with shares left. */
  holdings: readonly Holding[];
  /** The first read has ended, whatever came of it. */
  settled: boolean;
  /** Asked at the press: the positions are as the server told them since the page is in front. */
  maySell: () => boolean;
  /** It takes a while to learn what may be sold, now that the page is back in front. */
  saleWaits: boolean;
};

type Wanted = {
  conditionId: string | null;
  detail: MarketDetail | null;
  /** When the reading began that brought the detail. */
  readAt: number;
  game: Game | null;
  focused: boolean;
  reloads: number;
  takeAhead: () => ViewerAccountRead | undefined;
};

type Known = Omit<Viewer, 'handle' | 'avatarUrl' | 'maySell' | 'saleWaits'>;

/** What is known sooner than this needs no look of its own. */
const NOTICED_MS = 800;

const NOBODY: Known = {
  userId: null,
  position: null,
  holdings: [],
  settled: false,
};

const isHeld = ({ currentSharesBalance }: Holding) => (currentSharesBalance ?? 0) > 0;

export function useViewer({
  conditionId,
  detail,
  readAt,
  game,
  focused,
  reloads,
  takeAhead,
}: Wanted): Viewer {
  const auth = useSignedIn();
  const [known, setKnown] = useState(NOBODY);
  const [isUnsure, setUnsure] = useState(false);
  const run = useRef<ReturnType<typeof createViewerRun>>(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: asked to reload, the page looks anew.
  useEffect(() => {
    if (!focused || !conditionId) return;
    let isOver = false;
    const judge = () => setUnsure(!run.current?.isFresh());
    run.current = createViewerRun({
      isCurrent: () => !isOver && getSignedIn() === auth,
      ahead: takeAhead(),
      publish({ found, ...person }) {
        judge();
        setKnown((before) => {
          const next = { ...before, ...person, settled: true };
          if (found) {
            const { position, positions } = found;
            next.position = position && isHeld(position) ? position : null;
            next.holdings = positions.filter(isHeld);
          }
          return sameValue(next, before) ? before : next;
        });
      },
    });
    const timer = setTimeout(judge, NOTICED_MS);
    const stopHearing = subscribeMoneySettled(() => run.current?.again());
    return () => {
      clearTimeout(timer);
      stopHearing();
      isOver = true;
      run.current = undefined;
    };
  }, [conditionId, focused, auth, reloads, takeAhead]);

  const lines = game?.lines;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new run reads for itself.
  useEffect(() => {
    if (detail) void run.current?.read(detail, readAt, lines);
  }, [detail, readAt, lines, focused, auth, reloads]);

  const isHolder = known.holdings.length > 0;
  const { value: account } = useReading(ownAccount, isHolder ? 'viewer' : null);
  const profile = account?.userId === known.userId ? account?.profile : undefined;
  const handle = profile?.handle?.trim() || profile?.displayName?.trim() || null;
  const avatarUrl = profile?.avatarUrl ?? undefined;

  const maySell = useCallback(() => run.current?.isFresh() ?? false, []);
  const saleWaits = isHolder && isUnsure;
  // Under a trade sheet the page stays in sight, and keeps its place.
  return useMemo(
    () => ({ ...known, handle, avatarUrl, maySell, saleWaits }),
    [known, handle, avatarUrl, maySell, saleWaits],
  );
}
