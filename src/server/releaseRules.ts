/*
 * Decides which server and sign-in identifiers a build may use. Settings arrive as unknown values,
 * are checked and normalized one by one, and must then equal the row of their target in the table.
 * Builds enter through their environment and the app through resolveApiBase, which relaxes the
 * rules in development only. A failed rule throws, so a returned config has passed them all. The
 * embed step also leaves a mark in module state that a later step demands.
 */
import { own } from '../lib/record';

export type ReleaseProfile = {
  apiUrl: string;
  privyAppId: string;
  privyClientId: string | null;
  registrationEvidence: string | null;
};

export type ReleaseTarget = 'development' | 'test' | 'production';

/** Which server and sign-in registration each release may use. Change a row only with its review. */
export const RELEASE_TARGETS: {
  format: string;
  profiles: Record<ReleaseTarget, ReleaseProfile>;
} = {
  format: 'murn-native-release-targets-v1',
  profiles: {
    development: {
      apiUrl: 'https://api.dev.murn.example',
      privyAppId: 'murndevelopment0000000000',
      privyClientId: 'client-murndevelopment000000000000000000000000000000',
      registrationEvidence: 'development-only-current-config',
    },
    test: {
      apiUrl: 'https://api.murn.invalid',
      privyAppId: 'test-app',
      privyClientId: 'test-client',
      registrationEvidence: 'synthetic-non-routable-test',
    },
    // Stays unbuildable until the native client has been registered and reviewed.
    production: {
      apiUrl: 'https://api.murn.example',
      privyAppId: 'murnproduction00000000000',
      privyClientId: null,
      registrationEvidence: null,
    },
  },
};

export type ReleaseSettings = {
  target: unknown;
  apiUrl: unknown;
  privyAppId: unknown;
  privyClientId: unknown;
};

export type ReleaseConfig = {
  apiBase: string;
  privyAppId: string;
  privyClientId: string;
  target: ReleaseTarget;
};

/**
 * Returning never lets callers use it as a statement or in a return, and the compiler knows that
 * nothing after it runs.
 */
function refuse(name: string, rule: string): never {
  throw new Error(`${name} ${rule}`);
}

function parseUrl(text: string): URL | null {
  try {
    return new URL(text);
  } catch {
    return null;
  }
}

function isLoopback(hostname: string): boolean {
  // A host may end in a dot and mean the same, so a.localhost. is compared as a.localhost.
  const host = hostname.toLowerCase().replace(/\.$/, '');
  return (
    host === 'localhost' ||
    host.endsWith('.localhost') ||
    host === '[::1]' ||
    host === '0.0.0.0' ||
    host.startsWith('127.')
  );
}

