import type { Picture } from './Icon';

export type TabItem = {
  /** Unique within its row. */
  key: string;
  label: string;
  /** Drawn by `TabPills` only. */
  icon?: Picture;
};
