/** @jest-environment node */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { controlOf } from './control';
import { startSandbox } from './server';
import { signedIn } from './testClient';

test('accounts and sessions live through a restart', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'sandbox-'));
  // Port 0 lets the system pick a free one; the server's `url` carries the port it got.
  const options = { port: 0, dataFile: join(folder, 'world.json') };
  const first = await startSandbox(options);
  const person = await signedIn(first.url, 'New@Person.test');
  // The seeded world already has this handle, so a newcomer can't take it.
  const taken = await person.call('PUT', `${person.home}/profile`, { body: { handle: 'DEMO' } });
  expect(taken).toEqual({ status: 409, body: { error: 'HANDLE_TAKEN' } });
  await person.call('PUT', `${person.home}/profile`, { body: { handle: 'Newcomer' } });
  // Closing writes the pending save at once. Without it the second server could start before the
  // save delay is over and miss the new handle.
  await first.close();

  const second = await startSandbox(options);
  // The address is in lower case this time and must still lead to the same account.
  const again = await signedIn(second.url, 'new@person.test');
  const profile = await again.call('GET', `${again.home}/profile`);
  expect(profile.body).toMatchObject({ userId: person.userId, handle: 'Newcomer' });
  await second.close();
  rmSync(folder, { recursive: true });
});

test('only the signed-in user’s own paths answer, until the session or account ends', async () => {
  const server = await startSandbox({ port: 0, dataFile: null });
  const control = controlOf(server.url);
  const person = await signedIn(server.url, 'one@person.test');
  const other = await signedIn(server.url, 'two@person.test');
  const me = async () => {
    const { status, body } = await person.call('GET', '/api/me');
    return [status, body.error];
  };
  expect((await person.call('GET', `${other.home}/profile`)).status).toBe(403);
  expect(await me()).toEqual([200, undefined]);
  // The session is still there at first, so the answer can name the deleted account. Once the
  // sessions are ended too, only the plain 401 is left.
  await control.deleteAccount('one@person.test');
  expect(await me()).toEqual([401, 'ACCOUNT_DELETED']);
  await control.endSessions(person.userId);
  expect(await me()).toEqual([401, 'UNAUTHORIZED']);
  await server.close();
});

test('neither a stranger’s page nor an odd spelling gets past the guards', async () => {
  const server = await startSandbox({ port: 0, dataFile: null });
  const ask = async (method: string, path: string) => {
    const headers = { Origin: 'http://stranger.test' };
    return (await fetch(server.url + path, { method, headers })).status;
  };
  expect(await ask('POST', '/sandbox/reset')).toBe(403);
  // `%73` is an escaped “s” and `%61` an escaped “a”, so these paths reach the same routes as the
  // plain spelling. A guard that compared the raw URL would miss them.
  expect(await ask('POST', '/%73andbox/reset')).toBe(403);
  // Nobody is signed in here, so a guarded path must answer 401.
  expect(await ask('GET', '/%61pi/markets/discover')).toBe(401);
  await server.close();
});

test('a call waits until it is released, and is noted with its answer', async () => {
  const server = await startSandbox({ port: 0, dataFile: null });
  const control = controlOf(server.url);
  const person = await signedIn(server.url);
  const path = `${person.home}/profile`;
  const save = () => person.call('PUT', path, { body: { topics: ['Sports'] } });
  const answers = async () =>
    (await control.requests({ method: 'PUT' })).map(({ status }) => status);

  await control.failNext({ path, waitMs: 'until released' });
  // Not awaited: the call is held until `releaseCalls`, and waiting for it here would never end.
  const saving = save();
  // Asks again until the held call is noted. Its status is null as long as it has no answer.
  while ((await answers()).length === 0);
  expect(await answers()).toEqual([null]);
  await control.releaseCalls();
  expect((await saving).status).toBe(200);
  // The work is done but the connection is dropped, so the client sees a failed call and the note
  // stays without a status.
  await control.failNext({ path, drop: true, afterWork: true });
  await expect(save()).rejects.toThrow();
  expect(await answers()).toEqual([200, null]);
  await server.close();
});

test('what arrives again under its key is done once; a refusal leaves the key free', async () => {
  const server = await startSandbox({ port: 0, dataFile: null });
  const control = controlOf(server.url);
  const person = await signedIn(server.url);
  const found = (slug: string, name: string, key = 'founding') =>
    person.call('POST', '/api/guilds', {
      body: { slug, name },
      headers: { 'Idempotency-Key': key },
    });
  // The empty name is refused under the same key that the next calls use. If refusals were kept,
  // those calls would get a 422 for their different body.
  expect((await found('early_birds', '')).status).toBe(400);
  await control.failNext({ path: '/api/guilds', twice: true });
  const [first, again] = [await found('early_birds', 'Early'), await found('early_birds', 'Early')];
  expect(first).toMatchObject({ status: 200, body: { guild: { slug: 'early_birds' } } });
  expect(again).toEqual(first);
  // One refused call, two from the doubled one and one repeat make four, though just one guild was
  // founded.
  expect(await control.requests({ path: '/api/guilds', key: 'founding' })).toHaveLength(4);
  // The old key with another body is refused as reused. Below, a new key with the old body does
  // reach the endpoint, which finds the slug taken.
  expect((await found('late_birds', 'Late')).status).toBe(422);
  expect((await found('early_birds', 'Early', 'other')).status).toBe(409);
  await server.close();
});
