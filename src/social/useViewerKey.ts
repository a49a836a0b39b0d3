import { useSignedIn } from '../session/signedIn';

/** Names one person's view of something; null while nobody is known to be signed in. */
export function useViewerKey(what: string): string | null {
  const { ready, identity, version } = useSignedIn();
  return ready && identity !== null ? `${version}\n${what}` : null;
}
