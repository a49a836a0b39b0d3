import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { isRecord } from '../../src/lib/record';
import { routeOf } from '../access';
import type { Fault, ReceivedRequest } from './types';

const REQUESTS_KEPT = 2000;
const REPEAT_HEADER = 'x-sandbox-repeat';

declare module 'fastify' {
  interface FastifyRequest {
    fault: Fault | null;
    received: ReceivedRequest | null;
  }
}

export type Faults = ReturnType<typeof createFaults>;

export function createFaults(now: () => number) {
  let planned: Fault[] = [];
  let received: ReceivedRequest[] = [];
  const waiting = new Set<() => void>();
  const release = () => {
    for (const fault of planned) delete fault.waitMs;
    for (const goOn of waiting) goOn();
  };
  return {
    plan: (fault: Fault) => {
      planned.push({ times: 1, ...fault });
    },
    clear: () => {
      planned = [];
      release();
    },
    /** Lets every call go on that waits or would have to; what else was planned stays. */
    release,
    wait: ({ waitMs }: Fault) =>
      new Promise<void>((resolve) => {
        if (waitMs === undefined) return resolve();
        const goOn = () => {
          waiting.delete(goOn);
          clearTimeout(timer);
          resolve();
        };
        const timer = waitMs === 'until released' ? undefined : setTimeout(goOn, waitMs);
        waiting.add(goOn);
      }),
    forgetRequests: () => {
      received = [];
    },
    received: (method?: string, path = '*', key?: string) =>
      received.filter(
        (one) => matches({ method, path }, one.method, one.path) && (!key || one.key === key),
      ),
    take(method: string, path: string): Fault | null {
      const fault = planned.find((one) => matches(one, method, path));
      if (!fault) return null;
      if (fault.times !== 'always') {
        fault.times = (fault.times ?? 1) - 1;
        if (fault.times <= 0) planned = planned.filter((one) => one !== fault);
      }
      return fault;
    },
    note(request: FastifyRequest): ReceivedRequest {
      const inBody = isRecord(request.body) ? request.body.idempotencyKey : undefined;
      const key = request.headers['idempotency-key'] ?? inBody;
      const entry: ReceivedRequest = {
        at: now(),
        method: request.method,
        path: request.url,
        key: typeof key === 'string' ? key : null,
        // Pictures would fill the memory.
        body: Buffer.isBuffer(request.body) ? null : (request.body ?? null),
        status: null,
      };
      received.push(entry);
      if (received.length > REQUESTS_KEPT) received = received.slice(-REQUESTS_KEPT);
      return entry;
    },
  };
}

/** A `*` in a fault's path stands for any text, the query included. */
function matches({ method, path }: Fault, asked: string, url: string): boolean {
  if (method && method.toUpperCase() !== asked) return false;
  const pattern = path
    .split('*')
    .map((part) => part.replace(/[.+?^${}()|[\]\\]/g, '\\$&'))
    .join('.*');
  return new RegExp(`^${pattern}$`).test(path.includes('?') ? url : (url.split('?')[0] ?? url));
}

export function injectFaults(app: FastifyInstance, faults: Faults): void {
  app.decorateRequest('fault', null);
  app.decorateRequest('received', null);

  app.addHook('preHandler', async (request, reply) => {
    if (routeOf(request).startsWith('/sandbox/')) return;
    request.received = faults.note(request);
    if (request.headers[REPEAT_HEADER]) return;
    const fault = faults.take(request.method, request.url);
    if (!fault) return;
    if (fault.twice) await deliver(request);
    if (fault.afterWork) {
      request.fault = fault;
      return;
    }
    await faults.wait(fault);
    if (fault.drop) {
      drop(request, reply);
      return reply;
    }
    if (fault.status === undefined) return;
    return reply.code(fault.status).headers(faultHeaders(fault)).send(faultBody(fault));
  });

  app.addHook('onSend', async (request, reply, payload) => {
    const { fault } = request;
    if (!fault) return payload;
    await faults.wait(fault);
    if (fault.drop) {
      drop(request, reply);
      return payload;
    }
    if (fault.status === undefined) return payload;
    reply.code(fault.status).removeHeader('content-length').headers(faultHeaders(fault));
    return faultBody(fault);
  });

  app.addHook('onResponse', async (request, reply) => {
    if (request.received) request.received.status = reply.statusCode;
  });
}

/** Does what the call asks for, and lets nobody hear the answer. */
async function deliver({ protocol, host, url, headers, body }: FastifyRequest) {
  const sent = new Headers({ [REPEAT_HEADER]: '1' });
  for (const name of ['authorization', 'content-type', 'idempotency-key']) {
    const value = headers[name];
    if (typeof value === 'string') sent.set(name, value);
  }
  await fetch(`${protocol}://${host}${url}`, {
    method: 'POST',
    headers: sent,
    body: JSON.stringify(body),
  });
}

function drop(request: FastifyRequest, reply: FastifyReply) {
  request.received = null;
  reply.hijack();
  request.raw.socket.destroy();
}

const faultHeaders = ({ retryAfter }: Fault): Record<string, string> => ({
  'content-type': 'application/json; charset=utf-8',
  ...(retryAfter === undefined ? {} : { 'retry-after': String(retryAfter) }),
});

const faultBody = ({ body, code }: Fault): string => {
  if (typeof body === 'string') return body;
  return JSON.stringify(body ?? (code === undefined ? {} : { error: code }));
};
