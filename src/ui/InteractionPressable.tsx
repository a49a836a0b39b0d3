/*
 * Takes press, hover and focus events into state, turns that state into one target between 0 and
 * 1, and moves an animated progress value towards it. Opacity and scale are both read off that
 * progress. Disabled, busy and handlerless surfaces get no feedback, though the first two are
 * dimmed by a fixed amount. Function styles and children receive the state after this filter, so
 * they never see a press on a surface that gives no feedback.
 */
import { type ReactNode, type Ref, useEffect, useMemo, useRef, useState } from 'react';
import {
  Animated,
  Easing,
  type StyleProp,
  StyleSheet,
  type View,
  type ViewStyle,
} from 'react-native';
import { browserProps, isKeyboardFocus, TouchMargin } from './browserPress';
import { nativeDriver } from './nativeDriver';
import { Pressable, type PressableProps } from './Pressable';
import { colors } from './theme';
import { useReduceMotion } from './useReduceMotion';

export type InteractionState = { pressed: boolean; hovered: boolean };

type Style = StyleProp<ViewStyle> | Animated.WithAnimatedValue<StyleProp<ViewStyle>>;

export type InteractionPressableProps = Omit<PressableProps, 'style' | 'children'> & {
  style?: Style | ((state: InteractionState) => Style);
  children?: ReactNode | ((state: InteractionState) => ReactNode);
  feedback?: 'scale' | 'opacity' | 'none';
  ref?: Ref<View>;
};

const AnimatedPressable = Animated.createAnimatedComponent(Pressable);

const HOVER_PROGRESS = 0.35;
const PRESSED_OPACITY = 0.86;
const PRESSED_SCALE = 0.985;
const DISABLED_OPACITY = 0.52;
const BUSY_OPACITY = 0.72;

/** The app's one pressable surface: press, hover, focus, disabled and busy looks in one place. */
export function InteractionPressable({
  style,
  children,
  disabled,
  accessibilityState,
  accessibilityRole,
  onPress,
  onLongPress,
  onPressIn,
  onPressOut,
  onHoverIn,
  onHoverOut,
  onFocus,
  onBlur,
  hitSlop,
  feedback = 'scale',
  ref,
  ...rest
}: InteractionPressableProps) {
  const reduceMotion = useReduceMotion();
  const [pressed, setPressed] = useState(false);
  const [hovered, setHovered] = useState(false);
  const [focused, setFocused] = useState(false);

  // Without a press handler the surface is mere layout: no button role by default, no feedback and
  // no touch margin.
  const inert = !onPress && !onLongPress;
  const isDisabled = Boolean(disabled) || accessibilityState?.disabled === true;
  const busy = accessibilityState?.busy === true;
  const active = !inert && !isDisabled && !busy && feedback !== 'none';
  // Strictly false: any other answer about reduced motion means that changes jump instead of
  // moving.
  const animated = active && reduceMotion === false;
  const shown = { pressed: active && pressed, hovered: active && hovered };
  // Pressed goes to 1; hover or keyboard focus goes to 0.35, about a third of the way; rest is 0.
  const progress = useFeedbackProgress({
    target: shown.pressed ? 1 : active && (hovered || focused) ? HOVER_PROGRESS : 0,
    pressed: shown.pressed,
    animated,
  });

  // A surface that is switched off during a press may never hear its end. Without this, it would
  // look pressed again once switched back on.
  useEffect(() => {
    if (active) return;
    setPressed(false);
    setHovered(false);
  }, [active]);

  // Full size at rest and 0.985 when pressed; under hover, at 0.35, about 0.995.
  const scale = useMemo(
    () => progress.interpolate({ inputRange: [0, 1], outputRange: [1, PRESSED_SCALE] }),
    [progress],
  );
  const surface = StyleSheet.flatten(
    (typeof style === 'function' ? style(shown) : style) as StyleProp<ViewStyle>,
  );
  const opacity = useShownOpacity(progress, surface?.opacity, { busy, disabled: isDisabled });
  const ownTransform = surface?.transform;
  // A transform given as a string has no list to append to, so it stays as it is. Otherwise the
  // scale comes after the caller's own steps.
  const transform =
    typeof ownTransform === 'string' || !animated || feedback !== 'scale'
      ? ownTransform
      : [...(ownTransform ?? []), { scale }];

  const role = accessibilityRole ?? (inert ? undefined : 'button');
  // A button that is off hears taps all the same: they may belong to one before them.
  const isOff = Boolean(disabled) && role === 'button';

  return (
    <AnimatedPressable
      {...rest}
      {...browserProps({
        role,
        inert: inert || isOff,
        state: { ...accessibilityState, disabled: isDisabled },
      })}
      ref={ref}
      disabled={isOff ? undefined : disabled}
      // Android would dim a filled surface and its label each by itself, and the label pales. As one
      // picture it ends at its edge, which would cost a card its shadow and its highlight.
      needsOffscreenAlphaCompositing={
        (isDisabled || busy) && surface?.backgroundColor !== undefined && !surface.boxShadow
      }
      onPress={isOff ? undefined : onPress}
      onLongPress={isOff ? undefined : onLongPress}
      accessibilityRole={role}
      accessibilityState={{ ...accessibilityState, disabled: isDisabled }}
      hitSlop={hitSlop}
      onPressIn={(event) => {
        // A button that is off still gets this event, so it must be stopped here, or it would look
        // pressed and tell the caller.
        if (isOff) return;
        setPressed(true);
        onPressIn?.(event);
      }}
      onPressOut={(event) => {
        setPressed(false);
        onPressOut?.(event);
      }}
      onHoverIn={(event) => {
        setHovered(true);
        onHoverIn?.(event);
      }}
      onHoverOut={(event) => {
        setHovered(false);
        onHoverOut?.(event);
      }}
      onFocus={(event) => {
        // Only focus that `isKeyboardFocus` accepts counts, so a mere click draws no ring.
        setFocused(isKeyboardFocus(event));
        onFocus?.(event);
      }}
      onBlur={(event) => {
        setFocused(false);
        // The end of a press can be missed once focus has gone elsewhere.
        setPressed(false);
        onBlur?.(event);
      }}
      style={[surface, { opacity, transform }, inert ? styles.inert : focused && styles.focusRing]}
    >
      {inert ? null : <TouchMargin hitSlop={hitSlop} />}
      {typeof children === 'function' ? children(shown) : children}
    </AnimatedPressable>
  );
}

