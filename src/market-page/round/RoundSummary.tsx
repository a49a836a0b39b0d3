/*
 * Draws a round's numbers in one row: two columns and the time left. The mode decides whether the
 * columns hold the two prices or the two chances. For prices, one font size is worked out from the
 * longer text and the page's width, and the countdown shares it. The countdown comes in as a node,
 * so it can tick without this memoised row being drawn again.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { readableChartColor } from '../../charts/readableColor';
import { AnimatedMarketPrice } from '../../markets/AnimatedMarketPrice';
import { VALUE_FIT } from '../../markets/textFit';
import type { HeroPrice } from '../../markets/types';
import { FitText } from '../../ui/FitText';
import { usePageWidth } from '../../ui/pageWidth';
import { colors, textStyles } from '../../ui/theme';

type Props = {
  price: HeroPrice;
  mode?: string;
  priceToBeat?: string;
  accentColor?: string;
  countdown?: ReactNode;
  winChance?: { yes: string; no: string };
  /** Names the round, so that no price slides into that of another. */
  scope: string;
};

/**
 * These colour the labels and numbers as well as the dots, so the round's colours are first made
 * readable.
 */
const YES_COLOR = readableChartColor(colors.roundUp);
const NO_COLOR = readableChartColor(colors.roundDown);
/**
 * Stands in when no accent colour is given, and gives way to grey when the price is stale.
 */
const ACCENT = { label: '#ad6500', value: '#d6800b' };

/** A round's live numbers: what it is measured by, where it stands, and the time it has left. */
export const RoundSummary = memo(function RoundSummary({
  price: given,
  mode,
  countdown = '—',
  ...rest
}: Props) {
  // The words have 17 characters and would shrink all the numbers: on a page 390 wide at normal
  // text scale the size would fall to 12.
  const price = given.value === 'Price unavailable' ? { ...given, value: '—' } : given;
  const showsChances = mode === 'Odds';
  // The two are different components, so a change of mode mounts new numbers and no price slides
  // into a chance.
  const Sides = showsChances ? ChanceColumns : PriceColumns;
  const longest = Math.max(price.value.length, rest.priceToBeat?.length ?? 0);
  // With zero characters the division below gives infinity, so the chances leave the countdown at
  // its full size.
  const size = useFittedSize(showsChances ? 0 : longest);
  return (
    <View style={styles.row}>
      <Sides price={price} size={size} {...rest} />
      <View style={styles.time}>
        <Label text="Time left" />
        <Text numberOfLines={1} style={[styles.value, styles.still, size]}>
          {countdown}
        </Text>
      </View>
    </View>
  );
});

type ColumnsProps = Omit<Props, 'mode' | 'countdown'> & { size: { fontSize: number } };

function ChanceColumns({ winChance, scope }: ColumnsProps) {
  // The names are joined as "Yes · Up" for the eye and "Yes, Up" for a screen reader, which hears
  // "unavailable" where the dash stands. Each side has a scope of its own, so Yes and No animate
  // apart.
  const column = (side: 'yes' | 'no', names: [string, string], color: string) => {
    const chance = winChance?.[side];
    return (
      <>
        <View style={styles.side}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <Label text={names.join(' · ')} color={color} />
        </View>
        <AnimatedMarketPrice
          value={chance ?? '—'}
          scopeKey={`${scope}:chance:${side}`}
          accessibilityLabel={`${names.join(', ')}, ${chance ?? 'unavailable'}`}
          style={[styles.value, { color }]}
        />
      </>
    );
  };
  return (
    <>
      <View style={styles.first}>{column('yes', ['Yes', 'Up'], YES_COLOR)}</View>
      <View style={styles.second}>{column('no', ['No', 'Down'], NO_COLOR)}</View>
    </>
  );
}

/**
 * A stale price loses the accent in both its label and its value, even when the caller gave a
 * colour.
 */
function PriceColumns({ price, priceToBeat = '—', accentColor, scope, size }: ColumnsProps) {
  return (
    <>
      <View style={styles.first}>
        <Label text="Price to beat" />
        <FitText {...VALUE_FIT} style={[styles.value, styles.still, size]}>
          {priceToBeat}
        </FitText>
      </View>
      <View style={styles.second}>
        <Label
          text={price.label ?? 'Current price'}
          color={price.stale ? undefined : (accentColor ?? ACCENT.label)}
        />
        <AnimatedMarketPrice
          value={price.value}
          scopeKey={scope}
          style={[
            styles.value,
            size,
            { color: price.stale ? colors.textLow : (accentColor ?? ACCENT.value) },
          ]}
        />
      </View>
    </>
  );
}

const VALUE_SIZE = 21;
/** Beside the two prices: the inner space, the gaps, the divider and the time left. */
const TAKEN_WIDTH = 142;
/**
 * As a share of the font size: ten characters at size 20 are taken to be 120 wide.
 */
const DIGIT_WIDTH = 0.6;

/** The one size of all the numbers, at which the longer price still fits its column. */
function useFittedSize(characters: number) {
  const width = usePageWidth();
  const { fontScale } = useWindowDimensions();
  // The system enlarges text by the font scale, so the room is divided by it first. A page 390
  // wide at scale 1 leaves 124 for each price. Ten characters, as in "$97,500.25", then get 124 /
  // 6, rounded down to 20; nine would get 22 and are held at 21.
  const room = (width - TAKEN_WIDTH) / 2 / fontScale;
  return { fontSize: Math.min(VALUE_SIZE, Math.floor(room / (characters * DIGIT_WIDTH))) };
}

function Label({ text, color }: { text: string; color?: string }) {
  return (
    <Text numberOfLines={1} style={[styles.label, color ? { color } : undefined]}>
      {text}
    </Text>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingTop: 8, paddingBottom: 16 },
  first: { flex: 1 },
  second: {
    flex: 1.1,
    paddingLeft: 12,
    borderLeftWidth: 1,
    borderLeftColor: colors.borderMid,
  },
  time: { alignItems: 'flex-end' },
  side: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  dot: { width: 6, height: 6, borderRadius: 3 },
  label: { ...textStyles.badge, color: colors.textMid },
  value: {
    ...textStyles.title,
    fontSize: VALUE_SIZE,
    lineHeight: 28,
    fontVariant: ['tabular-nums'],
  },
  still: { color: colors.textMid },
});
