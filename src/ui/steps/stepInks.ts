import { colors } from '../theme';
import type { StepKind } from './steps';

/** What a step is written in where it isn't plain text. */
export const STEP_INKS = { active: colors.sky700, warn: '#915700', fail: '#b42326' };

export const detailInk = (kind: StepKind): string =>
  kind === 'warn' || kind === 'fail' ? STEP_INKS[kind] : colors.textMid;
