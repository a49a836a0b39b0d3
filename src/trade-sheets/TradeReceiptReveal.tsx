/*
 * Fades its children in from 65% while they move up by 4, driven by the progress that
 * `useUpdateMotion` gives for the key.
 */
import type { ReactNode } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { useUpdateMotion } from '../ui/useUpdateMotion';

/**
 * An ordinary prop, not a React key: a new value doesn't remount the children, so they keep their
 * state.
 */
type Props = { transitionKey: string | null; children?: ReactNode };

/** A receipt that comes into view anew with every new key. */
export function TradeReceiptReveal({ transitionKey, children }: Props) {
  const progress = useUpdateMotion(transitionKey);
  const over = (from: number, to: number) =>
    progress.interpolate({ inputRange: [0, 1], outputRange: [from, to] });
  return (
    <Animated.View
      style={[styles.body, { opacity: over(0.65, 1), transform: [{ translateY: over(4, 0) }] }]}
    >
      {children}
    </Animated.View>
  );
}

/**
 * Repeats the gap of the sheet's content, which doesn't reach inside this wrapper.
 */
const styles = StyleSheet.create({ body: { width: '100%', gap: 32 } });
