/*
 * Carries a visitor's route across sign-in with two effects that meet only in what was remembered.
 * The first stores the route and leaves while nobody is signed in; the second waits for a
 * signed-in user on /home, then takes the link and pushes it.
 */
import { useGlobalSearchParams, usePathname, useRootNavigationState, useRouter } from 'expo-router';
import { useEffect } from 'react';
import { guildInviteCodeOfRoute, signedOutRoute } from './linkRules';
import { rememberPendingGuildInvite } from './pendingGuildInvite';
import { rememberLink, takeRememberedLink } from './rememberedLink';
import { useSignedIn } from './signedIn';
import { useLeave } from './useLeave';

/**
 * An invite code goes to the pending invite; any other route, or a code refused there, is kept as
 * a link.
 */
function rememberRoute(route: string) {
  const invite = guildInviteCodeOfRoute(route);
  if (invite === null || !rememberPendingGuildInvite(invite)) rememberLink(route);
}

/** Sends a signed-out visitor of a shareable screen to the start, and back once they are in. */
export function SignInGate(): null {
  const { ready, identity } = useSignedIn();
  const router = useRouter();
  const leave = useLeave();
  const path = usePathname();
  const params = useGlobalSearchParams();
  const canNavigate = Boolean(useRootNavigationState()?.key);
  const signedIn = ready && identity !== null;
  // Stays null until ready, so nobody is sent away while the sign-in is still unknown.
  const replayRoute =
    ready && identity === null && canNavigate ? signedOutRoute(path, params) : null;

  useEffect(() => {
    if (replayRoute === null) return;
    rememberRoute(replayRoute);
    leave();
  }, [replayRoute, leave]);

  useEffect(() => {
    if (!signedIn || !canNavigate || path !== '/home') return;
    const route = takeRememberedLink();
    if (route !== null) router.push(route);
  }, [signedIn, canNavigate, path, router]);

  return null;
}
