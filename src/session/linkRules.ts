/*
 * Decides which links from outside may open a screen, and rewrites those whose address has
 * changed. splitLink cuts a link into path segments and a raw query, and allowedTarget matches
 * them against a fixed list of screens and builds a new route from checked values, so other
 * parameters are dropped. allowExternalPath, externalRoute and signedOutRoute all rest on these
 * two steps. The redirect functions work on the whole link with their own patterns and return it
 * unchanged when it isn't theirs.
 */
import { SITE_HOST } from '../platform/site';

export const STRIPE_URL_SCHEME = 'murn';
export const GUILD_INVITE_HOST = `www.${SITE_HOST}`;

const SEGMENT_LIMIT = 200;
const LAUNCHER_SEGMENT = 'expo-development-client';
const TOOL_LINK = /^exps?:/i;

// biome-ignore lint/suspicious/noControlCharactersInRegex: control characters are what it refuses.
const FORBIDDEN = /[\\/?#\s\u0000-\u001f\u007f]/;

type Parts = { segments: string[]; query: string };
/**
 * Null is a link that can't be accepted; an empty segment list is a valid link that names no
 * screen.
 */
type Split = Parts | 'launcher' | null;

const escaped = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
const SITE = `(?:www\\.)?${escaped(SITE_HOST)}`;

const WEB_LINK = new RegExp(`^https://${SITE}(/.*)?$`, 'is');
const INVITE_LINK = new RegExp(
  `^(?:https://${SITE}|[a-z][a-z0-9+.-]*://)/invite/([^/?#]+)/?(?:[?#]|$)`,
  'i',
);
const RETIRED_TRADE_LINK =
  /^(?:[a-z][a-z0-9+.-]*:\/\/(?:\/|[^/?#]*\/--\/)?|\/)?trade\/limit\/?(?:[?#]|$)/i;
const RETIRED_MARKET = /[?&]market=(0x[0-9a-f]{64})(?:[&#]|$)/i;
const STRIPE_RETURN = new RegExp(
  `^${STRIPE_URL_SCHEME}://(?:safepay|financial_connections_redirect)/?(?:[?#]|$)`,
  'i',
);
const INVITE_ROUTE = /^\/guilds\/join\?code=([^&#?/]+)$/;

function decoded(text: string): string | null {
  try {
    return decodeURIComponent(text);
  } catch {
    return null;
  }
}

function segmentsOf(text: string): string[] {
  // All leading slashes go, but only one trailing slash. '/u//ana' keeps its empty middle segment,
  // giving three segments, which allowedTarget refuses.
  const trimmed = text.replace(/^\/+/, '').replace(/\/$/, '');
  return trimmed === '' ? [] : trimmed.split('/');
}

function pathSegments(address: string): string[] | 'launcher' | null {
  if (/^https?:\/\//i.test(address)) {
    const web = WEB_LINK.exec(address);
    return web ? segmentsOf(web[1] ?? '') : null;
  }
  const remainder = /^[a-z][a-z0-9+.-]*:\/\/(.*)$/is.exec(address)?.[1];
  if (remainder === undefined) return segmentsOf(address);
  if (TOOL_LINK.test(address)) {
    const tool = /^[^/]+(?:\/(?:--(?:\/(.*))?)?)?$/s.exec(remainder);
    return tool ? segmentsOf(tool[1] ?? '') : null;
  }
  const first = remainder.split('/', 1)[0];
  return first === LAUNCHER_SEGMENT ? 'launcher' : segmentsOf(remainder);
}

function splitLink(link: string): Split {
  // The fragment is cut before the query is sought, so a question mark after # never starts a
  // query.
  const [address = ''] = link.split('#', 1);
  const mark = address.indexOf('?');
  const rest = mark < 0 ? address : address.slice(0, mark);
  const segments = pathSegments(rest);
  if (segments === null || segments === 'launcher') return segments;
  return { segments, query: mark < 0 ? '' : address.slice(mark + 1) };
}

/**
 * The first match wins and stays encoded: code=A&code=B gives A. A name without an equals sign
 * gives an empty string, which safeSegment refuses.
 */
function queryValue(query: string, name: string): string | null {
  for (const part of query.split('&')) {
    const equals = part.indexOf('=');
    if ((equals < 0 ? part : part.slice(0, equals)) === name) {
      return equals < 0 ? '' : part.slice(equals + 1);
    }
  }
  return null;
}

/** The value encoded for a path, or null when it could mean anything but one plain segment. */
function safeSegment(raw: string | null | undefined): string | null {
  const value = raw ? decoded(raw) : null;
  // The checks run on the decoded text, so %2E%2E and a%2Fb are refused as '..' and 'a/b'.
  // Decoding happens once: a%252Fb becomes a%2Fb, passes, and is encoded back to a%252Fb.
  if (!value || value.length > SEGMENT_LIMIT || value === '.' || value === '..') return null;
  if (FORBIDDEN.test(value)) return null;
  try {
    // Throws on half of a surrogate pair, which then counts as a refusal.
    return encodeURIComponent(value);
  } catch {
    return null;
  }
}

function allowedTarget({ segments, query }: Parts): string | null {
  const [first, second] = segments;
  const build = (prefix: string, raw: string | null | undefined) => {
    const value = safeSegment(raw);
    return value === null ? null : `${prefix}${value}`;
  };
  // Stories is the one screen that opens without its value: a missing or refused author leaves the
  // plain list.
  if (segments.length === 1 && first === 'stories') {
    return build('/stories?author=', queryValue(query, 'author')) ?? '/stories';
  }
  if (segments.length !== 2) return null;
  if (first === 'market' || first === 'post' || first === 'u') return build(`/${first}/`, second);
  if (first === 'invite') return build('/guilds/join?code=', second);
  if (first === 'guilds' && second === 'join') {
    return build('/guilds/join?code=', queryValue(query, 'code'));
  }
  return null;
}

export function allowExternalPath(
  path: unknown,
  initial: boolean,
  isDevelopment: boolean = __DEV__,
): string {
  // A refused link opens the start if it launched the app, and otherwise gives an empty path.
  const refusal = initial ? '/' : '';
  if (typeof path !== 'string') return refusal;
  const parts = splitLink(path);
  // The router reads the development tools' links in its own way, and opens what they carry unchecked.
  if (!isDevelopment && (parts === 'launcher' || TOOL_LINK.test(path))) return refusal;
  if (parts === 'launcher') return path;
  if (parts === null) return refusal;
  // A link without segments is returned as it came, query included.
  return parts.segments.length === 0 ? path : (allowedTarget(parts) ?? refusal);
}

/** Names no screen: it opens the start. */
export function isBareLink(link: string): boolean {
  const parts = splitLink(link);
  return parts !== null && parts !== 'launcher' && parts.segments.length === 0;
}

export function externalRoute(link: unknown): string | null {
  const parts = typeof link === 'string' ? splitLink(link) : null;
  return parts === null || parts === 'launcher' ? null : allowedTarget(parts);
}

export const replayableRoute = externalRoute;

/** Where a signed-out user of this screen is brought back to after sign-in, if anywhere. */
export function signedOutRoute(
  currentPath: string,
  given?: Readonly<Record<string, unknown>> | null,
): string | null {
  const params = given ?? {};
  if (typeof params.path === 'string') {
    const target = externalRoute(`/${params.path}`);
    // params.path counts only if it leads to the current screen. On /guilds/join, 'invite/AB'
    // gives /guilds/join?code=AB and is used; on another screen it is passed over for code and
    // author.
    if (target?.split('?', 1)[0] === currentPath) return target;
  }
  const query = ['code', 'author']
    .flatMap((name) => {
      const value = params[name];
      return typeof value === 'string' && value !== ''
        ? [`${name}=${encodeURIComponent(value)}`]
        : [];
    })
    .join('&');
  return externalRoute(query === '' ? currentPath : `${currentPath}?${query}`);
}

export function redirectGuildInvitePath(link: string): string {
  const code = INVITE_LINK.exec(link)?.[1];
  // The code is copied still encoded; guildInviteCodeOfRoute decodes it later.
  return code === undefined ? link : `/guilds/join?code=${code}`;
}

export function guildInviteCodeOfRoute(path: string): string | null {
  const code = INVITE_ROUTE.exec(path)?.[1];
  return code === undefined ? null : decoded(code);
}

export type GuildJoinTarget = {
  pathname: '/guilds/join';
  params: { code: string; from?: 'onboarding' };
};

export function guildJoinTarget(
  code: string,
  options?: { onboarding?: boolean } | null,
): GuildJoinTarget {
  return {
    pathname: '/guilds/join',
    params: options?.onboarding ? { code, from: 'onboarding' } : { code },
  };
}

export const guildInviteUrl = (code: string): string =>
  `https://${GUILD_INVITE_HOST}/invite/${encodeURIComponent(code)}`;

export function redirectRetiredTradePath(link: string): string {
  if (!RETIRED_TRADE_LINK.test(link)) return link;
  const market = RETIRED_MARKET.exec(link)?.[1];
  return market === undefined ? '/' : `/market/${market}`;
}

export const isStripeReturnUrl = (value: unknown): value is string =>
  typeof value === 'string' && STRIPE_RETURN.test(value);

export function redirectStripeReturnPath(
  path: string,
  initial: boolean,
  forward: (link: string) => unknown,
): string {
  if (!isStripeReturnUrl(path)) return path;
  if (initial) return '/';
  // The async wrapper turns a direct throw from forward into a rejection, so one catch covers both
  // kinds of failure.
  void (async () => forward(path))().catch(() => undefined);
  return '';
}
