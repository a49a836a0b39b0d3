/*
 * Shows a heart with its count and animates the step from one like state to the next. The hook
 * compares the props with those it saw last and, when a new cue fits the change, hands out the old
 * values as a transition, with a progress that runs from 0 to 1. The heart's pulse and the
 * movement of both counts are all derived from that one progress. Once it has run, the transition
 * is cleared and a plain count remains.
 */
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import {
  Animated,
  Easing,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
} from 'react-native';
import { nativeDriver } from '../ui/nativeDriver';
import { colors } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import type { LikeFeedbackEvent, LikeFeedbackKind } from '../ui/useLikeFeedback';
import { useReduceMotion } from '../ui/useReduceMotion';

type Props = {
  liked: boolean;
  count: number;
  feedback?: LikeFeedbackEvent;
  countStyle?: StyleProp<TextStyle>;
  /** The heart. */
  children: ReactNode;
};

type Transition = { liked: boolean; count: number; kind: LikeFeedbackKind; direction: number };

const ROLL = 8;
/**
 * Shares of the progress, matched one to one with the scales below, so the lists must stay equally
 * long. A like is largest, 1.22, at 0.24; both pulses end at 1, the scale at rest.
 */
const PULSE_POINTS = [0, 0.24, 0.64, 1];
const PULSES = { like: [1, 1.22, 1.04, 1], unlike: [1, 0.86, 0.98, 1] };

/** A heart and its count; pulses and rolls when a fresh cue comes with a change of the like. */
export function LikeFeedback({ liked, count, feedback, countStyle, children }: Props) {
  const { progress, transition } = useLikeTransition(liked, count, feedback);
  // Null also when the transition holds the new count, as after a roll cut short: the heart may
  // then pulse, but no number rolls.
  const from = transition && transition.count !== count ? transition : null;
  // From 5 to 6 the direction is 1: the 5 leaves 8 points upwards while the 6 comes in from 8
  // below. From 6 to 5 both signs turn. A rollback moves nothing and only fades.
  const roll = transition && transition.kind !== 'rollback' ? ROLL * transition.direction : 0;
  const pulse = transition && transition.kind !== 'rollback' ? PULSES[transition.kind] : null;
  const scale = pulse ? progress.interpolate({ inputRange: PULSE_POINTS, outputRange: pulse }) : 1;

  // The visible counts lie over the box without giving it a size; the unseen text does that. It
  // takes the larger number, so from 10 to 9 the room for two digits stays until the roll ends.
  return (
    <View style={styles.row}>
      <Animated.View testID="like-feedback-heart" style={{ transform: [{ scale }] }}>
        {children}
      </Animated.View>
      <View style={styles.box}>
        <Text {...unspoken} style={[countStyle, styles.figures, styles.sizer]}>
          {from ? Math.max(count, from.count) : count}
        </Text>
        {from ? (
          <Animated.Text
            testID="like-feedback-outgoing"
            {...unspoken}
            style={[
              countStyle,
              styles.figures,
              styles.over,
              from.liked && styles.liked,
              {
                opacity: progress.interpolate({ inputRange: [0, 1], outputRange: [1, 0] }),
                transform: [
                  {
                    translateY: progress.interpolate({
                      inputRange: [0, 1],
                      outputRange: [0, -roll],
                    }),
                  },
                ],
              },
            ]}
          >
            {from.count}
          </Animated.Text>
        ) : null}
        <Animated.Text
          testID="like-feedback-count"
          style={[
            countStyle,
            styles.figures,
            styles.over,
            liked && styles.liked,
            from && {
              opacity: progress,
              transform: [
                {
                  translateY: progress.interpolate({ inputRange: [0, 1], outputRange: [roll, 0] }),
                },
              ],
            },
          ]}
        >
          {count}
        </Animated.Text>
      </View>
    </View>
  );
}

function useLikeTransition(liked: boolean, count: number, feedback: LikeFeedbackEvent | undefined) {
  const reduceMotion = useReduceMotion();
  // Rests at 1, the end of a roll, where the count is opaque and in place.
  const [progress] = useState(() => new Animated.Value(1));
  const [transition, setTransition] = useState<Transition | null>(null);
  const seen = useRef({ liked, count, id: feedback?.id });
  const running = useRef(false);
  const run = useRef(0);
  const id = feedback?.id;
  const kind = feedback?.kind;

  // A layout effect, so the transition is set before the new count is painted; otherwise it could
  // show at rest for a frame and then jump back to roll in.
  useLayoutEffect(() => {
    run.current += 1;
    const thisRun = run.current;
    // Read before the flag is cleared: tells whether this change interrupts a roll.
    const cutShort = running.current;
    running.current = false;
    progress.stopAnimation();
    progress.setValue(1);

    const before = seen.current;
    // Renewed even if nothing plays, so a cue that was passed over cannot animate a later change.
    seen.current = { liked, count, id };
    // The cue needs a new id and has to agree with the like: 'unlike' with liked true does not
    // play. A rollback is spared that check, but shows at once if it interrupts a roll. Reduced
    // motion has to be known to be off; null does not play.
    const plays =
      (liked !== before.liked || count !== before.count) &&
      id !== undefined &&
      id !== before.id &&
      kind !== undefined &&
      (kind === 'rollback' ? !cutShort : (kind === 'like') === liked) &&
      reduceMotion === false;
    if (!plays) {
      setTransition(null);
      return;
    }
    setTransition({
      liked: before.liked,
      // A count that was still rolling must not roll again.
      count: cutShort ? count : before.count,
      kind,
      direction: Math.sign(count - before.count),
    });
    running.current = true;
    progress.setValue(0);
    Animated.timing(progress, {
      toValue: 1,
      duration: kind === 'rollback' ? 140 : 240,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: nativeDriver,
      isInteraction: false,
    }).start(({ finished }) => {
      // Stopping an animation ends here too, with finished false. The run number keeps an older
      // roll from clearing a newer transition.
      if (!finished || run.current !== thisRun) return;
      running.current = false;
      setTransition(null);
    });
  }, [liked, count, id, kind, reduceMotion, progress]);

  useLayoutEffect(
    () => () => {
      // On unmount, keeps a late callback from touching the state.
      run.current += 1;
      progress.stopAnimation();
    },
    [progress],
  );

  return { progress, transition };
}

/**
 * The row takes no touches itself, so they reach the button around it.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 4, pointerEvents: 'none' },
  box: { overflow: 'hidden' },
  figures: { fontVariant: ['tabular-nums'] },
  sizer: { opacity: 0 },
  // Wider than the box, so that a rounded width never breaks the figures into two lines.
  over: { position: 'absolute', top: 0, bottom: 0, left: -8, right: -8, textAlign: 'center' },
  liked: { color: colors.red400 },
});
