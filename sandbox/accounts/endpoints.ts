import { randomUUID } from 'node:crypto';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { bodyOf, callerOf, textOf } from '../access';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { accountByHandle, livingAccounts } from './accounts';
import type { Account } from './world';

const RESERVED_HANDLES = ['admin', 'murn', 'support', 'fuck', 'shit'];
const UPLOAD_NAME = /^[0-9a-f-]{36}$/;
const PICTURE_LIMIT = 10 * 1024 * 1024;

export function accountEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get('/api/me', (request) => {
    const { userId, restricted, wallets } = callerOf(request);
    return { userId, accountRestricted: restricted, wallets };
  });

  app.get<{ Params: { handle: string } }>('/api/handles/:handle/availability', (request) => {
    const reason = handleProblem(sandbox, callerOf(request), request.params.handle);
    return reason ? { available: false, reason } : { available: true };
  });

  app.get('/api/users/:userId/profile', (request) => profileOf(callerOf(request)));

  app.put('/api/users/:userId/profile', (request) => {
    const account = callerOf(request);
    Object.assign(account, checkedProfile(sandbox, account, bodyOf(request)));
    sandbox.changed();
    return profileOf(account);
  });

  app.post('/api/users/:userId/referral/apply', (request) => {
    const account = callerOf(request);
    const code = textOf(bodyOf(request).code)?.trim().toUpperCase() ?? '';
    if (!/^[A-Z0-9_-]{4,12}$/.test(code)) throw new Refusal(400, 'VALIDATION_FAILED');
    const owner = livingAccounts(sandbox).find((other) => other.referralCode === code);
    if (!owner) throw new Refusal(404, 'REFERRAL_CODE_NOT_FOUND');
    if (owner === account) throw new Refusal(409, 'REFERRAL_OWN_CODE');
    if (account.referredBy && account.referredBy !== owner.userId) {
      throw new Refusal(409, 'REFERRAL_ALREADY_APPLIED');
    }
    account.referredBy = owner.userId;
    sandbox.changed();
    return { applied: true, code };
  });

  app.post('/api/users/:userId/avatar-upload', (request) => {
    const { contentType } = bodyOf(request);
    return uploadTicket(request, textOf(contentType) ?? 'image/jpeg');
  });

  app.register(async (pictures) => {
    pictures.addContentTypeParser(
      /^image\/(?!svg)/,
      { parseAs: 'buffer', bodyLimit: PICTURE_LIMIT },
      (_request, body, done) => done(null, body),
    );
    pictures.put<{ Params: { name: string } }>('/uploads/:name', (request) => {
      const type = request.headers['content-type'] ?? '';
      const { name } = request.params;
      if (!Buffer.isBuffer(request.body)) throw new Refusal(415, 'PICTURE_EXPECTED');
      if (!UPLOAD_NAME.test(name)) throw new Refusal(404, 'NOT_FOUND');
      const known = sandbox.uploads.get(name);
      if (known && !known.bytes.equals(request.body)) throw new Refusal(409, 'ALREADY_UPLOADED');
      sandbox.uploads.put(name, { type, bytes: request.body });
      return { stored: true };
    });
  });

  app.get<{ Params: { name: string } }>('/uploads/:name', (request, reply) => {
    const { name } = request.params;
    const upload = UPLOAD_NAME.test(name) ? sandbox.uploads.get(name) : null;
    if (!upload) throw new Refusal(404, 'NOT_FOUND');
    return reply.type(upload.type).send(upload.bytes);
  });
}

/** Where to send a picture's bytes, and where it can be seen afterwards. */
export function uploadTicket(request: FastifyRequest, contentType: string) {
  const url = `${request.protocol}://${request.host}/uploads/${randomUUID()}`;
  return {
    uploadUrl: url,
    method: 'PUT',
    headers: { 'Content-Type': contentType },
    publicUrl: url,
  };
}

const profileOf = ({
  userId,
  handle,
  displayName,
  avatarUrl,
  bio = null,
  publicVisibility,
  leaderboardMember,
  topics,
}: Account) => ({
  userId,
  handle,
  displayName,
  avatarUrl,
  bio,
  publicVisibility,
  leaderboardMember,
  topics,
});

function handleProblem(sandbox: Sandbox, account: Account, given: string) {
  const handle = given.trim();
  if (!/^[a-z0-9_]{3,20}$/i.test(handle)) return 'INVALID_FORMAT';
  if (RESERVED_HANDLES.includes(handle.toLowerCase())) return 'NOT_ALLOWED';
  const holder = accountByHandle(sandbox, handle);
  return holder && holder !== account ? 'TAKEN' : null;
}

function checkedProfile(sandbox: Sandbox, account: Account, body: Record<string, unknown>) {
  const fields: Partial<Account> = {};
  const invalid = () => new Refusal(400, 'VALIDATION_FAILED');
  if (body.handle !== undefined) {
    const handle = textOf(body.handle)?.trim();
    if (handle === undefined) throw invalid();
    const problem = handleProblem(sandbox, account, handle);
    if (problem === 'TAKEN') throw new Refusal(409, 'HANDLE_TAKEN');
    if (problem === 'NOT_ALLOWED') {
      throw new Refusal(400, 'CONTENT_NOT_ALLOWED', { field: 'handle' });
    }
    if (problem) throw invalid();
    fields.handle = handle;
  }
  for (const [field, most] of [
    ['displayName', 50],
    ['bio', 160],
  ] as const) {
    if (body[field] === undefined) continue;
    const text = body[field] === null ? null : textOf(body[field])?.trim();
    if (text === undefined || (text && text.length > most)) throw invalid();
    fields[field] = text || null;
  }
  if (body.avatarUrl !== undefined) {
    const url = body.avatarUrl === null ? null : textOf(body.avatarUrl);
    if (url === undefined) throw invalid();
    fields.avatarUrl = url;
  }
  if (body.publicVisibility !== undefined) {
    if (typeof body.publicVisibility !== 'boolean') throw invalid();
    fields.publicVisibility = body.publicVisibility;
  }
  if (body.topics !== undefined) {
    if (!Array.isArray(body.topics)) throw invalid();
    fields.topics = body.topics.filter((topic) => typeof topic === 'string');
  }
  return fields;
}
