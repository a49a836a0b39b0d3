/*
 * Checks on mount whether the account can be deleted, and deletes it with the forfeit figure from
 * that check. `look` fills `check` and `note`, `remove` sends the request, and both go through
 * `leave` once the server says that the account is gone. `busy` starts out true because the first
 * look begins on mount.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { isRecord } from '../lib/record';
import { ApiError } from '../server/apiError';
import { deleteAccount, getAccountDeletion } from '../server/endpoints/accounts';
import { noteAccountDeleted } from '../session/deletedAccount';
import { useSignedIn } from '../session/signedIn';
import { useMounted } from '../ui/useMounted';
import { type AccountDeletionCheck, readAccountDeletion } from './accountDeletion';
import { useSignOut } from './useSignOut';

const UNREAD = 'Your account couldn’t be checked. Nothing was deleted.';
const CHANGED = 'Something has changed on your account. Look at it again before you go on.';
const UNSURE =
  'We couldn’t confirm that your account was deleted. Check your connection and try again.';

const isDeleted = (error: unknown) =>
  error instanceof ApiError && error.status === 401 && error.code === 'ACCOUNT_DELETED';

/**
 * Asks what stands in the way of deleting the account, and deletes it. `onKept` hears of a deletion
 * that failed after its sheet was put away.
 */
export function useAccountDeletion(userId: string, onKept: (text: string) => void) {
  const { identity } = useSignedIn();
  const signOut = useSignOut();
  const [check, setCheck] = useState<AccountDeletionCheck | null>(null);
  const [note, setNote] = useState<string | null>(null);
  const [busy, setBusy] = useState(true);
  const isHere = useMounted();
  const isRunning = useRef(false);

  const leave = useCallback(async () => {
    if (identity !== null) noteAccountDeleted(identity);
    await signOut({ deleted: '1' });
  }, [identity, signOut]);

  const look = useCallback(
    async (failure: string) => {
      setBusy(true);
      try {
        const reply = readAccountDeletion(await getAccountDeletion(userId));
        // A reply about another account counts as a failed check, so its figures don't reach
        // `check`.
        if (reply.userId !== userId) throw new Error('Account changed.');
        setCheck(reply);
      } catch (error) {
        // The account is already gone, so this leaves as a successful deletion does. `busy` stays
        // true, which gives no second try meanwhile.
        if (isDeleted(error)) return leave();
        setNote(failure);
      }
      setBusy(false);
    },
    [userId, leave],
  );

  useEffect(() => {
    void look(UNREAD);
  }, [look]);

  async function remove() {
    // The ref changes at once, while `busy` only shows after a render, so a second tap in between
    // is stopped here.
    if (!check?.canDelete || isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    setNote(null);
    try {
      await deleteAccount(userId, check.forfeitAtomic);
      await leave();
    } catch (error) {
      if (isDeleted(error)) await leave();
      else {
        const text = isRecord(error) && error.status === 409 ? CHANGED : UNSURE;
        if (!isHere()) return onKept(text);
        setNote(text);
        // Fetches fresh figures and clears `busy`. If this look fails too, UNSURE replaces the
        // note set above; if it succeeds, that note stays.
        await look(UNSURE);
      }
    } finally {
      isRunning.current = false;
    }
  }

  const retry = () => {
    setNote(null);
    void look(UNREAD);
  };
  return { check, note, busy, remove, retry };
}
