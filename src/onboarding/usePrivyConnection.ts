/*
 * Decides whether the start screen has to wait for the sign-in service, and keeps trying to
 * connect while it does. Waiting means that the service is not ready, or that it is ready but has
 * not brought back a stored user. Timers, a return to the foreground and the user's tap all go
 * through one attempt function, which lets only one try run at a time. An answer that there is no
 * session ends the wait for those stored users.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { isAppActive, onAppActive } from '../platform/appState';
import { useSignIn } from '../platform/signIn';
import { reconnectPrivy } from '../session/signInConnection';
import { useLatest } from '../ui/useLatest';
import { useMounted } from '../ui/useMounted';

export const PRIVY_FIRST_RETRY_MS = 8_000;
export const PRIVY_RETRY_GAP_MS = 10_000;
export const WALLET_RELOAD_GAP_MS = 30_000;

type Watch = {
  watching: boolean;
  isReady: boolean;
  hasUser: boolean;
  /** A sign-in or sign-out is under way. */
  busy: boolean;
};

type Reason = 'timer' | 'foreground' | 'tap';

/** Whether the start screen still has to wait for the sign-in service, which it keeps calling. */
export function usePrivyConnection({ watching, isReady, hasUser, busy }: Watch) {
  const { client, storedUsers } = useSignIn();
  const [dismissedKey, setDismissedKey] = useState<string | null>(null);
  const [foreground, setForeground] = useState(isAppActive);
  const [retrying, setRetrying] = useState(false);

  // Sorted, so the same users in another order give the same key: 'b' and 'a' make 'a b'. With no
  // stored users it is empty.
  const savedKey = storedUsers
    .map(({ id }) => id)
    .sort()
    .join(' ');
  const savedSession = savedKey !== '';
  // Dismissal is tied to the key, so a different set of stored users is waited for again.
  const unrestored =
    watching && isReady && !hasUser && savedSession && !busy && dismissedKey !== savedKey;
  const waiting = watching && (!isReady || unrestored);

  const live = useLatest({ client, isReady, hasUser, savedKey, waiting });
  const isMounted = useMounted();

  useEffect(() => {
    if (hasUser) setDismissedKey(null);
  }, [hasUser]);

  const flight = useRef<Promise<void> | null>(null);
  const lastReload = useRef(0);
  const attempt = useCallback(
    (reason: Reason): Promise<void> => {
      if (flight.current) return flight.current;
      const { client: asked, isReady: started, savedKey: askedKey } = live.current;
      // A tap may reload the wallet at any time, a timer only 30 seconds after the last reload,
      // and a return to the foreground not at all. After a reload at 8 s, timer tries at 18 and 28
      // s go without one, and the try at 38 s may reload.
      const mayReload =
        reason === 'tap' ||
        (reason === 'timer' && Date.now() - lastReload.current >= WALLET_RELOAD_GAP_MS);
      const run = async () => {
        try {
          const result = await reconnectPrivy(asked, {
            // Read when asked, so a user who arrives during the try is noticed.
            hasUser: () => live.current.hasUser,
            reloadWallet: !started && mayReload,
            onWalletReload: () => {
              lastReload.current = Date.now();
            },
          });
          if (result === 'no-session' && askedKey && isMounted()) setDismissedKey(askedKey);
        } catch {
          // The schedule asks again.
        } finally {
          flight.current = null;
        }
      };
      flight.current = run();
      return flight.current;
    },
    [isMounted, live],
  );

  useEffect(() => {
    if (!waiting || !foreground) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let ended = false;
    const schedule = (delay: number) => {
      timer = setTimeout(async () => {
        await attempt('timer');
        // The next delay starts when a try has ended. The flag is needed because clearing the
        // timer cannot stop a callback that is already waiting for its try.
        if (!ended) schedule(PRIVY_RETRY_GAP_MS);
      }, delay);
    };
    // A ready service is asked at once for the missing user; one still starting gets eight seconds
    // to do so by itself.
    schedule(unrestored ? 0 : PRIVY_FIRST_RETRY_MS);
    return () => {
      ended = true;
      clearTimeout(timer);
    };
  }, [waiting, unrestored, foreground, attempt]);

  useEffect(
    () =>
      onAppActive((active) => {
        setForeground(active);
        if (active && live.current.waiting) void attempt('foreground');
      }),
    [attempt, live],
  );

  const retry = useCallback(async () => {
    if (!live.current.waiting) return;
    setRetrying(true);
    // Lets a running try end first, because attempt would only hand back that one, without the
    // reload a tap allows. The wait may be over by then, so it is checked again.
    await flight.current;
    if (live.current.waiting && isMounted()) await attempt('tap');
    if (isMounted()) setRetrying(false);
  }, [attempt, isMounted, live]);

  return { waiting, savedSession, retry, retrying };
}