function normalizeApiUrl(value: unknown, { development }: { development: boolean }): string {
  // The standard parser trims outer spaces, drops tabs and line breaks and reads a backslash as a
  // slash, so such text is refused before parsing could repair it.
  const url =
    typeof value === 'string' && value !== '' && !/[\s\\]/.test(value) ? parseUrl(value) : null;
  if (!url || typeof value !== 'string') {
    return refuse('API_URL', 'must be an explicit absolute URL.');
  }
  const scheme = url.protocol === 'https:' || (development && url.protocol === 'http:');
  const plain = !url.username && !url.password && !/[?#]/.test(value);
  // The pattern insists on the two slashes, since the parser also accepts https:api.test.
  if (!/^https?:\/\//i.test(value) || !url.hostname || !scheme || !plain) {
    refuse('API_URL', 'must use HTTPS in release builds, without credentials, query or fragment.');
  }
  if (!development && isLoopback(url.hostname)) {
    refuse('API_URL', 'cannot target loopback in release builds.');
  }
  return url.origin + url.pathname.replace(/\/+$/, '');
}

function checkIdentifier(name: string, value: unknown): string {
  if (typeof value === 'string' && /^[A-Za-z0-9_-]{1,256}$/.test(value)) return value;
  return refuse(name, 'must contain an explicit Privy identifier.');
}

function isReleaseTarget(value: unknown): value is ReleaseTarget {
  // The lookup is meant for the table's own keys, so an inherited name such as constructor does
  // not select a profile.
  return typeof value === 'string' && own(RELEASE_TARGETS.profiles, value) !== undefined;
}

function checkTarget(value: unknown): ReleaseTarget {
  if (isReleaseTarget(value)) return value;
  return refuse(
    'MURN_RELEASE_TARGET',
    'must select an explicit reviewed development, test, or production profile.',
  );
}

export function validateReleaseConfig(
  settings: ReleaseSettings,
  profiles = RELEASE_TARGETS.profiles,
): ReleaseConfig {
  const target = checkTarget(settings.target);
  // Development is false even for the development target: a release for that server still needs
  // HTTPS and a host other than loopback.
  const apiBase = normalizeApiUrl(settings.apiUrl, { development: false });
  const privyAppId = checkIdentifier('PRIVY_APP_ID', settings.privyAppId);
  const privyClientId = checkIdentifier('PRIVY_CLIENT_ID', settings.privyClientId);
  const profile = profiles[target];
  const mismatch = `does not match the reviewed ${target} release target.`;
  if (apiBase !== profile.apiUrl || privyAppId !== profile.privyAppId) {
    refuse('NATIVE_RELEASE_TARGET_MISMATCH', mismatch);
  }
  // This comes before the client id is compared. With null in the table the comparison would fail
  // as well, but with a message that hides the missing registration.
  if (target === 'production' && !(profile.privyClientId && profile.registrationEvidence)) {
    refuse(
      'PRODUCTION_NATIVE_CLIENT_REGISTRATION',
      'Production native client registration is not configured; review the Privy native client and redirects before building.',
    );
  }
  if (privyClientId !== profile.privyClientId) refuse('NATIVE_RELEASE_TARGET_MISMATCH', mismatch);
  return { apiBase, privyAppId, privyClientId, target };
}

export function resolveApiBase({
  development,
  hostUri,
  serverPort = '8080',
  ...settings
}: ReleaseSettings & {
  development: boolean;
  hostUri?: string | null;
  serverPort?: string;
}): string {
  if (!development) return validateReleaseConfig(settings).apiBase;
  // An explicit address wins over the host; an empty one counts as not given.
  if (settings.apiUrl) return normalizeApiUrl(settings.apiUrl, { development });
  const host = (hostUri && parseUrl(`http://${hostUri}`)?.hostname) || 'localhost';
  return normalizeApiUrl(`http://${host}:${serverPort}`, { development });
}

/** Without the prefix that the build tool gives to public settings. */
type BuildEnvironment = Record<string, string | undefined>;

const INLINING_OFF = 'EXPO_NO_CLIENT_ENV_VARS';
const DOTENV_OFF = 'EXPO_NO_DOTENV';

function readSwitch(environment: BuildEnvironment, name: string): boolean {
  // Case does not matter, so True is on. An empty value is neither on nor off and is refused.
  const value = environment[name]?.toLowerCase();
  if (value === undefined || value === 'false' || value === '0') return false;
  if (value === 'true' || value === '1') return true;
  return refuse(name, 'must be true, false, 1, or 0.');
}

export function validateBuildEnvironment(environment: BuildEnvironment): ReleaseConfig {
  // Any text that is not empty is refused here, even 0 or false, unlike the switches below.
  if (environment.MURN_PREVIEW_STUB) {
    refuse('NATIVE_RELEASE_BUILD', 'cannot use the preview authentication stub.');
  }
  if (readSwitch(environment, INLINING_OFF)) {
    refuse('NATIVE_RELEASE_BUILD', 'requires Expo public environment variable inlining.');
  }
  const target = checkTarget(environment.MURN_RELEASE_TARGET);
  // Read for all targets, so a misspelt switch fails a development build too, though only
  // production needs it on.
  const dotenvOff = readSwitch(environment, DOTENV_OFF);
  if (target === 'production' && !dotenvOff) {
    refuse(DOTENV_OFF, 'must be enabled before starting a production native bundle.');
  }
  return validateReleaseConfig({
    target,
    apiUrl: environment.API_URL,
    privyAppId: environment.PRIVY_APP_ID,
    privyClientId: environment.PRIVY_CLIENT_ID,
  });
}

let prevalidated = false;

export function validateReleaseEmbedEnvironment(environment: BuildEnvironment): ReleaseConfig {
  const config = validateBuildEnvironment(environment);
  // Set only after validation has returned; if it throws, the mark stays as it was. Nothing here
  // clears it again.
  prevalidated = true;
  return config;
}

/**
 * The mark lives in this module's memory, so the validation must have run earlier in the same
 * process and the same module instance.
 */
export function requireReleaseEmbedPrevalidated(): void {
  if (prevalidated) return;
  refuse(
    'NATIVE_RELEASE_EMBED_ENTRY',
    'must run through the release-embed entry script before Expo loads dotenv files.',
  );
}
