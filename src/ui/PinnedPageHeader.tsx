/*
 * Keeps a copy of the page's title row over the top of the screen and fades it with the scroll
 * position. `useHandover` and `useScrollFade` supply the opacities of the bar and its blur, while
 * `useTakenOver` turns the same position into a boolean for what opacity can't settle: whether the
 * copy is mounted and whether its children take touches.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, Platform, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PageHeader } from './PageHeader';
import type { ScrollLinkedHeaderProps } from './ScrollingPageHeader';
import {
  STATUS_BAR_BLUR_TAPER,
  TaperedBlur,
  TITLE_BAR_BLUR_INTENSITY,
  useScrollFade,
} from './StatusBarBlur';
import { colors } from './theme';
import { unspoken } from './unspoken';
import { useHandover } from './useHandover';
import { useNoTabStops } from './useNoTabStops';

const TITLE_ROW = 44;
const HALF_TAPER = STATUS_BAR_BLUR_TAPER / 2;
/** In a browser a hidden copy would be found, and clicked, in place of the page's own title row. */
const IS_ALWAYS_DRAWN = Platform.OS !== 'web';

/** The copy of a page's title row that stays at the top of the screen while the page scrolls. */
export function PinnedPageHeader({
  scrollY,
  restingOffset = 0,
  children,
  ...header
}: ScrollLinkedHeaderProps) {
  const top = useSafeAreaInsets().top;
  // Null until the first layout. Until then the solid part of the blur is estimated from the inset
  // and the title row, for example 47 + 44 = 91.
  const [height, setHeight] = useState<number | null>(null);
  const { pinned } = useHandover(scrollY, restingOffset);
  const band = useScrollFade(scrollY, restingOffset);
  // Scrolling is watched only where the answer matters: in a browser, or where there are children.
  const takenOver = useTakenOver(scrollY, restingOffset, !IS_ALWAYS_DRAWN || Boolean(children));
  const isDrawn = IS_ALWAYS_DRAWN || takenOver;
  const bar = useRef<View>(null);
  useNoTabStops(bar);

  return (
    <Animated.View
      ref={bar}
      {...unspoken}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={[styles.bar, { opacity: pinned }]}
    >
      <Animated.View style={[styles.band, { opacity: band }]}>
        <TaperedBlur
          solid={height ?? top + TITLE_ROW}
          taper={HALF_TAPER}
          veil={colors.bg}
          intensity={TITLE_BAR_BLUR_INTENSITY}
        />
      </Animated.View>
      {isDrawn ? <PageHeader {...header} transparent /> : null}
      {isDrawn && children ? (
        <View style={[styles.children, !takenOver && styles.untouchable]}>{children}</View>
      ) : null}
    </Animated.View>
  );
}

function useTakenOver(scrollY: Animated.Value, restingOffset: number, watched: boolean) {
  const [takenOver, setTakenOver] = useState(false);
  useEffect(() => {
    if (!watched) return;
    // The half point of slack keeps tiny offsets from counting as a scroll: at a resting offset of
    // 0, 0.5 is still at rest and 0.6 is not. React skips the render while the boolean stays the
    // same.
    const id = scrollY.addListener(({ value }) => setTakenOver(value > restingOffset + 0.5));
    return () => scrollY.removeListener(id);
  }, [restingOffset, scrollY, watched]);
  // The state keeps its last value when watching stops, so an old true has to be masked here.
  return watched && takenOver;
}

const styles = StyleSheet.create({
  bar: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'box-none' },
  band: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  children: { paddingBottom: HALF_TAPER, pointerEvents: 'box-none' },
  untouchable: { pointerEvents: 'none' },
});
