/*
 * Exercises the release rules from three entrances: the settings of a finished release, the server
 * address of a running app, and the environment of a build. The refusal tables start from valid
 * input and change one field per row, so the expected message shows which rule stopped it.
 */
import {
  RELEASE_TARGETS,
  type ReleaseSettings,
  resolveApiBase,
  validateBuildEnvironment,
  validateReleaseConfig,
} from './releaseRules';

const { development, production } = RELEASE_TARGETS.profiles;
const settings: ReleaseSettings = { target: 'development', ...development };

test('a release starts only with its reviewed settings', () => {
  // The host is sent in capitals with a slash at the end, and must still come out equal to the
  // profile's address.
  const apiUrl = `${development.apiUrl.toUpperCase().replace('HTTPS', 'https')}/`;
  expect(validateReleaseConfig({ ...settings, apiUrl }).apiBase).toBe(development.apiUrl);

  const refusals: [Partial<ReleaseSettings>, string][] = [
    [{ target: 'constructor' }, 'MURN_RELEASE_TARGET must select'],
    [{ apiUrl: undefined }, 'API_URL must be an explicit'],
    [{ apiUrl: ` ${development.apiUrl}` }, 'API_URL must be an explicit'],
    [{ apiUrl: 'http://api.test' }, 'API_URL must use HTTPS'],
    [{ apiUrl: 'https://me@api.test' }, 'API_URL must use HTTPS'],
    [{ apiUrl: 'https://api.test/?' }, 'API_URL must use HTTPS'],
    [{ apiUrl: 'https://127.0.0.1' }, 'API_URL cannot target loopback'],
    [{ apiUrl: 'https://a.localhost.' }, 'API_URL cannot target loopback'],
    [{ apiUrl: 'https://other.test' }, 'NATIVE_RELEASE_TARGET_MISMATCH does not match'],
    [{ privyAppId: 'a b' }, 'PRIVY_APP_ID must contain'],
    [{ privyClientId: 'other' }, 'NATIVE_RELEASE_TARGET_MISMATCH does not match'],
  ];
  for (const [change, message] of refusals) {
    expect(() => validateReleaseConfig({ ...settings, ...change })).toThrow(message);
  }
});

test('production needs its registration reviewed', () => {
  const release = { ...production, target: 'production', privyClientId: 'client-1' };
  // The real production row has no client id, so the test passes its own rows, which differ only
  // in the evidence.
  const profiles = (evidence: string | null) => ({
    ...RELEASE_TARGETS.profiles,
    production: { ...production, privyClientId: 'client-1', registrationEvidence: evidence },
  });
  expect(() => validateReleaseConfig(release, profiles(null))).toThrow(
    'PRODUCTION_NATIVE_CLIENT_REGISTRATION',
  );
  expect(validateReleaseConfig(release, profiles('reviewed')).target).toBe('production');
});

test.each([
  [{ apiUrl: 'http://localhost:9000/' }, 'http://localhost:9000'],
  [{ hostUri: '10.0.2.2:8081' }, 'http://10.0.2.2:8080'],
  [{ hostUri: null }, 'http://localhost:8080'],
  [{ hostUri: '10.0.2.2:8081', serverPort: '8082' }, 'http://10.0.2.2:8082'],
])('a development build with %j talks to %s', (given, expected) => {
  // These settings would be refused in a release; a development build does not look at the target
  // or the identifiers.
  const none = { target: undefined, apiUrl: undefined, privyAppId: '', privyClientId: '' };
  expect(resolveApiBase({ ...none, development: true, ...given })).toBe(expected);
});

test('the build step refuses what a release must not have', () => {
  const environment = {
    MURN_RELEASE_TARGET: 'development',
    API_URL: development.apiUrl,
    PRIVY_APP_ID: development.privyAppId,
    PRIVY_CLIENT_ID: development.privyClientId ?? '',
  };
  expect(validateBuildEnvironment(environment).target).toBe('development');
  // The stub is refused even when set to 0, because any text that is not empty counts. The
  // production row still has the development address, but the dotenv rule is reached first.
  const refusals: [Record<string, string>, string][] = [
    [{ MURN_PREVIEW_STUB: '0' }, 'preview authentication stub'],
    [{ EXPO_NO_CLIENT_ENV_VARS: 'True' }, 'inlining'],
    [{ EXPO_NO_DOTENV: 'yes' }, 'EXPO_NO_DOTENV must be true, false, 1, or 0.'],
    [{ MURN_RELEASE_TARGET: 'production' }, 'EXPO_NO_DOTENV must be enabled'],
  ];
  for (const [change, message] of refusals) {
    expect(() => validateBuildEnvironment({ ...environment, ...change })).toThrow(message);
  }
});
