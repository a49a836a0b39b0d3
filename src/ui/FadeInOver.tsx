/*
 * Lays content over the skeleton it replaces and crosses from one to the other. The content first
 * becomes opaque above the skeleton, then the skeleton fades and is taken out of the tree. Without
 * a wait the content is there at full opacity from the first render.
 */
import { type ReactNode, useEffect, useState } from 'react';
import {
  Animated,
  type ColorValue,
  Easing,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { nativeDriver } from './nativeDriver';

export const SKELETON_FADE_MS = 200;

type Props = {
  /** Draws the skeleton that the content replaces. */
  renderUnder: () => ReactNode;
  /** When the skeleton was first shown, or null when the content never waited. Read once. */
  loadingSince: number | null;
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  background?: ColorValue;
  fill?: boolean;
};

export function FadeInOver({
  renderUnder,
  loadingSince,
  children,
  style,
  background,
  fill = true,
}: Props) {
  // Only null or not counts here; the time itself isn't used, so even 0 starts a fade.
  const [fading, setFading] = useState(loadingSince !== null);
  const [content] = useState(() => new Animated.Value(fading ? 0 : 1));
  const [skeleton] = useState(() => new Animated.Value(1));

  useEffect(() => {
    if (!fading) return;
    const fade = (value: Animated.Value, toValue: number, duration: number) =>
      Animated.timing(value, {
        toValue,
        duration,
        easing: Easing.out(Easing.quad),
        useNativeDriver: nativeDriver,
        isInteraction: false,
      });
    // In sequence, not at once: two half-clear layers would let the background show through. The
    // content takes 200 ms and the skeleton then 150, so the whole takes 350.
    const crossing = Animated.sequence([
      fade(content, 1, SKELETON_FADE_MS),
      fade(skeleton, 0, SKELETON_FADE_MS * 0.75),
    ]);
    // A crossing that was stopped reports `finished` as false, and the skeleton then stays
    // mounted.
    crossing.start(({ finished }) => {
      if (finished) setFading(false);
    });
    // Ends the motion on unmount, so nothing sets state afterwards.
    return () => crossing.stop();
  }, [content, fading, skeleton]);

  return (
    <View style={[fill && styles.fill, style]}>
      {fading ? (
        <Animated.View style={[styles.under, { opacity: skeleton }]}>{renderUnder()}</Animated.View>
      ) : null}
      <Animated.View
        style={[
          fill && styles.fill,
          background !== undefined && { backgroundColor: background },
          { opacity: content },
        ]}
      >
        {children}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  under: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
