/*
 * Draws the head of a trade sheet: a status graphic above a title, an optional subtitle badge and
 * an optional close button. A hook owns one animated value, which rests at 1, and the opacity,
 * shift, scale and rotation of the graphics and the text are all derived from it. When the status
 * or the loading flag changes, the hook decides whether to run that value from 0 to 1 again, and
 * which former graphic should fade out meanwhile. With reduced motion the new state simply
 * appears.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { nativeDriver } from '../ui/nativeDriver';
import { colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { useSkeletonPulse } from '../ui/usePulse';
import { useReduceMotion } from '../ui/useReduceMotion';
import { withHaptic } from '../ui/withHaptic';
import type { TradeGraphic } from './placementArt';
import { StatusGraphic, type TradeHeroStatus } from './StatusGraphic';

type Props = {
  title: string;
  status: TradeHeroStatus;
  subtitle?: string | null;
  /**
   * Takes effect only together with a success status; on any other status the badge stays neutral.
   */
  subtitleTone?: 'neutral' | 'positive';
  /** In place of the usual picture of a success. */
  graphic?: TradeGraphic;
  /**
   * Swaps the title for a pulsing bar and draws the graphic quietly, while a subtitle is still
   * shown as text.
   */
  loading?: boolean;
  /** Somebody else says what has changed. */
  silent?: boolean;
  onClose?: () => void;
};

/**
 * Other statuses, such as an error, don't spring in by themselves: they appear at rest unless a
 * placeholder has just ended.
 */
const settles = (status: TradeHeroStatus) => status === 'success' || status === 'waiting';

/**
 * The fields carry the names of the graphic's own props, so the object can be spread straight into
 * it.
 */
type Outgoing = { status: TradeHeroStatus; quiet: boolean };

/** Springs the new graphic in where an order settles, or where a placeholder ends. */
function useArrival(status: TradeHeroStatus, loading: boolean) {
  const reduceMotion = useReduceMotion();
  // Starts at 1, so whatever is drawn before the motion preference is known already stands at
  // rest.
  const [progress] = useState(() => new Animated.Value(1));
  const [outgoing, setOutgoing] = useState<Outgoing | null>(null);
  // Holds what the effect last handled. The null status makes a hero that mounts on success count
  // as an arrival and spring in, while one that mounts on processing stays still.
  const last = useRef<{ status: TradeHeroStatus | null; loading: boolean }>({
    status: null,
    loading,
  });

  // A layout effect, because the value has to drop to 0 before the new graphic is painted;
  // otherwise it would flash at full size for a frame.
  useLayoutEffect(() => {
    // Null means the preference isn't known yet. Leaving before the ref is updated keeps the
    // change pending, so it is still seen as new when the effect runs again with an answer.
    if (reduceMotion === null) return;
    const previous = last.current;
    last.current = { status, loading };
    const arrived = settles(status) && previous.status !== status;
    // Everything that shouldn't move ends up here. Clearing the outgoing graphic matters too,
    // since a spring that was cut short leaves it in place.
    if (reduceMotion || loading || !(previous.loading || arrived)) {
      progress.setValue(1);
      setOutgoing(null);
      return;
    }
    // Going from processing to success keeps the processing graphic to fade out; an error or a
    // success is replaced without one. The null of the first run fails this test as well, which is
    // what makes the cast below sound.
    const leaves = previous.status === 'processing' || previous.status === 'waiting';
    setOutgoing(
      leaves ? { status: previous.status as TradeHeroStatus, quiet: previous.loading } : null,
    );
    progress.setValue(0);
    const spring = Animated.spring(progress, {
      toValue: 1,
      damping: 12,
      stiffness: 155,
      mass: 0.7,
      useNativeDriver: nativeDriver,
      isInteraction: false,
    });
    // A spring stopped by the cleanup reports finished as false, so it can't clear the outgoing
    // graphic that the next run has set.
    spring.start(({ finished }) => {
      if (finished) setOutgoing(null);
    });
    return () => spring.stop();
  }, [loading, progress, reduceMotion, status]);

  return { progress, outgoing };
}

