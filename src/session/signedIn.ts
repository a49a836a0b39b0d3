import { createContext, useContext } from 'react';
import { getPushAuthRender, type PushAuthRender } from '../push/session';

/** Who uses the app; the same object for as long as nothing changes. */
export type SignedIn = PushAuthRender;

/** Filled at the root, so that a change reaches every screen within one frame. */
export const SignedInContext = createContext<SignedIn>(getPushAuthRender());

export const useSignedIn = (): SignedIn => useContext(SignedInContext);

/** For work that outlives a render: who it is at this moment. */
export const getSignedIn = (): SignedIn => getPushAuthRender();

/** Before that the server refuses every read. */
export function useIsSignedIn(): boolean {
  const { ready, identity } = useSignedIn();
  return ready && identity !== null;
}
