import { colors } from '../theme';

/** What a step is written in where it isn't plain text. */
export const STEP_INKS = { active: colors.sky700, warn: '#915700', fail: '#b42326' };
