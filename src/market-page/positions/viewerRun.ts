import { capturePushAuth, isCurrentPushGuard, type PushAuthGuard } from '../../push/session';
import { getMe } from '../../server/endpoints/accounts';
import type { MarketDetail } from '../../server/records/markets';
import type { GameLine } from './positionBinding';
import {
  loadViewerPosition,
  onlyWhile,
  readViewerAccount,
  type ViewerPosition,
} from './viewerPosition';

/** News of the viewer; what is left out stands. */
export type ViewerNews = {
  userId?: string;
  found?: Pick<ViewerPosition, 'position' | 'positions'>;
};

type Options = { isCurrent: () => boolean; publish: (news: ViewerNews) => void };

/** Finds out who looks and what they hold, for as long as one look at the page lasts. */
export function createViewerRun({ isCurrent, publish }: Options) {
  // Overlaps the read of the market, and serves the first look for positions.
  let account = readViewerAccount({ isCurrent }) ?? undefined;
  let wanted: { market: MarketDetail; lines?: readonly GameLine[] } | null = null;
  let isReading = false;
  let holdsNothing = false;
  let fresh: PushAuthGuard | null = null;

  /** Without their positions, people still write notes and like them. */
  async function identify(): Promise<void> {
    fresh = null;
    const guard = capturePushAuth();
    const isWanted = () => isCurrent() && isCurrentPushGuard(guard);
    if (!guard?.identity || !isWanted()) return publish({});
    const me = await getMe(onlyWhile(isWanted)).catch(() => null);
    if (!isWanted()) return;
    publish(me?.userId === guard.identity ? { userId: me.userId } : {});
  }

  async function look({ market, lines }: NonNullable<typeof wanted>): Promise<void> {
    const answer = await loadViewerPosition(market, { isCurrent, account, lines }).catch(
      () => null,
    );
    account = undefined;
    if (!isCurrent()) return;
    if (!answer || !isCurrentPushGuard(answer.guard)) return identify();
    const { userId, guard, stale, position, positions } = answer;
    fresh = stale ? null : guard;
    publish(stale ? { userId } : { userId, found: { position, positions } });
    const awaitsLines = market.sports?.gameKey !== undefined && !lines;
    holdsNothing = !stale && positions.length === 0 && !awaitsLines;
  }

  return {
    /** After each read of the market, and once the lines of its game are known. */
    async read(market: MarketDetail, lines?: readonly GameLine[]): Promise<void> {
      wanted = { market, lines };
      if (isReading) return;
      isReading = true;
      while (wanted && !holdsNothing && isCurrent()) {
        const next: NonNullable<typeof wanted> = wanted;
        wanted = null;
        await look(next);
      }
      isReading = false;
    },
    /** What is shown is known to be true, so that it may be sold. */
    isFresh: () => isCurrent() && isCurrentPushGuard(fresh),
  };
}
