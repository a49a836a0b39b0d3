/*
 * Lays out a wizard step from top to bottom: a head with back and skip, a segmented progress bar,
 * optional titles, then the caller's children. It holds no state; the props given decide which
 * parts appear. Presses go through `withHaptic` on their way to the caller's handlers.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Image } from './Image';
import { InteractionPressable } from './InteractionPressable';
import { murnAssets } from './murnAssets';
import { colors, textStyles } from './theme';
import { useAndroidBack } from './useAndroidBack';
import { withHaptic } from './withHaptic';

type Props = {
  /** How many segments of the bar are filled. */
  progress: number;
  steps?: number;
  navTitle?: string;
  title?: string;
  /**
   * Shown only together with a `title`.
   */
  subtitle?: string;
  centerTitle?: boolean;
  /**
   * Without it an empty slot of the same size takes the arrow's place, so that Skip stays at the
   * right edge.
   */
  onBack?: () => void;
  onSkip?: () => void;
  children?: ReactNode;
};

/** The frame of a step in a step-by-step flow. */
export function WizardChrome({
  progress,
  steps = 5,
  navTitle,
  title,
  subtitle,
  centerTitle = false,
  onBack,
  onSkip,
  children,
}: Props) {
  // Called on every render, with undefined when the step has no way back, since a hook may not sit
  // behind a condition.
  useAndroidBack(onBack);
  const centered = centerTitle && styles.centered;
  // The bar tolerates a `progress` out of range. With 5 steps, 7 fills all segments and is
  // announced as 5, while -1 fills none and is announced as 0. A progress of 2 fills the segments
  // at index 0 and 1.
  return (
    <View style={styles.frame}>
      <View style={styles.head}>
        {navTitle ? (
          <Text numberOfLines={1} style={styles.navTitle}>
            {navTitle}
          </Text>
        ) : null}
        {onBack ? (
          <InteractionPressable
            accessibilityLabel="Back"
            job={`${progress}`}
            hitSlop={12}
            onPress={withHaptic(onBack)}
            style={styles.slot}
          >
            <Image source={murnAssets.iconArrowLeft} contentFit="contain" style={styles.arrow} />
          </InteractionPressable>
        ) : (
          <View style={styles.slot} />
        )}
        {onSkip ? (
          <InteractionPressable hitSlop={12} onPress={withHaptic(onSkip)}>
            <Text style={styles.skip}>Skip</Text>
          </InteractionPressable>
        ) : null}
      </View>
      <View
        accessible
        accessibilityRole="progressbar"
        accessibilityLabel="Progress"
        aria-valuemin={0}
        aria-valuemax={steps}
        aria-valuenow={Math.min(Math.max(progress, 0), steps)}
        style={styles.bar}
      >
        {Array.from({ length: steps }, (_, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a segment is nothing but its place
          <View key={index} style={[styles.segment, index < progress && styles.filled]} />
        ))}
      </View>
      {title ? (
        <View style={styles.titles}>
          <Text accessibilityRole="header" style={[styles.title, centered]}>
            {title}
          </Text>
          {subtitle ? <Text style={[styles.subtitle, centered]}>{subtitle}</Text> : null}
        </View>
      ) : null}
      {children}
    </View>
  );
}

/**
 * The head's title spans the full width so that it centres whatever stands beside it; its 44-point
 * padding keeps the text off the arrow, and it lets touches through. The arrow's margins make it
 * take up exactly its slot: 18.91 + 2 * 0.545 = 20 wide and 22.17 - 2 * 1.085 = 20 high. Its
 * rotation does not affect layout.
 */
const styles = StyleSheet.create({
  frame: { flex: 1, paddingTop: 12, paddingHorizontal: 16, gap: 32 },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  navTitle: {
    position: 'absolute',
    left: 0,
    right: 0,
    paddingHorizontal: 44,
    ...textStyles.label,
    color: colors.textHigh,
    textAlign: 'center',
    pointerEvents: 'none',
  },
  slot: { width: 20, height: 20 },
  arrow: {
    width: 18.91,
    height: 22.17,
    marginHorizontal: 0.545,
    marginVertical: -1.085,
    transform: [{ rotate: '-90deg' }],
  },
  skip: { ...textStyles.caption, color: colors.textMid },
  bar: { flexDirection: 'row', gap: 8 },
  segment: { flex: 1, height: 5, borderRadius: 64, backgroundColor: colors.disabled },
  filled: { backgroundColor: colors.primary },
  titles: { gap: 8 },
  title: {
    ...textStyles.title,
    color: colors.textHigh,
  },
  subtitle: {
    ...textStyles.caption,
    letterSpacing: -0.26,
    color: colors.textMid,
  },
  centered: { textAlign: 'center' },
});
