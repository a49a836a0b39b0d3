/** @jest-environment node */
import { controlOf } from '../control';
import { TRADERS } from '../markets/traders';
import { type SandboxServer, startSandbox } from '../server';
import { signedIn } from '../testClient';

type Person = Awaited<ReturnType<typeof signedIn>>;

let server: SandboxServer;
let control: ReturnType<typeof controlOf>;

// Each test gets its own server: port 0 lets the system pick a free port, and without a data file
// nothing carries over. Operations are held so that deposits, orders and payouts wait until a test
// advances or releases them.
beforeEach(async () => {
  server = await startSandbox({ port: 0, dataFile: null });
  control = controlOf(server.url);
  await control.holdOperations(true);
});
afterEach(() => server.close());

/**
 * Sets the handle as well as signing in, because tests look people up by it under /api/profiles.
 */
const named = async (name: string): Promise<Person> => {
  const person = await signedIn(server.url, `${name}@rules.test`);
  await person.call('PUT', `${person.home}/profile`, { body: { handle: name } });
  return person;
};
/**
 * Someone who has no wallet yet counts as holding 0.
 */
const cashOf = (person: Person) => server.sandbox.world.money.wallets[person.userId]?.cash ?? 0;

test('a block parts two people in both directions', async () => {
  const [ann, ben] = [await named('ann'), await named('ben')];
  await ann.call('PUT', `${ann.home}/following/${ben.userId}`);
  await ben.call('PUT', `${ben.home}/following/${ann.userId}`);
  // Any existing post will do; Ben's comment on it is the one that Ann must stop seeing.
  const [musing] = Object.values(server.sandbox.world.social.posts);
  await ben.call('POST', `${ben.home}/posts/${musing?.id}/comments`, { body: { body: 'Mine' } });
  const commentCount = async (person: Person) => {
    type Read = { post: { commentCount: number } };
    return (await person.call<Read>('GET', `/api/posts/${musing?.id}`)).body.post.commentCount;
  };
  // Taken before the block, with Ben's comment included. If it is 3, Ann must read 2 afterwards,
  // while Ben still reads 3 because his own comment stays visible to him.
  const counted = await commentCount(ann);
  await ann.call('PUT', `${ann.home}/blocks/${ben.userId}`);
  expect([await commentCount(ann), await commentCount(ben)]).toEqual([counted - 1, counted]);

  // They followed each other above, so two empty lists show that one block ends both follows.
  for (const person of [ann, ben]) {
    expect((await person.call('GET', `${person.home}/following`)).body).toEqual({ following: [] });
  }
  // The blocked side gets 404 and not 403, so the status does not give the block away.
  expect((await ben.call('GET', '/api/profiles/ann')).status).toBe(404);
  expect((await ben.call('PUT', `${ben.home}/following/${ann.userId}`)).status).toBe(404);
  // Whoever blocked still finds the other, to unblock them.
  expect((await ann.call('GET', '/api/profiles/ben')).status).toBe(200);
});

test('nobody deletes what others wrote, and a private profile does not comment', async () => {
  const [ann, ben] = [await named('ann'), await named('ben')];
  const [musing] = Object.values(server.sandbox.world.social.posts);
  const path = `/posts/${musing?.id}/comments`;
  const said = { body: { body: 'Well said' } };
  type Made = { comment: { id: string } };
  const { body } = await ann.call<Made>('POST', ann.home + path, said);
  // The path holds Ben's own id with the id of Ann's comment, so the refusal must come from who
  // wrote the comment, not from whose path it is.
  const foreign = await ben.call('DELETE', `${ben.home}/comments/${body.comment.id}`);
  expect(foreign).toEqual({ status: 403, body: { error: 'FORBIDDEN' } });
  // Only the visibility changes before Ben sends the very text that Ann was allowed to post.
  await ben.call('PUT', `${ben.home}/profile`, { body: { publicVisibility: false } });
  const refused = await ben.call('POST', ben.home + path, said);
  expect(refused).toEqual({ status: 403, body: { error: 'CONSENT_REQUIRED' } });
});

