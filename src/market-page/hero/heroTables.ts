/*
 * Fixed tables for the hero: images by colour and by fact, and the ranges that the Range type is
 * derived from.
 */
import { murnAssets } from '../../ui/murnAssets';

export const DOTS = {
  red: murnAssets.mDotRed,
  blue: murnAssets.mDotBlue,
  gray: murnAssets.mDotGray,
};

export const FACT_ICONS = {
  volume: murnAssets.mFactVolume,
  traders: murnAssets.mFactTraders,
  resolves: murnAssets.mFactResolves,
  source: murnAssets.mFactSource,
};

export const RANGES = ['1W', '1M', '3M', 'Max'] as const;
export type Range = (typeof RANGES)[number];
