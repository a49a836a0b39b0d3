import { forwardPaymentReturn } from '../platform/paymentReturn';
import {
  allowExternalPath,
  guildInviteCodeOfRoute,
  isBareLink,
  isStripeReturnUrl,
  redirectGuildInvitePath,
  redirectRetiredTradePath,
  redirectStripeReturnPath,
} from '../session/linkRules';
import { rememberPendingGuildInvite } from '../session/pendingGuildInvite';

/** Every address that reaches the app from outside passes here before anything opens. */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }): string {
  if (isStripeReturnUrl(path)) return redirectStripeReturnPath(path, initial, forwardPaymentReturn);
  const allowed = allowExternalPath(
    typeof path === 'string' ? redirectRetiredTradePath(redirectGuildInvitePath(path)) : path,
    initial,
  );
  // The start screen believes what its address tells, so nobody outside may add to it.
  if (isBareLink(allowed)) return allowed.replace(/[?#].*/s, '');
  if (!initial) return allowed;
  const invite = guildInviteCodeOfRoute(allowed);
  return invite !== null && rememberPendingGuildInvite(invite) ? '/' : allowed;
}
