import type { ReactNode } from 'react';
import { useModerationSlot } from './moderationSlot';

type Props = {
  authorId?: string | null;
  children?: ReactNode;
  /** In place of what a blocked account has made. */
  fallback?: ReactNode;
};

/** Hides what an account that the viewer has blocked has made. */
export function ModeratedContent({ authorId, children, fallback = null }: Props) {
  const { isBlocked } = useModerationSlot();
  return authorId && isBlocked(authorId) ? fallback : children;
}
