import type { FastifyInstance, FastifyRequest } from 'fastify';
import { fieldsOf, isRecord } from '../src/lib/record';
import { accountById } from './accounts/accounts';
import { sessionOf } from './accounts/tokens';
import type { Account } from './accounts/world';
import { Refusal } from './refusal';
import type { Sandbox } from './sandbox';

declare module 'fastify' {
  interface FastifyRequest {
    account: Account | null;
  }
  interface FastifyContextConfig {
    /** Answers without a bearer token. */
    open?: boolean;
    /** `:userId` may name somebody else. */
    anyUser?: boolean;
  }
}

/** The route that answers, however its address was spelled. */
export const routeOf = (request: FastifyRequest): string => request.routeOptions.url ?? '';

export function guardApi(app: FastifyInstance, sandbox: Sandbox): void {
  app.decorateRequest('account', null);
  app.addHook('preHandler', async (request) => {
    const { open, anyUser } = request.routeOptions.config;
    if (open || !routeOf(request).startsWith('/api/')) return;
    const session = sessionOf(sandbox, request.headers.authorization);
    const account = session && accountById(sandbox, session.userId);
    if (!account) throw new Refusal(401, 'UNAUTHORIZED');
    if (account.deleted) throw new Refusal(401, 'ACCOUNT_DELETED');
    const { params } = request;
    const named = isRecord(params) ? params.userId : undefined;
    if (named !== undefined && named !== account.userId && !anyUser) {
      throw new Refusal(403, 'FORBIDDEN');
    }
    request.account = account;
  });
}

export function callerOf(request: FastifyRequest): Account {
  if (!request.account) throw new Refusal(401, 'UNAUTHORIZED');
  return request.account;
}

export const bodyOf = (request: FastifyRequest): Record<string, unknown> => fieldsOf(request.body);

export const textOf = (value: unknown): string | undefined =>
  typeof value === 'string' ? value : undefined;

/** How many records a query asks for. */
export function limitOf(text: string | undefined, usual: number, most = 100): number {
  const limit = text === undefined ? usual : Number(text);
  if (!Number.isInteger(limit) || limit < 1 || limit > most) {
    throw new Refusal(400, 'VALIDATION_FAILED');
  }
  return limit;
}