export function TradeStatusHero({
  title,
  status,
  subtitle,
  subtitleTone = 'neutral',
  graphic,
  loading = false,
  silent = false,
  onClose,
}: Props) {
  const { progress, outgoing } = useArrival(status, loading);
  // The spring is loose enough to overshoot 1. Opacities are clamped, but shift and scale pass
  // false to follow the bounce: at 1.1 the scale is 0.68 + 0.32 × 1.1 = 1.032 and the shift is 12
  // − 13.2 = −1.2.
  const over = (inputRange: number[], outputRange: number[], clamped = true) =>
    progress.interpolate({
      inputRange,
      outputRange,
      extrapolate: clamped ? 'clamp' : 'extend',
    });
  const positive = status === 'success' && subtitleTone === 'positive';
  const close = status === 'error' || (status === 'success' && graphic !== undefined);

  // The former graphic comes first so that it lies under the new one. It is gone at progress 0.45,
  // and the new one is fully opaque at 0.5, so the two cross over in the first half of the run.
  return (
    <View style={[styles.hero, close && styles.tight]}>
      <View {...unspoken} style={styles.graphic}>
        {outgoing && (settles(status) || outgoing.quiet) ? (
          <Animated.View
            style={[
              styles.layer,
              { opacity: over([0, 0.45], [1, 0]), transform: [{ scale: over([0, 1], [1, 0.7]) }] },
            ]}
          >
            <StatusGraphic {...outgoing} />
          </Animated.View>
        ) : null}
        <Animated.View
          style={[
            styles.layer,
            {
              opacity: over([0, 0.5], [0, 1]),
              transform: [
                { translateY: over([0, 1], [12, 0], false) },
                { scale: over([0, 1], [0.68, 1], false) },
                {
                  rotate: progress.interpolate({
                    inputRange: [0, 1],
                    outputRange: ['-10deg', '0deg'],
                  }),
                },
              ],
            },
          ]}
        >
          <StatusGraphic status={status} graphic={graphic} quiet={loading} />
        </Animated.View>
      </View>
      <Animated.View
        style={[
          styles.copy,
          {
            opacity: over([0, 1], [0.3, 1]),
            transform: [{ translateY: over([0, 1], [6, 0], false) }],
          },
        ]}
      >
        {loading ? (
          <TitlePlaceholder title={title} />
        ) : (
          <Text
            accessibilityRole="header"
            accessibilityLiveRegion={silent ? 'none' : 'polite'}
            accessibilityLabel={title}
            accessibilityState={{ busy: status === 'processing' }}
            style={styles.title}
          >
            {title}
          </Text>
        )}
        {subtitle ? (
          <View style={[styles.badge, positive && styles.positiveBadge]}>
            <Text style={[styles.subtitle, positive && styles.positive]}>{subtitle}</Text>
          </View>
        ) : null}
      </Animated.View>
      {onClose ? (
        <InteractionPressable
          accessibilityRole="button"
          accessibilityLabel="Close order status"
          hitSlop={10}
          onPress={withHaptic(onClose)}
          style={styles.close}
        >
          <Icon source={murnAssets.trClose} size={9} />
        </InteractionPressable>
      ) : null}
    </View>
  );
}

/**
 * Nothing is written on screen, but a screen reader still gets the title, as a busy header.
 */
function TitlePlaceholder({ title }: { title: string }) {
  const opacity = useSkeletonPulse();
  return (
    <View
      accessible
      accessibilityRole="header"
      accessibilityLabel={title}
      accessibilityState={{ busy: true }}
      style={styles.titleSlot}
    >
      <Animated.View style={[styles.titleBone, { opacity }]} />
    </View>
  );
}

/**
 * Both graphic layers fill the same fixed box, so they overlap exactly and a swap doesn't move the
 * text below.
 */
const styles = StyleSheet.create({
  hero: { alignItems: 'center', gap: 16 },
  tight: { gap: 8 },
  graphic: { width: 95, height: 96 },
  layer: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  copy: { maxWidth: '100%', alignItems: 'center', gap: 8 },
  title: { ...textStyles.hero, textAlign: 'center', color: colors.textHigh },
  titleSlot: { minHeight: 40, justifyContent: 'center' },
  titleBone: { width: 168, height: 26, borderRadius: 13, backgroundColor: colors.disabled },
  badge: {
    paddingHorizontal: 12,
    paddingVertical: 5,
    borderRadius: 20,
    backgroundColor: colors.neutral,
  },
  positiveBadge: { backgroundColor: colors.green100 },
  subtitle: { ...textStyles.bodySmallStrong, textAlign: 'center', color: colors.textMid },
  positive: { color: colors.greenText },
  close: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 32,
    height: 32,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255,255,255,0.72)',
  },
});
