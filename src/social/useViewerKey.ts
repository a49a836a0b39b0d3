import { useSignedIn } from '../session/signedIn';

/** Names one person's view of something: what somebody began there isn't for the next one. */
export const useViewerKey = (what: string): string => `${useSignedIn().version}\n${what}`;
