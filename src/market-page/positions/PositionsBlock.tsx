/*
 * Shows the viewer's positions on a market page, and the sheet that shares one of them as a PnL
 * card. Holdings arrive already repriced, their names are resolved from the page's rows and the
 * game's board, and a card handed up through onShare becomes the state that opens the sheet.
 * Without holdings nothing is drawn, though the hooks above that return still run.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { Holding } from '../../markets/holding';
import { PnlCard2 } from '../../people/share/PnlCard2';
import type { PnlShareCard } from '../../people/share/pnlShareCard';
import { ShareSheet } from '../../people/share/ShareSheet';
import { GrowIn } from '../GrowIn';
import { usePage } from '../page';
import { useLiveHoldings } from './liveHoldings';
import { MyPositions } from './MyPositions';
import { positionName } from './positionName';

/** What the viewer holds here. It grows in when it first arrives, and later just comes back. */
export function PositionsBlock({ above = 0, gap = 0 }: { above?: number; gap?: number }) {
  const { focused, viewer, held } = usePage();
  const { handle, avatarUrl } = viewer;
  const holdings = useLiveHoldings();
  const nameOf = usePositionNames();
  const me = useMemo(
    () => ({ handle: handle ?? 'trader', avatarUri: avatarUrl }),
    [handle, avatarUrl],
  );
  const [shared, setShared] = useState<PnlShareCard | null>(null);
  // Written in an effect, so the first render with positions still reads false and animates; when
  // the block comes back after being empty, it reads true.
  const wasShown = useRef(false);
  const isShown = holdings.length > 0;
  const isTold = holdings.some(({ totalPnlUsd }) => totalPnlUsd !== null);
  useEffect(() => {
    if (isShown) wasShown.current = true;
    // Drops the shared card once no position has a total PnL or the page loses focus, so the sheet
    // doesn't reopen when focus returns.
    if (!isTold || !focused) setShared(null);
  }, [isShown, isTold, focused]);
  if (!isShown) return null;
  return (
    <>
      <GrowIn animate={!wasShown.current} from={{ marginBottom: -gap }} to={{ marginTop: above }}>
        <MyPositions
          holdings={holdings}
          nameOf={nameOf}
          reason={held.reasonText}
          me={me}
          onShare={setShared}
        />
      </GrowIn>
      {shared ? (
        <ShareSheet title="Share your PnL" onClose={() => setShared(null)}>
          <PnlCard2 d={shared} />
        </ShareSheet>
      ) : null}
    </>
  );
}

function usePositionNames() {
  const { view, game } = usePage();
  const { tabs, board } = game ?? {};
  return useCallback(
    (holding: Holding) => positionName(holding, view, tabs ?? [], board?.title ?? ''),
    [view, tabs, board],
  );
}
