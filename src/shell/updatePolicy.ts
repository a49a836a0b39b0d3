import { isRecord, own, parseJson } from '../lib/record';
import { SITE_HOST } from '../platform/site';

export type UpdatePolicy = {
  minBuild: number;
  latestBuild: number | null;
  downloadUrl: string;
};

export const DEFAULT_DOWNLOAD_URL = `https://${SITE_HOST}/android`;

function wholeNumber(value: unknown): number | null {
  if (typeof value === 'number') return Number.isSafeInteger(value) && value >= 0 ? value : null;
  return typeof value === 'string' && /^\d{1,9}$/.test(value.trim()) ? Number(value) : null;
}

export const parseBuild = (value: unknown): number | null =>
  typeof value === 'string' ? wholeNumber(value) : null;

function downloadAddress(value: unknown): string {
  const address = typeof value === 'string' ? value.trim() : '';
  return /^https:\/\/\S+$/i.test(address) ? address : DEFAULT_DOWNLOAD_URL;
}

export function parseUpdatePolicy(reply: unknown, platform: string): UpdatePolicy | null {
  const entry = isRecord(reply) ? own(reply, platform) : null;
  if (!isRecord(entry)) return null;
  const minBuild = wholeNumber(entry.minBuild);
  if (minBuild === null) return null;
  return {
    minBuild,
    latestBuild: wholeNumber(entry.latestBuild),
    downloadUrl: downloadAddress(entry.downloadUrl),
  };
}

export const mustUpdate = (
  installed: number | null | undefined,
  policy: Pick<UpdatePolicy, 'minBuild'> | null | undefined,
): boolean => typeof installed === 'number' && !!policy && installed < policy.minBuild;

export const encodeStoredPolicy = (platform: string, policy: UpdatePolicy | null): string =>
  JSON.stringify({ v: 1, platform, policy });

export function decodeStoredPolicy(
  text: string | null | undefined,
  platform: string,
): UpdatePolicy | null {
  const stored = text ? parseJson(text) : null;
  if (!isRecord(stored) || stored.v !== 1 || stored.platform !== platform) return null;
  return parseUpdatePolicy({ [platform]: stored.policy }, platform);
}