type Feedback = { target: number; pressed: boolean; animated: boolean };

/**
 * Owns the animated value and moves it when the target changes. It keeps the last target to tell a
 * surface that was never touched from one that has returned to rest.
 */
function useFeedbackProgress({ target, pressed, animated }: Feedback) {
  const [progress] = useState(() => new Animated.Value(0));
  const lastTarget = useRef<number | null>(null);

  useEffect(() => {
    // Setting even the same value renders again, and most surfaces are never touched.
    if (lastTarget.current === null && target === 0) return;
    progress.stopAnimation();
    // Both are 0 when the effect runs again only because `animated` changed; there is nothing to
    // move then.
    const atRest = lastTarget.current === 0 && target === 0;
    lastTarget.current = target;
    if (!animated || atRest) {
      progress.setValue(target);
      return;
    }
    // `pressed` tells the state being entered, so going down takes 80 ms, while release and hover
    // take 130.
    const motion = Animated.timing(progress, {
      toValue: target,
      duration: pressed ? 80 : 130,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: nativeDriver,
      isInteraction: false,
    });
    motion.start();
    // Runs before the next target is taken up, so two motions never pull at the same value.
    return () => motion.stop();
  }, [progress, target, pressed, animated]);

  return progress;
}

type Opacity = ViewStyle['opacity'] | Animated.Value | Animated.AnimatedInterpolation<number>;

/**
 * Joins three sources of opacity: the caller's own, the cap for busy or disabled, and the dimming
 * under a press.
 */
function useShownOpacity(
  progress: Animated.Value,
  own: Opacity,
  { busy, disabled }: { busy: boolean; disabled: boolean },
) {
  const cap = busy ? BUSY_OPACITY : disabled ? DISABLED_OPACITY : 1;
  // The fainter of the two numbers wins, they aren't multiplied: 0.4 on a disabled surface stays
  // 0.4 and doesn't become 0.208. An animated opacity has no number to compare and passes through.
  const base = own === undefined ? cap : typeof own === 'number' ? Math.min(own, cap) : own;
  return useMemo(() => {
    const dimming = (from: number) =>
      progress.interpolate({ inputRange: [0, 1], outputRange: [from, from * PRESSED_OPACITY] });
    // A base of 0.5 runs from 0.5 to 0.43 under a press. An animated one is multiplied by a factor
    // from 1 to 0.86 instead.
    return typeof base === 'number' ? dimming(base) : Animated.multiply(base, dimming(1));
  }, [progress, base]);
}

const styles = StyleSheet.create({
  inert: { cursor: 'auto' },
  focusRing: {
    outlineColor: colors.primary,
    outlineStyle: 'solid',
    outlineWidth: 2,
    outlineOffset: 3,
  },
});
