import type { FastifyInstance, FastifyRequest } from 'fastify';
import { isRecord } from '../../src/lib/record';
import { bodyOf, routeOf, textOf } from '../access';
import { accountByEmail, accountById } from '../accounts/accounts';
import { endSessions } from '../accounts/tokens';
import type { Account } from '../accounts/world';
import { decideMarket } from '../markets/trading';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import type { Faults } from './faults';
import type { Fault } from './types';

const LOOPBACK = /^(::1|127\.|::ffff:127\.)/;
const LOCAL_PAGE = /^https?:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;

export function controlEndpoints(app: FastifyInstance, sandbox: Sandbox, faults: Faults): void {
  app.addHook('onRequest', async (request) => {
    if (!routeOf(request).startsWith('/sandbox/')) return;
    const { origin } = request.headers;
    const strangePage = origin !== undefined && !LOCAL_PAGE.test(origin);
    if (!LOOPBACK.test(request.ip) || strangePage) throw new Refusal(403, 'LOCAL_ONLY');
  });

  app.get('/app-version', () => {
    const { minBuild, latestBuild, downloadUrl } = sandbox.world.control;
    return { android: { minBuild, latestBuild, downloadUrl } };
  });

  app.post('/sandbox/minimum-build', (request) => {
    const { control } = sandbox.world;
    control.minBuild = Number(bodyOf(request).minBuild);
    control.latestBuild = Math.max(control.latestBuild, control.minBuild);
    sandbox.changed();
    return control;
  });

  app.post('/sandbox/faults', (request) => {
    const fault = faultOf(request.body);
    faults.plan(fault);
    return fault;
  });
  app.post('/sandbox/faults/clear', () => {
    faults.clear();
    return {};
  });

  app.post('/sandbox/faults/release', () => {
    faults.release();
    return {};
  });

  app.post('/sandbox/requests', (request) => {
    const { method, path, key } = bodyOf(request);
    return faults.received(textOf(method), textOf(path), textOf(key));
  });
  app.post('/sandbox/requests/forget', () => {
    faults.forgetRequests();
    return {};
  });

  app.post('/sandbox/accounts/end-sessions', (request) => {
    const { userId } = namedAccount(sandbox, request);
    endSessions(sandbox, userId);
    return { userId };
  });
  app.post('/sandbox/accounts/delete', (request) => {
    const account = namedAccount(sandbox, request);
    account.deleted = true;
    sandbox.changed();
    return { userId: account.userId };
  });

  app.post('/sandbox/markets/decide', (request) => {
    const { conditionId, winningIndex } = bodyOf(request);
    if (!decideMarket(sandbox, textOf(conditionId) ?? '', Number(winningIndex))) {
      throw new Refusal(404, 'MARKET_NOT_FOUND');
    }
    sandbox.changed();
    return {};
  });

  app.post('/sandbox/clock/shift', (request) => {
    sandbox.shiftClock(Number(bodyOf(request).ms));
    return { now: sandbox.now() };
  });

  app.post('/sandbox/clock/set', (request) => {
    sandbox.shiftClock(Math.round(Number(bodyOf(request).atMs)) - sandbox.now());
    return { now: sandbox.now() };
  });

  app.post('/sandbox/reset', () => {
    faults.clear();
    faults.forgetRequests();
    sandbox.reset();
    return {};
  });
}

export function namedAccount(sandbox: Sandbox, request: FastifyRequest): Account {
  const name = textOf(bodyOf(request).account) ?? '';
  const account = accountById(sandbox, name) ?? accountByEmail(sandbox, name);
  if (!account) throw new Refusal(404, 'ACCOUNT_NOT_FOUND');
  return account;
}

function faultOf(value: unknown): Fault {
  if (!isRecord(value) || typeof value.path !== 'string') throw new Refusal(400, 'PATH_MISSING');
  return { ...value, path: value.path };
}
