import { Fragment, type ReactNode } from 'react';
import { useSignedIn } from '../session/signedIn';

/** Waits for the session, without which the server refuses every read; nothing passes to another person. */
export function SignedIn({ children }: { children: ReactNode }) {
  const { identity } = useSignedIn();
  return identity ? <Fragment key={identity}>{children}</Fragment> : null;
}
