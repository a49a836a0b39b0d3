/*
 * Gives one page of a row its width, and spreads `unspoken` on it and tells its children that
 * `ScrollTopActive` is false unless it is the current one.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { unspoken } from '../ui/unspoken';
import { ScrollTopActive } from '../ui/useTabScrollToTop';

type Props = { width: number; isCurrent: boolean; children: ReactNode };

/** One of several pages side by side. */
export const Page = ({ width, isCurrent, children }: Props) => (
  <View {...(isCurrent ? null : unspoken)} style={{ width, height: '100%' }}>
    <ScrollTopActive value={isCurrent}>{children}</ScrollTopActive>
  </View>
);
