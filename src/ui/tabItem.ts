import type { Picture } from './Icon';
import type { TabChoice } from './TabRow';

export type TabItem = TabChoice<string> & {
  /** Drawn by `TabPills` only. */
  icon?: Picture;
};
