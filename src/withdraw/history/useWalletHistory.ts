/*
 * Gives a screen one category of the signed-in user's history and keeps it fresh. The reading is
 * keyed by identity and category, and it confirms the account with the server before any history
 * is fetched. Each result then decides whether polling goes on: a pending item turns it on, and a
 * result without one turns it off.
 */
import { useState } from 'react';
import { abortError } from '../../lib/abort';
import type { WalletHistoryItem } from '../../money/history/item';
import { getMe } from '../../server/endpoints/accounts';
import { useSignedIn } from '../../session/signedIn';
import { createReading } from '../../ui/reading';
import { useReading } from '../../ui/useReading';
import { readWalletHistory, type WalletHistoryCategory } from './readWalletHistory';
import type { WalletHistoryResult } from './sources';

const POLL_MS = 15_000;

type Wanted = { identity: string; category: WalletHistoryCategory };

const walletHistory = createReading(
  'wallet history',
  async ({ identity, category }: Wanted, signal): Promise<WalletHistoryResult> => {
    // Handed down through all the readers, so that an aborted reading throws at the next step and
    // sends no further requests for the old account.
    const beforeDispatch = () => {
      if (signal.aborted) throw abortError('History account is no longer current');
    };
    const { userId } = await getMe({ beforeDispatch });
    // The session may have changed since the key was made. Without this, one user's history could
    // be kept under another's identity.
    if (userId !== identity) throw new Error('History account mismatch');
    return readWalletHistory(category, userId, { beforeDispatch });
  },
  { keptMs: 60_000, ofMoney: true },
);

export type WalletHistoryView = {
  items: readonly WalletHistoryItem[];
  notice?: string;
  /** The rows of the last good read stay beside it. */
  error: string | null;
  loading: boolean;
  refreshing: boolean;
  signedIn: boolean;
  refresh: () => void;
};

/** One category of the signed-in user's history, read on while something in it is under way. */
export function useWalletHistory(category: WalletHistoryCategory): WalletHistoryView {
  const { ready, identity } = useSignedIn();
  const [polls, setPolls] = useState(false);
  const { value, error, waiting, busy, refreshing, again } = useReading(
    walletHistory,
    identity === null ? null : { identity, category },
    {
      everyMs: polls ? POLL_MS : undefined,
    },
  );
  // No value yet counts as nothing pending, so polling waits for the first result.
  const pending = value?.items.some((item) => item.pending) ?? false;
  // Sets state during render, which React allows for a component's own state. The comparison is
  // needed, as an unconditional call would render without end.
  if (pending !== polls) setPolls(pending);
  // Until the session is ready the user counts as signed in and the view as loading, so a
  // signed-out state doesn't flash up at the start.
  const signedIn = !ready || identity !== null;
  return {
    items: value?.items ?? [],
    notice: value?.notice,
    error: error === undefined ? null : 'History could not be updated. Please try again.',
    loading: signedIn && (!ready || waiting || busy),
    refreshing,
    signedIn,
    refresh: again,
  };
}
