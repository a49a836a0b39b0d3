import type { ReactNode } from 'react';
import { Animated } from 'react-native';
import { PageHeader, type PageHeaderProps } from './PageHeader';
import { useHandover } from './useHandover';

export type ScrollLinkedHeaderProps = Omit<PageHeaderProps, 'transparent'> & {
  scrollY: Animated.Value;
  restingOffset?: number;
  /** Shown under the title row. */
  children?: ReactNode;
};

/** The title row inside a page's content; `PinnedPageHeader` takes over once it scrolls. */
export function ScrollingPageHeader({
  scrollY,
  restingOffset = 0,
  children,
  ...header
}: ScrollLinkedHeaderProps) {
  const { inPage } = useHandover(scrollY, restingOffset);
  return (
    <Animated.View style={{ opacity: inPage }}>
      <PageHeader {...header} transparent />
      {children}
    </Animated.View>
  );
}
