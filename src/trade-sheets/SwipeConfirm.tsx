/*
 * Draws a track with three layers: the label, the knob and, on top, a lock that grows out of the
 * knob's place to cover everything. `useKnob` supplies the knob's offset and gesture, and
 * `complete` for confirming by key or accessibility action. `useLock` supplies the `progress` that
 * the layers' fades and the lock's width are read from: 0 is the open track, 1 the closed lock.
 * The measured track width feeds both the knob's travel and the lock's full size.
 */
import { useState } from 'react';
import { Animated, Platform, StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { pressedByKey } from '../ui/browserPress';
import { FitText } from '../ui/FitText';
import { Icon } from '../ui/Icon';
import { murnAssets } from '../ui/murnAssets';
import { Pressable } from '../ui/Pressable';
import { colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { useKnob } from './useKnob';
import { useLock } from './useLock';

export type LockTone = 'blocked' | 'waiting';

type Props = {
  label?: string;
  /** Where it moves money itself: what would be sent. */
  figures?: string;
  disabled?: boolean;
  /** What the lock says; left out, the label. */
  lockedLabel?: string;
  /**
   * 'blocked' paints the lock red; 'waiting' leaves it neutral. It has no effect on whether the
   * control is locked.
   */
  tone?: LockTone;
  /**
   * Only announced on the lock as its busy state; it neither locks the control nor changes its
   * look.
   */
  busy?: boolean;
  onConfirm?: () => void;
  /** Left out, a press on the lock shakes it. */
  onLockedPress?: () => void;
};

/**
 * Also the lock's width at progress 0, so that the lock starts exactly over a resting knob, and
 * part of the label's left padding, 82 + 8 = 90, which keeps the words clear of it.
 */
const KNOB = 82;
const PADDING = 4;

/** Confirms what a stray tap must never do: a knob that has to be dragged most of the way. */
export function SwipeConfirm({
  label = 'Swipe to confirm',
  figures = '',
  disabled: locked = false,
  lockedLabel = label,
  tone = 'waiting',
  busy = false,
  onConfirm,
  onLockedPress,
}: Props) {
  // 0 means not measured yet. Until the layout event comes, travel is 0 and the lock is stretched
  // between left and right paddings.
  const [width, setWidth] = useState(0);
  // On a track of 390 the travel is 390 - 82 - 8 = 300; the `Math.max` keeps an unmeasured track
  // from giving -90. `job` names what is being confirmed, so label and figures both belong in it:
  // when the label changes during the slide, the confirmation is dropped.
  const { offset, gesture, complete, nudge } = useKnob({
    job: `${label} ${figures}`,
    locked,
    travel: Math.max(0, width - KNOB - 2 * PADDING),
    onConfirm,
  });
  // Must come after `useKnob`, whose `nudge` it takes.
  const { progress, shift, shake } = useLock(locked, nudge);

  // The lock leaves saying what it last said.
  const [lock, setLock] = useState({ text: lockedLabel, tone });
  // Sets state while rendering, which React answers by rendering again at once, before the old
  // words are shown. The comparison ends that loop. Once unlocked, nothing is copied any more, so
  // the text and tone stay as they were while the lock fades.
  if (locked && (lock.text !== lockedLabel || lock.tone !== tone)) {
    setLock({ text: lockedLabel, tone });
  }
  const blocked = lock.tone === 'blocked';
  // Every fade takes its own stretch of the same progress. The label is gone at 0.5, where the
  // lock's text begins to appear, so the two are never read over each other.
  const over = (inputRange: number[], outputRange: number[]) =>
    progress.interpolate({ inputRange, outputRange, extrapolate: 'clamp' });

  // With a width of 390 the lock grows from 82 to 382 and is 232 wide at half way. While open it
  // lets touches through to the knob beneath. While locked, the knob is hidden from screen readers
  // and offers no action. A lock without `onLockedPress` is only announced as disabled: really
  // disabling it would swallow the press that shakes it.
  return (
    <View
      testID="swipe-track"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={styles.track}
    >
      <Animated.View {...unspoken} style={[styles.labelBox, { opacity: over([0, 0.5], [1, 0]) }]}>
        <FitText minimumFontScale={0.7} style={styles.label}>
          {label}
        </FitText>
      </Animated.View>
      {/* Its edge would show around the lock that covers it. */}
      <Animated.View style={{ opacity: over([0.9, 1], [1, 0]) }}>
        <GestureDetector gesture={gesture}>
          <Animated.View
            {...(locked ? unspoken : pressedByKey(complete))}
            accessible={!locked}
            accessibilityRole="button"
            accessibilityLabel={locked ? undefined : label}
            accessibilityState={{ disabled: locked }}
            accessibilityHint="Swipe right, or use the activate action to confirm"
            accessibilityActions={locked ? [] : [{ name: 'activate', label: 'Confirm trade' }]}
            onAccessibilityAction={complete}
            style={[styles.knob, { transform: [{ translateX: offset }] }]}
          >
            {/* A browser would drag the picture itself. */}
            <View style={styles.untouchable}>
              <Icon source={murnAssets.trSwipeArrow} size={18} />
            </View>
          </Animated.View>
        </GestureDetector>
      </Animated.View>
      <Animated.View
        {...(locked ? null : unspoken)}
        style={[
          styles.lock,
          blocked && styles.blocked,
          !locked && styles.untouchable,
          {
            width: width ? over([0, 1], [KNOB, Math.max(KNOB, width - 2 * PADDING)]) : undefined,
            right: width ? undefined : PADDING,
            opacity: over([0, 0.15], [0, 1]),
            transform: [{ translateX: shift }],
          },
        ]}
      >
        <Pressable
          accessible={locked}
          accessibilityRole="button"
          // A browser reads the words themselves, and would find “Amount” here too.
          accessibilityLabel={Platform.OS === 'web' ? undefined : lock.text}
          accessibilityState={{ disabled: !onLockedPress, busy }}
          aria-disabled={!onLockedPress}
          tabIndex={locked ? 0 : -1}
          onPress={onLockedPress ?? shake}
          style={styles.lockFace}
        >
          <Animated.Text
            numberOfLines={1}
            style={[
              styles.lockText,
              blocked && styles.blockedText,
              { opacity: over([0.5, 1], [0, 1]) },
            ]}
          >
            {lock.text}
          </Animated.Text>
        </Pressable>
      </Animated.View>
    </View>
  );
}

/**
 * The lock's top of 3 is (56 - 50) / 2, the place where centring puts the knob, so the two line
 * up.
 */
const styles = StyleSheet.create({
  track: {
    flex: 1,
    height: 56,
    padding: PADDING,
    borderRadius: 28,
    justifyContent: 'center',
    backgroundColor: '#e5e5ea',
    userSelect: 'none',
  },
  labelBox: {
    ...StyleSheet.absoluteFill,
    paddingLeft: KNOB + 2 * PADDING,
    paddingRight: 16,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  label: { ...textStyles.heading, textAlign: 'center', color: colors.primary },
  knob: {
    width: KNOB,
    height: 50,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primary,
    cursor: 'pointer',
  },
  lock: {
    position: 'absolute',
    left: PADDING,
    top: 3,
    height: 50,
    borderRadius: 24,
    overflow: 'hidden',
    backgroundColor: colors.neutral,
  },
  untouchable: { pointerEvents: 'none' },
  lockFace: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 16 },
  lockText: { ...textStyles.subheading, color: colors.textMid },
  blocked: { backgroundColor: '#fdecec' },
  blockedText: { color: colors.red600 },
});