test('guild roles decide who may do what', async () => {
  const demo = await signedIn(server.url);
  // Finds a guild in which the demo account holds the given role. The function other picks
  // somebody else with the wanted role, so a row never aims at the demo account by accident.
  const as = (role: string) => {
    const guilds = Object.values(server.sandbox.world.social.guilds);
    const guild = guilds.find(({ members }) =>
      members.some((member) => member.userId === demo.userId && member.role === role),
    );
    const other = (wanted: string) =>
      guild?.members.find((one) => one.role === wanted && one.userId !== demo.userId)?.userId;
    return { id: guild?.id, own: `${demo.home}/guilds/${guild?.id}`, other };
  };
  const [owner, admin, member] = [as('owner'), as('admin'), as('member')];
  const toMember = { role: 'member' };
  // All ids are looked up while this list is built, before the first request goes out. The rows
  // then run in order against one world, so a row that succeeds changes what later ones meet.
  // Handing over the owner's guild comes last because it ends the role that the first row needs:
  // an owner who simply leaves gets 409.
  const attempts: [method: string, path: string, body: unknown, status: number][] = [
    ['DELETE', owner.own, undefined, 409],
    ['PUT', `${admin.own}/members/${admin.other('admin')}`, toMember, 403],
    ['DELETE', `${admin.own}/members/${admin.other('admin')}`, undefined, 403],
    ['DELETE', `${admin.own}/members/${admin.other('member')}`, undefined, 200],
    ['PUT', `${admin.own}/owner`, { targetId: admin.other('admin'), leave: false }, 403],
    ['DELETE', `/api/guilds/${admin.id}`, undefined, 403],
    ['DELETE', `${member.own}/members/${member.other('member')}`, undefined, 403],
    ['POST', `/api/guilds/${member.id}/invites`, {}, 403],
    ['PATCH', `/api/guilds/${member.id}`, { name: 'Mine now' }, 403],
    ['GET', '/api/guilds/guild-deep-end/messages', undefined, 404],
    ['PUT', `${demo.home}/guilds/guild-founders-table`, undefined, 403],
    ['PUT', `${owner.own}/owner`, { targetId: owner.other('member'), leave: true }, 200],
  ];
  // Collects method and path with each status, so that a single comparison at the end names every
  // row that went wrong.
  const statuses: unknown[] = [];
  for (const [method, path, body] of attempts) {
    const { status } = await demo.call(method, path, { body });
    statuses.push([method, path, status]);
  }
  expect(statuses).toEqual(attempts.map(([method, path, , status]) => [method, path, status]));
  // With leave set to true, the handover must also take the former owner off the member list, not
  // just change the role.
  expect(server.sandbox.world.social.guilds[owner.id ?? '']?.members).not.toContainEqual(
    expect.objectContaining({ userId: demo.userId }),
  );
});

describe('a reward cash-out', () => {
  // Every request of a test shares this key, which is what ties a retry or a resolve to the first
  // attempt.
  const headers = { 'Idempotency-Key': 'reward-1' };
  // Gets an offer and returns a send function bound to its id, so that each call repeats the same
  // cash-out.
  async function offered() {
    const person = await signedIn(server.url);
    const home = `${person.home}/rewards`;
    const { body } = await person.call('POST', `${home}/payout-admission/offers`, { body: {} });
    const send = (path: string) =>
      person.call(`POST`, `${home}/${path}`, { body: { offerId: body.offerId }, headers });
    return { person, send, amount: Number(body.amountAtomic) };
  }

  test('is paid once, although the reply was lost', async () => {
    const { person, send, amount } = await offered();
    const before = cashOf(person);
    // With afterWork the server finishes the admission and only the reply is dropped. The client
    // sees an error although the payout exists.
    await control.failNext({
      method: 'POST',
      path: '*/payout-admission',
      drop: true,
      afterWork: true,
    });
    await expect(send('payout-admission')).rejects.toThrow();
    const again = await send('payout-admission');
    // Resolving the key must find the payout that the retry found, not close it or open another.
    expect(await send('payout-intents/resolve')).toEqual(again);
    // The payout can finish only once the hold is lifted and the clock has moved on.
    await control.holdOperations(false);
    await control.shiftClock(60_000);
    expect((await send('payout-admission')).body).toMatchObject({ status: 'paid' });
    // Three admissions and one resolve were sent by now, yet the cash may rise by one amount only.
    expect(cashOf(person) - before).toBe(amount);
  });

  test('never runs once its key was closed as not sent', async () => {
    const { person, send } = await offered();
    const before = cashOf(person);
    // No admission came before this, so resolving closes the key as not_sent. A late admission
    // must then get the same closed answer, and the cash must not move even after operations are
    // released.
    const closed = await send('payout-intents/resolve');
    expect(closed.body).toMatchObject({ status: 'not_sent' });
    await control.holdOperations(false);
    await control.shiftClock(60_000);
    expect(await send('payout-admission')).toEqual(closed);
    expect(cashOf(person)).toBe(before);
  });
});

