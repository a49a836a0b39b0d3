/*
 * Draws the home page's section of rounds: a header that leads to the full page, and below it the
 * rail of rounds or, until that is due, two placeholder cards. The section takes its own place
 * from `onLayout` and weighs it against the scroll offset, and the rail learns through `onScreen`
 * whether enough of it can be seen. The rail is mounted a frame after `isNext` first holds, and
 * stays mounted from then on.
 */
import { router } from 'expo-router';
import { memo, useEffect, useState } from 'react';
import { type Animated, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { RoundRail } from '../rounds/RoundRail';
import { SectionHeader } from '../ui/SectionHeader';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { afterNextFrame } from './afterNextFrame';
import { useRailCardWidth } from './MarketRail';

const TAB_BAR = 64;
const LEAST_SEEN = 100;

type Props = {
  isFocused: boolean;
  /** The rails above have something to show. */
  isNext: boolean;
  scrollY: Animated.Value;
  refreshKey: number;
  onBtcMarket: (conditionId: string | null) => void;
};

export const UpOrDownSection = memo(function UpOrDownSection(props: Props) {
  const { isFocused, isNext, scrollY, refreshKey, onBtcMarket } = props;
  // A height of 0 stands for "not laid out yet" and counts as off screen.
  const [box, setBox] = useState({ y: 0, height: 0 });
  const isOnScreen = useOnScreen(box, scrollY);
  const cardWidth = useRailCardWidth();
  const isDue = useNextFrame(isNext);
  return (
    <View
      onLayout={({ nativeEvent: { layout } }) => setBox({ y: layout.y, height: layout.height })}
    >
      <SectionHeader
        title="Up or Down"
        onPress={() => router.push('/up-or-down')}
        style={styles.title}
      />
      {isDue ? (
        <RoundRail
          active={isFocused}
          onScreen={isOnScreen}
          refreshKey={refreshKey}
          cardWidth={cardWidth}
          onBtcMarket={onBtcMarket}
        />
      ) : (
        <RoundBones />
      )}
    </View>
  );
});

/** The charts bring much along: what comes before them is drawn first. */
function useNextFrame(isNext: boolean): boolean {
  const [isDue, setDue] = useState(false);
  // Nothing sets this back to false, so a later drop of `isNext` leaves the rail in place. A drop
  // before the work has run calls it off.
  useEffect(() => (isNext ? afterNextFrame(() => setDue(true)) : undefined), [isNext]);
  return isDue;
}

function useOnScreen({ y, height }: { y: number; height: number }, scrollY: Animated.Value) {
  const bottom = useWindowDimensions().height - useSafeAreaInsets().bottom - TAB_BAR;
  const [isOnScreen, setOnScreen] = useState(false);
  // Held in an object so that scrolling draws nothing anew, and so that a new layout is weighed at
  // the last known offset instead of at 0.
  const [offset] = useState(() => ({ current: 0 }));
  useEffect(() => {
    const look = () => {
      const top = y - offset.current;
      // With y 900, height 300 and bottom 700, an offset of 0 gives 700 - 900 = -200, which is off
      // screen. An offset of 350 puts the top at 550 and gives 700 - 550 = 150, which is enough.
      const seen = Math.min(top + height, bottom) - Math.max(top, 0);
      setOnScreen(height > 0 && seen >= LEAST_SEEN);
    };
    look();
    const id = scrollY.addListener(({ value }) => {
      offset.current = value;
      look();
    });
    return () => scrollY.removeListener(id);
  }, [y, height, bottom, scrollY, offset]);
  return isOnScreen;
}

function RoundBones() {
  const width = useRailCardWidth();
  return (
    <SkeletonGroup label="Loading rounds" fill={false} contentStyle={styles.bones}>
      <Bone soft width={width} height={248} radius={28} />
      <Bone soft width={width} height={248} radius={28} />
    </SkeletonGroup>
  );
}

const styles = StyleSheet.create({
  title: { paddingHorizontal: 12 },
  bones: { flexDirection: 'row', gap: 12, padding: 12, paddingBottom: 16, overflow: 'hidden' },
});
