import { useCallback, useEffect, useRef, useSyncExternalStore } from 'react';
import { getPushAuthGuard, subscribePushState } from '../../push/session';
import { readViewerAccount, type ViewerAccountRead } from './viewerPosition';

/** Older than this, the first look at the page reads the account anew. */
const FRESH_MS = 10_000;

const isPersonKnown = () => getPushAuthGuard()?.identity != null;

/** Begins to read who looks, and what they own, while the page doesn't know its market yet. */
export function useViewerAhead(isWanted: boolean): () => ViewerAccountRead | undefined {
  const begun = useRef<{ account: ViewerAccountRead; at: number }>(undefined);
  // After a start it takes a moment until that is certain.
  const isKnown = useSyncExternalStore(subscribePushState, isPersonKnown, isPersonKnown);
  useEffect(() => {
    const account = isWanted && isKnown ? readViewerAccount() : null;
    if (account) begun.current = { account, at: Date.now() };
  }, [isWanted, isKnown]);
  return useCallback(() => {
    const taken = begun.current;
    begun.current = undefined;
    return taken && Date.now() - taken.at < FRESH_MS ? taken.account : undefined;
  }, []);
}
