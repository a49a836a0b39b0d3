/*
 * Ties one migration flow to the signed-in identity and the current push guard, and offers it as a
 * React hook. The flow is made in a memo, read through useSyncExternalStore, active only while the
 * screen has focus and the app is in front, and refreshed when the connection returns. A change of
 * identity or guard makes a new flow, and both effects then move over to it.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { isAppActive, onAppActive } from '../../platform/appState';
import { randomUuid } from '../../platform/crypto';
import {
  getPushAuthGuard,
  getPushState,
  isCurrentPushGuard,
  subscribePushState,
} from '../../push/session';
import { onConnectionBack } from '../../server/connection';
import {
  cancelFundingMigration,
  checkFundingMigration,
  confirmFundingMigration,
  getFundingMigration,
  previewFundingMigration,
} from '../../server/endpoints/funding';
import { serverNow } from '../../server/serverClock';
import { useSignedIn } from '../../session/signedIn';
import {
  createFundingMigration,
  type FundingMigration,
  type MigrationSetup,
  type MigrationView,
} from '../../wallet/fundingMigration';
import { followMigration } from '../../wallet/openMigration';
import {
  clearPendingMigration,
  readPendingMigration,
  savePendingMigration,
} from '../../wallet/pendingMigration';
import { moneySettled } from '../../wallet/tradingAccount';

const SETUP: MigrationSetup = {
  getFundingMigration,
  checkFundingMigration,
  previewFundingMigration,
  confirmFundingMigration,
  cancelFundingMigration,
  readPendingMigration,
  savePendingMigration,
  clearPendingMigration,
  randomUuid,
  serverNow,
  moneySettled,
  followMigration,
};

export type ShownMigration = MigrationView &
  Pick<FundingMigration, 'review' | 'confirm' | 'cancel' | 'check' | 'refresh'> & {
    identity: string | null;
  };

/** The conversion of the signed-in person's older balance, followed while it is in front of them. */
export function useFundingMigration(): ShownMigration {
  const { ready, identity: signedIn } = useSignedIn();
  const identity = ready ? signedIn : null;
  // The result is dropped: the subscription is there to render again on a push change, so that the
  // guard read next is current.
  useSyncExternalStore(subscribePushState, getPushState);
  const guard = getPushAuthGuard();
  const { authEpoch, version } = guard ?? {};
  // biome-ignore lint/correctness/useExhaustiveDependencies: a guard is its epoch and its version.
  const flow = useMemo(() => {
    // The flow outlives this render, so it gets a test to call and not a fixed answer. It fails
    // with no identity, with another identity's guard, or once the guard is no longer current.
    const isCurrent = () =>
      identity !== null && guard?.identity === identity && isCurrentPushGuard(guard);
    return createFundingMigration(identity ?? '', isCurrent, SETUP);
  }, [identity, authEpoch, version]);
  const view = useSyncExternalStore(flow.subscribe, flow.get);

  useFocusEffect(
    useCallback(() => {
      flow.setActive(isAppActive());
      const forget = onAppActive(flow.setActive);
      return () => {
        // Unsubscribing comes first, so that a return of the app can't activate a flow whose
        // screen has lost focus.
        forget();
        flow.setActive(false);
      };
    }, [flow]),
  );
  useEffect(
    () =>
      onConnectionBack(() => {
        if (flow.get().phase === 'unavailable') void flow.refresh();
      }),
    [flow],
  );
  const { review, confirm, cancel, check, refresh } = flow;
  return { ...view, identity, review, confirm, cancel, check, refresh };
}
