import type { MurnAssetKey } from './murnAssets';

export const AVATAR_PRESETS = {
  murn: 'avatarPkMurn',
  crystal: 'avatarPkCrystal',
  diamond: 'avatarPkDiamond',
  clover: 'avatarPkClover',
  whale: 'avatarPkWhale',
  star: 'avatarPkStar',
  trophy: 'avatarPkTrophy',
  phone: 'avatarPkPhone',
} as const satisfies Record<string, MurnAssetKey>;

export type PresetAvatar = keyof typeof AVATAR_PRESETS;
