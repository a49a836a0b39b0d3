/*
 * Maps each avatar choice to its picture's asset key; the compiler rejects unknown keys, and the
 * choice type follows the map.
 */
import type { MurnAssetKey } from '../ui/murnAssets';

export const PRESET_AVATARS = {
  murn: 'avatarPkMurn',
  crystal: 'avatarPkCrystal',
  diamond: 'avatarPkDiamond',
  clover: 'avatarPkClover',
  whale: 'avatarPkWhale',
  star: 'avatarPkStar',
  trophy: 'avatarPkTrophy',
  phone: 'avatarPkPhone',
} as const satisfies Record<string, MurnAssetKey>;

export type PresetAvatar = keyof typeof PRESET_AVATARS;
