/*
 * Masks a strip so that its ends fade out depending on the scroll position. A mask shows its child
 * where it is opaque, so the middle is solid and each end zone blends between a solid layer and a
 * gradient. Both layers interpolate the same scroll value, so the blend follows it without a
 * render.
 */
import MaskedView from '@react-native-masked-view/masked-view';
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { EDGE_ZONE, edgeFades } from './tabStrip';

type Props = { scrollX: Animated.Value; maxX: number; children: ReactNode };

const CLEAR = 'rgba(0,0,0,0)';
const SOLID = '#000000';

/** Fades the strip out towards an end beyond which it goes on. */
export function StripMask({ scrollX, maxX, children }: Props) {
  const fades = edgeFades(maxX);
  // The gradient is fully clear over the outer 3/7 of the zone and turns solid towards the middle;
  // the right side mirrors the left.
  const zone = (side: 'left' | 'right') => {
    const fade = fades[side];
    const [from = 0, to = 0] = fade.outputRange;
    // The same input range with its outputs turned round: a fade from 0 to 1 gives a solid layer
    // from 1 to 0, so one leaves as the other comes. Only the first two outputs are used.
    const solid = { ...fade, outputRange: [1 - from, 1 - to] };
    return (
      <View style={styles.zone}>
        <Animated.View style={[styles.solid, { opacity: scrollX.interpolate(solid) }]} />
        <Animated.View style={[StyleSheet.absoluteFill, { opacity: scrollX.interpolate(fade) }]}>
          <LinearGradient
            colors={side === 'left' ? [CLEAR, CLEAR, SOLID] : [SOLID, CLEAR, CLEAR]}
            locations={side === 'left' ? [0, 3 / 7, 1] : [0, 4 / 7, 1]}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 0 }}
            style={styles.gradient}
          />
        </Animated.View>
      </View>
    );
  };
  return (
    <MaskedView
      maskElement={
        <View style={styles.mask}>
          {zone('left')}
          <View style={styles.middle} />
          {zone('right')}
        </View>
      }
    >
      {children}
    </MaskedView>
  );
}

const styles = StyleSheet.create({
  mask: { flex: 1, flexDirection: 'row' },
  zone: { width: EDGE_ZONE },
  solid: { ...StyleSheet.absoluteFill, backgroundColor: SOLID },
  gradient: { flex: 1 },
  middle: { flex: 1, backgroundColor: SOLID },
});
