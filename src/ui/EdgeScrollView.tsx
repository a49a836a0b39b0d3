import { useMemo, useRef, useState } from 'react';
import {
  Animated,
  type ColorValue,
  type ScrollView,
  type ScrollViewProps,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { nativeDriver } from './nativeDriver';
import { TaperedBlur, useScrollFade } from './StatusBarBlur';
import { colors } from './theme';
import { unspoken } from './unspoken';
import { useTabScrollToTop } from './useTabScrollToTop';

export const EDGE_TAPER = 24;

type Props = Omit<ScrollViewProps, 'style' | 'onScroll' | 'ref'> & {
  /** Style of the frame around the scroll view. */
  style?: StyleProp<ViewStyle>;
  /** Colour of the screen behind, into which content fades at the top edge. */
  edgeColor?: ColorValue;
};

export function EdgeScrollView({
  style,
  edgeColor = colors.bg,
  scrollsToTop = true,
  ...scroll
}: Props) {
  const view = useRef<ScrollView>(null);
  const [scrollY] = useState(() => new Animated.Value(0));
  const trackOffset = useMemo(
    () =>
      Animated.event([{ nativeEvent: { contentOffset: { y: scrollY } } }], {
        useNativeDriver: nativeDriver,
      }),
    [scrollY],
  );
  const opacity = useScrollFade(scrollY);
  const takesScrollToTop = useTabScrollToTop(view);

  return (
    <View style={[styles.frame, style]}>
      <Animated.ScrollView
        {...scroll}
        ref={view}
        scrollsToTop={takesScrollToTop && scrollsToTop}
        onScroll={trackOffset}
        scrollEventThrottle={16}
        style={styles.scroll}
      />
      <Animated.View {...unspoken} style={[styles.edge, { opacity }]}>
        <TaperedBlur solid={0} taper={EDGE_TAPER} veil={edgeColor} />
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flexGrow: 1, flexShrink: 1 },
  scroll: { flex: 1 },
  edge: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: EDGE_TAPER,
    pointerEvents: 'none',
  },
});