test('the guild bonus goes to whoever takes every step, one account a phone', async () => {
  const ann = await named('ann');
  // Sent with Ann's and Ben's requests alike, which makes the two accounts share one phone.
  const headers = { 'X-Murn-Install-Id': 'phone-1' };
  type Read = { viewer: { state: string } };
  const check = async (person: Person) =>
    (await person.call<Read>('POST', '/api/campaigns/guild-bonus/check', { headers })).body;
  const join = (person: Person, guild: string) =>
    person.call('PUT', `${person.home}/guilds/${guild}`, { headers });

  // A full guild leaves Ann without a spot, so she joins another one and completes a deposit
  // before the next check.
  await join(ann, 'guild-sunday-league');
  expect((await check(ann)).viewer.state).toBe('guild_full_no_spot');
  await join(ann, 'guild-base-rates');
  await control.receiveDeposit('ann@rules.test', 80);
  await control.advance({ kind: 'deposit', to: 'completed' });
  expect((await check(ann)).viewer.state).toBe('spot_claimed');

  await control.addPerson({ email: 'cat@rules.test', handle: 'cat', cashUsd: 10 });
  // Cat sends no install id with her requests. She was added with cash and needs no deposit step
  // here to claim a spot.
  const cat = await signedIn(server.url, 'cat@rules.test');
  await cat.call('PUT', `${cat.home}/guilds/guild-base-rates`);
  const own = await cat.call<Read>('POST', '/api/campaigns/guild-bonus/check');
  expect(own.body.viewer.state).toBe('spot_claimed');

  const ben = await named('ben');
  const refused = { status: 409, body: { error: 'BONUS_PHONE_USED' } };
  // The phone already belongs to Ann's claim, so joining fails, and the check tells Ben why the
  // campaign is hidden from him.
  expect(await join(ben, 'guild-base-rates')).toEqual(refused);
  expect(await check(ben)).toMatchObject({ show: false, phoneUsed: true });

  // The remaining steps are three follows and three completed buys; only then does the last check
  // find the bonus credited.
  for (const { userId } of TRADERS.slice(0, 3)) {
    await ann.call('PUT', `${ann.home}/following/${userId}`);
  }
  // Takes the first binary market in the list, whose fields are spread into each quote request
  // below.
  const [market] = (
    await ann.call<{ trending: { conditionId: string; kind: string }[] }>(
      'GET',
      '/api/markets/discover',
    )
  ).body.trending.filter(({ kind }) => kind === 'binary');
  for (const turn of [1, 2, 3]) {
    const asked = {
      ...market,
      outcomeIndex: 0,
      side: 'buy',
      amountAtomic: '18000000',
      venue: 'all',
    };
    const { body } = await ann.call('POST', '/api/agg/quotes', { body: asked });
    // Each turn needs a key of its own, or the second buy would pass for a repeat of the first.
    const key = { 'Idempotency-Key': `buy-${turn}` };
    const sent = { body: { quoteId: body.quoteId }, headers: key };
    await ann.call('POST', '/api/agg/orders', sent);
    // Completes this order before the next turn asks for its quote.
    await control.advance({ kind: 'order', to: 'completed' });
  }
  expect((await check(ann)).viewer.state).toBe('credited');
  const offer = await ann.call('POST', `${ann.home}/rewards/payout-admission/offers`);
  // A lower bound, because cashback on the three buys can come on top of the bonus.
  expect(Number(offer.body.amountAtomic)).toBeGreaterThanOrEqual(10_000_000);
});
