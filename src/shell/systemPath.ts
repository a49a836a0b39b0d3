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

/** What the start screen believes of its address, so that nobody outside may say it. */
const TOLD_TO_START = /(?:^|[?#&])(?:deleted|expired|returnTo|withdrawalId|source)(?:[=#&]|$)/;
/** The router decodes a link so many times, and each time takes it apart anew. */
const DECODINGS = 3;

function asRouterReads(text: string): string {
  let read = text;
  for (let pass = 0; pass < DECODINGS; pass += 1) {
    read = read
      .replace(/[\t\n\r]/g, '')
      .replace(/%([0-9a-f]{2})/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16)));
  }
  return read.replace(/[\t\n\r]/g, '');
}

function withoutStartParams(link: string): string {
  const mark = link.search(/[?#]/);
  if (mark < 0) return link;
  const told = link.slice(mark + 1).split('&');
  const kept = told.filter((part) => !TOLD_TO_START.test(asRouterReads(part)));
  return kept.length === 0 ? link.slice(0, mark) : link.slice(0, mark + 1) + kept.join('&');
}

/** Every address that reaches the app from outside passes here before anything opens. */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }): string {
  if (isStripeReturnUrl(path)) return redirectStripeReturnPath(path, initial, forwardPaymentReturn);
  const allowed = allowExternalPath(
    typeof path === 'string' ? redirectRetiredTradePath(redirectGuildInvitePath(path)) : path,
    initial,
  );
  if (isBareLink(allowed)) return withoutStartParams(allowed);
  if (!initial) return allowed;
  const invite = guildInviteCodeOfRoute(allowed);
  return invite !== null && rememberPendingGuildInvite(invite) ? '/' : allowed;
}
