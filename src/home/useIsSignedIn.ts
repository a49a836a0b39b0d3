import { usePushSession } from '../push/session';

/** Before that the server refuses every read. */
export function useIsSignedIn(): boolean {
  const { ready, identity } = usePushSession().auth;
  return ready && identity !== null;
}
