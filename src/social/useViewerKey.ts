import { usePushSession } from '../push/session';

/** Names one person's view of something; null while nobody is known to be signed in. */
export function useViewerKey(what: string): string | null {
  const { ready, identity, version } = usePushSession().auth;
  return ready && identity !== null ? `${version}\n${what}` : null;
}
