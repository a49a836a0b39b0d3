import type { ReactElement } from 'react';
import { type Animated, RefreshControl, type RefreshControlProps } from 'react-native';

export type RefreshProps = {
  refreshing: boolean;
  onRefresh: () => void;
  /** Room in points that the spinner leaves at the top. */
  offset?: number;
};

export function refreshControl({
  refreshing,
  onRefresh,
  offset,
}: RefreshProps): ReactElement<RefreshControlProps> | undefined {
  return (
    <RefreshControl refreshing={refreshing} onRefresh={onRefresh} progressViewOffset={offset} />
  );
}

export type RefreshButtonProps = Omit<RefreshProps, 'offset'> & {
  /** Room in points that the page keeps free below its content. */
  room?: number;
  /** The button shows where a pull would work: at the top of the page. */
  scrollY: Animated.Value;
};

/** Stands in where nothing can be pulled; here the system's control does the work. */
export function RefreshButton(_: RefreshButtonProps): ReactElement | null {
  return null;
}
