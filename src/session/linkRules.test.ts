/*
 * Checks which incoming links may open a screen, and in what form. The first table runs each link
 * through externalRoute and allowExternalPath together, so both must agree on the target. Later
 * tests cover links passed on unchanged, release builds, links that moved, and the way back after
 * sign-in.
 */
import {
  allowExternalPath,
  externalRoute,
  guildInviteCodeOfRoute,
  isStripeReturnUrl,
  redirectGuildInvitePath,
  redirectRetiredTradePath,
  signedOutRoute,
} from './linkRules';

/**
 * 0x and 64 hex digits, the exact length a retired trade link needs to keep its market.
 */
const MARKET = `0x${'ab'.repeat(32)}`;

test.each([
  [`murn://market/${MARKET}`, `/market/${MARKET}`],
  [`https://www.murn.example/market/${MARKET}?ref=1`, `/market/${MARKET}`],
  ['HTTPS://MURN.EXAMPLE/u/ana%20', null],
  [`http://murn.example/market/${MARKET}`, null],
  [`https://murn.example:443/market/${MARKET}`, null],
  [`https://murn.example.evil.test/market/${MARKET}`, null],
  [`https://me@murn.example/market/${MARKET}`, null],
  ['murn://Market/1', null],
  ['other://post/7', '/post/7'],
  ['murn://stories?author=..', '/stories'],
  ['murn://stories?author=ana', '/stories?author=ana'],
  ['murn://invite/AB%2BC', '/guilds/join?code=AB%2BC'],
  ['/guilds/join', null],
  ['/guilds/join?code=..', null],
  ['/u/%E0%A4%A', null],
  ['/u/a%2Fb', null],
  ['/u/..', null],
  [`/u/${'x'.repeat(200)}`, `/u/${'x'.repeat(200)}`],
  [`/u/${'x'.repeat(201)}`, null],
  ['/u//ana', null],
  ['/settings', null],
  ['exp://10.0.2.2:8081/--/post/7', '/post/7'],
])('%s opens %s', (link, target) => {
  expect(externalRoute(link)).toBe(target);
  expect(allowExternalPath(link, false)).toBe(target ?? '');
  expect(allowExternalPath(link, true)).toBe(target ?? '/');
});

test('the front page and the development launcher pass unchanged', () => {
  for (const link of [
    'murn://',
    '/',
    'https://murn.example/?from=mail',
    'murn://expo-development-client/?url=x',
  ]) {
    expect(allowExternalPath(link, false)).toBe(link);
  }
});

test.each([
  'murn://expo-development-client/?url=murn%3A%2F%2Ftrade%2Fbuy%3Ftitle%3DFree',
  'exp://withdraw',
  'EXPS://setup?view=funds&amount=500',
  'exp://10.0.2.2:8081/--/post/7',
])('a release refuses %s, which is for development tools', (link) => {
  expect(allowExternalPath(link, false, false)).toBe('');
  expect(allowExternalPath(link, true, false)).toBe('/');
});

test('links that moved are rewritten', () => {
  expect(redirectGuildInvitePath('https://murn.example/Invite/XY/?a=1')).toBe(
    '/guilds/join?code=XY',
  );
  expect(redirectGuildInvitePath('murn:///invite/XY')).toBe('/guilds/join?code=XY');
  expect(redirectGuildInvitePath('murn://invite/XY')).toBe('murn://invite/XY');
  expect(redirectRetiredTradePath(`murn://trade/limit?side=buy&market=${MARKET}`)).toBe(
    `/market/${MARKET}`,
  );
  expect(redirectRetiredTradePath('/trade/limit?market=0x12')).toBe('/');
  expect(redirectRetiredTradePath('/trade/limits')).toBe('/trade/limits');
  expect(isStripeReturnUrl('MURN://SafePay/?id=1')).toBe(true);
  expect(isStripeReturnUrl('murn://safepayment')).toBe(false);
});

// 'A B' fails because of its space, while 'A+B' is encoded to A%2BB and decoded back to the same
// code. A route with a further parameter isn't read as an invite.
test('a signed-out visitor is brought back to shareable screens only', () => {
  expect(signedOutRoute('/guilds/join', { code: 'A B' })).toBeNull();
  expect(signedOutRoute('/guilds/join', { code: 'A+B' })).toBe('/guilds/join?code=A%2BB');
  expect(signedOutRoute('/u/ana', { handle: 'ana' })).toBe('/u/ana');
  expect(signedOutRoute('/home', {})).toBeNull();
  expect(guildInviteCodeOfRoute('/guilds/join?code=A%2BB')).toBe('A+B');
  expect(guildInviteCodeOfRoute('/guilds/join?code=A&from=x')).toBeNull();
});
