/** @jest-environment node */
import { createHash, randomUUID } from 'node:crypto';
import { type SandboxServer, startSandbox } from './server';
import { signedIn } from './testClient';

let server: SandboxServer;
// Port 0 lets the system pick a free port, so the test can run beside other servers.
beforeAll(async () => {
  server = await startSandbox({ port: 0, dataFile: null });
});
afterAll(() => server.close());

test('an installation binds, registers and ends its sessions by revision', async () => {
  const person = await signedIn(server.url);
  const installationId = randomUUID();
  const sessionId = randomUUID();
  const home = `/api/push/installations/${installationId}`;
  const headers = { 'x-murn-push-installation-key': 'a'.repeat(64) };
  // Sends the installation's key with every request, as the server expects it next to the person's
  // own sign-in.
  const call = (method: string, path: string, body?: unknown) =>
    person.call(method, path, { body, headers });

  const start = { installationId, requestId: randomUUID() };
  const started = await call('POST', '/api/push/installations', start);
  expect(started.body).toMatchObject({ applied: { bindingRevision: '0', sessionId: null } });
  // The same person with another key is refused: being signed in is not enough to read an
  // installation.
  const stranger = { headers: { 'x-murn-push-installation-key': 'b'.repeat(64) } };
  expect((await person.call('GET', home, stranger)).status).toBe(403);

  const bind = { requestId: randomUUID(), sessionId, expectedBindingRevision: '0' };
  const bound = await call('POST', `${home}/sessions`, bind);
  expect(bound.body).toMatchObject({
    applied: { sessionId, bindingRevision: '1', registrationRevision: '0', tokenDigest: null },
    current: { currentSessionId: sessionId, session: { state: 'active', bindingRevision: '1' } },
  });
  // Still expects revision 0, which the first binding has moved to 1, so the server must answer
  // with a conflict.
  const stale = { ...bind, requestId: randomUUID(), sessionId: randomUUID() };
  expect((await call('POST', `${home}/sessions`, stale)).status).toBe(409);

  const tokenDigest = createHash('sha256').update('device-token').digest('hex');
  // Binding and registration are counted apart: the session was bound at 1 while no token has been
  // registered, hence 0.
  const register = {
    requestId: randomUUID(),
    expectedBindingRevision: '1',
    expectedRegistrationRevision: '0',
    token: 'device-token',
    platform: 'android',
  };
  const path = `${home}/sessions/${sessionId}`;
  const registered = await call('PUT', `${path}/token`, register);
  expect(registered.body).toMatchObject({ applied: { registrationRevision: '1', tokenDigest } });

  // Ending the session raises the binding revision to 2. Ending it again must give the same
  // answer, without another step.
  const ended = await call('DELETE', path);
  expect(ended.body).toMatchObject({ state: 'revoked', bindingRevision: '2' });
  expect((await call('DELETE', path)).body).toEqual(ended.body);
  // Repeats the earlier registration with its old request id. The answer still tells what was
  // applied then, while the current state shows the session revoked and without a token.
  const late = await call('PUT', `${path}/token`, register);
  expect(late.body).toMatchObject({
    applied: { tokenDigest },
    current: { currentSessionId: null, session: { state: 'revoked', currentTokenDigest: null } },
  });

  // A session may be ended before the server has heard of it. Binding that id afterwards must
  // fail, so a late bind can't bring back a session already ended.
  const unseen = randomUUID();
  expect((await call('DELETE', `${home}/sessions/${unseen}`)).status).toBe(200);
  const refused = { requestId: randomUUID(), sessionId: unseen, expectedBindingRevision: '2' };
  expect((await call('POST', `${home}/sessions`, refused)).status).toBe(409);
});
