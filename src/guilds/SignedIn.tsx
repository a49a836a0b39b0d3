import { Fragment, type ReactNode } from 'react';
import { useSignIn } from '../platform/signIn';

/** Waits for the session, without which the server refuses every read; nothing passes to another person. */
export function SignedIn({ children }: { children: ReactNode }) {
  const { user } = useSignIn();
  return user ? <Fragment key={user.id}>{children}</Fragment> : null;
}
