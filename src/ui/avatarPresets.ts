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

/** Of a preset face that is kept as somebody's picture, in pixels. */
export const AVATAR_PICTURE = { width: 512, height: 512 };
