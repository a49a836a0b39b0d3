import { openTab } from '../../ui/openTab';

type Router = {
  navigate: (path: '/profile') => void;
  dismissTo?: (path: '/profile') => void;
  push: (path: `/u/${string}`) => void;
};
type User = { userId?: string | null; handle?: string | null };

/** Opens someone's profile: the viewer's own is a tab, and one without a username has no page. */
export function profileOpener(
  router: Router,
  { userId, handle }: User,
  viewerId: string | null | undefined,
): (() => void) | undefined {
  if (viewerId && userId === viewerId) return () => openTab('/profile', router);
  return handle ? () => router.push(`/u/${encodeURIComponent(handle)}`) : undefined;
}
