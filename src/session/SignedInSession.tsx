import type { ReactNode } from 'react';
import { usePushSession } from '../push/session';
import { SignedInContext } from './signedIn';

/** Asks the sign-in service who is there, once for the whole app. */
export function SignedInSession({ children }: { children: ReactNode }) {
  return <SignedInContext value={usePushSession().auth}>{children}</SignedInContext>;
}
