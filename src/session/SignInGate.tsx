import { useGlobalSearchParams, usePathname, useRootNavigationState, useRouter } from 'expo-router';
import { useEffect } from 'react';
import { useSignIn } from '../platform/signIn';
import { guildInviteCodeOfRoute, signedOutRoute } from './linkRules';
import { rememberPendingGuildInvite } from './pendingGuildInvite';
import { rememberLink, takeRememberedLink } from './rememberedLink';

function rememberRoute(route: string) {
  const invite = guildInviteCodeOfRoute(route);
  if (invite === null || !rememberPendingGuildInvite(invite)) rememberLink(route);
}

/** Sends a signed-out visitor of a shareable screen to the start, and back once they are in. */
export function SignInGate(): null {
  const { ready, user } = useSignIn();
  const router = useRouter();
  const path = usePathname();
  const params = useGlobalSearchParams();
  const canNavigate = Boolean(useRootNavigationState()?.key);
  const signedIn = ready && user !== null;
  const replayRoute = ready && !user && canNavigate ? signedOutRoute(path, params) : null;

  useEffect(() => {
    if (replayRoute === null) return;
    rememberRoute(replayRoute);
    router.dismissTo('/');
  }, [replayRoute, router]);

  useEffect(() => {
    if (!signedIn || !canNavigate || path !== '/home') return;
    const route = takeRememberedLink();
    if (route !== null) router.push(route);
  }, [signedIn, canNavigate, path, router]);

  return null;
}
