/*
 * Puts the sandbox together as one Fastify server: state, hooks, error answers, then the endpoints
 * of each area. The order of the calls matters, since `answerRepeats` holds only for routes added
 * after it. The server starts to listen when everything is registered, and the caller gets its
 * URL, the sandbox and a way to close both.
 */
import cors from '@fastify/cors';
import Fastify, { type FastifyInstance } from 'fastify';
import { guardApi } from './access';
import { accountEndpoints } from './accounts/endpoints';
import { seedAccounts } from './accounts/seed';
import { signInEndpoints } from './accounts/signIn';
import { controlEndpoints } from './control/endpoints';
import { createFaults, injectFaults } from './control/faults';
import { fundingScreenEndpoints } from './funding/endpoints';
import { liveSocket } from './live/socket';
import { marketEndpoints } from './markets/endpoints';
import { seedMarkets } from './markets/seed';
import { moneyEndpoints } from './money/endpoints';
import { seedMoney } from './money/seed';
import { pushEndpoints } from './push/endpoints';
import { Refusal } from './refusal';
import { answerRepeats } from './repeats';
import { createSandbox, type Sandbox } from './sandbox';
import { socialEndpoints } from './social/endpoints';
import { payoutEndpoints } from './social/payouts';
import { seedSocial } from './social/seed';

export type SandboxServer = { url: string; sandbox: Sandbox; close(): Promise<void> };

type ServerOptions = { port: number; dataFile: string | null; host?: string; now?: () => number };

export async function startSandbox({
  port,
  dataFile,
  host = '127.0.0.1',
  now,
}: ServerOptions): Promise<SandboxServer> {
  const sandbox = createSandbox({ dataFile, now, seed });
  const app = Fastify({ forceCloseConnections: true, bodyLimit: 1024 * 1024 });
  await app.register(cors, {
    origin: true,
    methods: ['GET', 'POST', 'PUT', 'PATCH', 'DELETE', 'OPTIONS'],
    exposedHeaders: ['Date', 'Age', 'Retry-After'],
    maxAge: 600,
  });
  // The header follows the sandbox's clock, so a shifted clock shows in the answers too. Node
  // would otherwise fill in the real time.
  app.addHook('onSend', async (_request, reply) => {
    reply.header('date', new Date(sandbox.now()).toUTCString());
  });
  answerFailures(app);
  acceptEmptyJson(app);

  const faults = createFaults(sandbox.now);
  injectFaults(app, faults);
  guardApi(app, sandbox);
  controlEndpoints(app, sandbox, faults);
  signInEndpoints(app, sandbox);
  moneyEndpoints(app, sandbox);
  payoutEndpoints(app, sandbox);
  // Money judges its keys itself; this holds for the endpoints below.
  answerRepeats(app, sandbox);
  accountEndpoints(app, sandbox);
  pushEndpoints(app, sandbox);
  marketEndpoints(app, sandbox);
  socialEndpoints(app, sandbox);
  fundingScreenEndpoints(app, sandbox);
  liveSocket(app, sandbox);

  // Comes last because Fastify takes no more routes once it has started.
  await app.listen({ port, host });
  const address = app.server.address();
  // With port 0 the real port is known only after listening.
  const taken = typeof address === 'object' && address ? address.port : port;
  return {
    url: `http://${host === '0.0.0.0' ? 'localhost' : host}:${taken}`,
    sandbox,
    close: async () => {
      // The server closes first, so that changes made by its last requests are still in the save
      // that `sandbox.close` writes.
      await app.close();
      sandbox.close();
    },
  };
}

/**
 * Runs when there is no saved world to read and on each reset, not when a saved world is loaded.
 */
function seed(sandbox: Sandbox) {
  seedMarkets(sandbox);
  seedAccounts(sandbox);
  seedMoney(sandbox);
  seedSocial(sandbox);
}

function answerFailures(app: FastifyInstance) {
  app.setErrorHandler((error, _request, reply) => {
    if (error instanceof Refusal) {
      if (error.retryAfterSeconds) reply.header('retry-after', error.retryAfterSeconds);
      return reply.code(error.status).send({ error: error.code, ...error.details });
    }
    // Fastify's own errors bring their status: a body over the limit keeps its 413 and is answered
    // as VALIDATION_FAILED. An error without a status becomes a 500, which is logged here and told
    // to the client only as INTERNAL.
    const status = error instanceof Error && 'statusCode' in error ? Number(error.statusCode) : 500;
    if (status >= 500) console.error(error);
    return reply.code(status).send({ error: status < 500 ? 'VALIDATION_FAILED' : 'INTERNAL' });
  });
  app.setNotFoundHandler((_request, reply) => reply.code(404).send({ error: 'NOT_FOUND' }));
}

/** A JSON content type with nothing behind it is an empty body, not a mistake. */
function acceptEmptyJson(app: FastifyInstance) {
  // With these two settings Fastify's parser refuses a body that tries to set an object's
  // prototype, instead of dropping the key.
  const parse = app.getDefaultJsonParser('error', 'error');
  app.addContentTypeParser('application/json', { parseAs: 'string' }, (request, body, done) => {
    // Fastify's default parser would answer 400 to an empty body. Here the handler runs and finds
    // `request.body` undefined.
    if (body === '') done(null, undefined);
    else parse(request, String(body), done);
  });
}
