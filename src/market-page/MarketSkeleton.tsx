/*
 * Draws grey placeholders at fixed places over the hero sky and the first rows beneath it.
 * Positions are measured from below the safe-area inset, which is added in one place for the hero
 * and once per row. The page header comes last, so it lies above the full-size placeholder layer
 * and its back button can be pressed during loading.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MarketHeroSky } from '../markets/HeroSky';
import { discoveryStyles } from '../ui/discoveryStyles';
import { PageHeader } from '../ui/PageHeader';
import { usePageWidth } from '../ui/pageWidth';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { colors } from '../ui/theme';

const SKY_HEIGHT = 531;
const MARGIN = 17;

/**
 * Each middle is the vertical centre of a legend line. For 171.6 the dot, 6 high, starts at 168.6
 * and the bars, 10 high, at 166.6. The values are also keys, so they must differ.
 */
const LEGEND = [
  { middle: 171.6, width: 96 },
  { middle: 193.7, width: 80 },
  { middle: 215.8, width: 120 },
];
/**
 * Widths of the name bars, one row for each, also used as keys. Rows are 64 high and start 548,
 * 612 and 676 below the inset.
 */
const NAMES = [110, 84, 128];

/**
 * The const assertion keeps 'absolute' a literal type, which the style types require.
 */
const at = (left: number, top: number) => ({ position: 'absolute', left, top }) as const;

/** The top of a market's page before anything is known of the market. */
export function MarketSkeleton({ onBack }: { onBack: () => void }) {
  const { top } = useSafeAreaInsets();
  const width = usePageWidth();
  // For bones on the sky, which need the inset. Bones inside a row use at() directly, since their
  // offsets count from the row. At a page width of 390 a row is 356 wide and its last bone starts
  // at 320, ending flush with the row.
  const white = (left: number, y: number) => [styles.white, at(left, top + y)];
  return (
    <View style={discoveryStyles.canvas}>
      <View style={styles.sky}>
        <MarketHeroSky height={top + SKY_HEIGHT} />
      </View>
      <SkeletonGroup label="Loading market" style={StyleSheet.absoluteFill}>
        <Bone width={220} height={18} radius={6} style={white(MARGIN, 98)} />
        <Bone width={140} height={18} radius={6} style={white(MARGIN, 126)} />
        {LEGEND.map(({ middle, width: label }) => (
          <View key={middle}>
            <Bone width={6} height={6} radius={3} style={white(18, middle - 3)} />
            <Bone width={label} height={10} style={white(32, middle - 5)} />
            <Bone width={26} height={10} style={white(239, middle - 5)} />
          </View>
        ))}
        <Bone width={width - 76} height={2} radius={1} style={white(MARGIN, 354)} />
        <Bone width={140} height={10} style={white(MARGIN, 504)} />
        {NAMES.map((name, row) => (
          <View
            key={name}
            style={[
              styles.row,
              at(MARGIN, top + SKY_HEIGHT + MARGIN + 64 * row),
              { width: width - 2 * MARGIN },
            ]}
          >
            <Bone width={32} height={32} radius={16} style={at(0, 16)} />
            <Bone width={name} height={12} radius={6} style={at(44, 19)} />
            <Bone width={48} height={10} style={at(44, 37)} />
            <Bone width={36} height={12} radius={6} style={at(width - 2 * MARGIN - 36, 26)} />
          </View>
        ))}
      </SkeletonGroup>
      <PageHeader transparent onBack={onBack} />
    </View>
  );
}

/**
 * The sky takes no touches, being pure background.
 */
const styles = StyleSheet.create({
  sky: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'none' },
  white: { backgroundColor: colors.alphaWhite70 },
  row: {
    height: 64,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: colors.borderLow,
  },
});
