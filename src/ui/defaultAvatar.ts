import { murnAssets } from './murnAssets';

const ARTS = [
  murnAssets.avatarPkMurn,
  murnAssets.avatarPkCrystal,
  murnAssets.avatarPkDiamond,
  murnAssets.avatarPkClover,
  murnAssets.avatarPkWhale,
  murnAssets.avatarPkStar,
  murnAssets.avatarPkTrophy,
  murnAssets.avatarPkPhone,
] as const;

/** The same person gets the same picture everywhere: 32-bit FNV-1a of the seed picks it. */
export function defaultAvatar(seed: string): number {
  let hash = 2_166_136_261;
  for (const character of seed.trim().toLowerCase()) {
    hash = Math.imul(hash ^ character.charCodeAt(0), 16_777_619);
  }
  return ARTS[(hash >>> 0) % ARTS.length] ?? ARTS[0];
}
