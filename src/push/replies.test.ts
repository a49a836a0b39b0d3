import { nextRevision, utf8Size, validateId, validateRevision } from './fields';
import { validateOperation } from './operations';
import { normalizeOrigin } from './origin';
import { validateCapability, validateInspection, validateMutationAck } from './replies';

const uuid = (digit: string) => `${digit.repeat(8)}-1111-1111-1111-111111111111`;
const [INSTALLATION, SESSION, OTHER, REQUEST] = ['a', 'b', 'c', 'd'].map(uuid) as [
  string,
  string,
  string,
  string,
];
const DIGEST = 'e'.repeat(64);
const LARGEST = '9223372036854775807';

const session = {
  sessionId: SESSION,
  state: 'active',
  bindingRevision: '10',
  registrationRevision: '1',
  currentTokenDigest: DIGEST,
};
const inspection = {
  protocolVersion: 2,
  installationId: INSTALLATION,
  bindingRevision: '10',
  currentSessionId: SESSION,
  session,
};
const gone = { ...session, state: 'revoked', bindingRevision: '9', currentTokenDigest: null };
const without = { ...inspection, currentSessionId: null };

test.each([
  ['the active session', inspection, null, true],
  ['a session other than the one asked for', inspection, OTHER, false],
  ['no word on a session that is not current', { ...inspection, session: null }, OTHER, true],
  ['no word on the current session', { ...inspection, session: null }, null, false],
  ['a revoked session, 9 below 10', { ...without, session: gone }, SESSION, true],
  [
    'a revoked session at the present revision',
    { ...without, session: { ...gone, bindingRevision: '10' } },
    SESSION,
    false,
  ],
  ['a current session before any bind', { ...inspection, bindingRevision: '0' }, null, false],
  ['one key too many', { ...inspection, extra: 1 }, null, false],
])('an inspection with %s', (_case, value, asked, valid) => {
  const validate = () => validateInspection(value, INSTALLATION, asked);
  if (valid) expect(validate()).toBe(value);
  else expect(validate).toThrow('push_protocol');
});

test('a register counts as current only while the service delivers to its token', () => {
  const operation = validateOperation({
    kind: 'register',
    installationId: INSTALLATION,
    owner: 'did:privy:anna',
    requestId: REQUEST,
    sessionId: SESSION,
    expectedBindingRevision: '10',
    expectedRegistrationRevision: '0',
    token: 'device-token',
    platform: 'android',
  });
  const applied = {
    sessionId: SESSION,
    bindingRevision: '10',
    registrationRevision: '1',
    tokenDigest: DIGEST,
  };
  const ack = {
    protocolVersion: 2,
    installationId: INSTALLATION,
    requestId: REQUEST,
    applied,
    current: inspection,
  };
  const later = { ...session, registrationRevision: '2', currentTokenDigest: 'f'.repeat(64) };
  const current = { ...inspection, session: later };
  expect(validateMutationAck(ack, operation, DIGEST).currentRegistration).toBe(true);
  expect(validateMutationAck({ ...ack, current }, operation, DIGEST).currentRegistration).toBe(
    false,
  );
  expect(() => validateMutationAck(ack, operation, 'f'.repeat(64))).toThrow('push_protocol');
});

test('revisions, ids and capabilities are held to their forms', () => {
  expect(validateRevision(LARGEST)).toBe(LARGEST);
  expect(nextRevision('9')).toBe('10');
  for (const wrong of ['01', '-1', '1.0', '', '9223372036854775808', 1]) {
    expect(() => validateRevision(wrong)).toThrow('push_protocol');
  }
  expect(() => nextRevision(LARGEST)).toThrow('push_protocol');
  expect(() => validateId(SESSION.toUpperCase())).toThrow('push_protocol');
  const off = { protocolVersion: null, available: false, reasonCode: 'PUSH_OFF' };
  expect(validateCapability(off)).toBe(false);
  expect(() => validateCapability({ ...off, available: true })).toThrow('push_protocol');
  expect(() => validateCapability({ ...off, reasonCode: 'PUSH_5' })).toThrow('push_protocol');
  expect(utf8Size('aé€😀\ud800')).toBe(1 + 2 + 3 + 4 + 3);
});

test.each([
  ['https://murn.test', 'https://murn.test'],
  ['https://Murn.test:443/', 'https://murn.test'],
  ['http://10.0.2.2:4600', 'http://10.0.2.2:4600'],
  ['https://murn.test/api', null],
  ['https://anna:pass@murn.test', null],
  ['https://murn.test?a=1', null],
  ['ftp://murn.test', null],
  ['murn.test', null],
])('the origin of %s is %s', (address, origin) => {
  if (origin) expect(normalizeOrigin(address)).toBe(origin);
  else expect(() => normalizeOrigin(address)).toThrow('push_protocol');
});
