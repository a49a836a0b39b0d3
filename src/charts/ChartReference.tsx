/*
 * Marks one value with a labelled horizontal line, in one look for crypto prices and another for
 * the rest. The content is built first and then put into a row, which either follows the chart's
 * animated scale or stands at a fixed height taken from the value range.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Line } from 'react-native-svg';
import { colors, textStyles } from '../ui/theme';
import { AnimatedPriceReference } from './AnimatedPriceReference';
import { type PlotSize, plotY } from './plot';
import type { HistoryChart } from './useHistoryChart';

const CHIP_HEIGHT = 22;

type Props = { chart: HistoryChart; size: PlotSize; value: number; label: string; moves: boolean };

/** Points to a value that lies off the scale. */
function arrow(value: number, { cryptoPrice, yDomain: { min, max } }: HistoryChart): string {
  // The bounds count as on the scale: with a range of 10 to 20, a value of 20 gets no arrow, 21
  // points up and 9 points down. Charts of other kinds get none.
  if (!cryptoPrice || (value >= min && value <= max)) return '';
  return value > max ? ' ↑' : ' ↓';
}

/** One value drawn across the plot, such as the price to beat. */
export function ChartReference({ chart, size, value, label, moves }: Props) {
  const isCrypto = chart.cryptoPrice;
  const text = (
    <Text
      numberOfLines={1}
      allowFontScaling={false}
      style={isCrypto ? styles.cryptoText : styles.chipText}
    >
      {label}
      {arrow(value, chart)}
    </Text>
  );
  // The crypto chip is positioned absolutely, 6 past the plot's right edge, so its line keeps the
  // full width. In the other look the chip comes first in the row and the dashes fill what it
  // leaves.
  const content = isCrypto ? (
    <>
      <View style={styles.cryptoLine} />
      <View style={[styles.cryptoChip, { left: size.width + 6 }]}>{text}</View>
    </>
  ) : (
    <>
      <View style={styles.chip}>{text}</View>
      <View style={styles.dashes}>
        <Svg width="100%" height={1}>
          <Line
            x1="0"
            x2="100%"
            y1={0.5}
            y2={0.5}
            stroke="#000000"
            strokeOpacity={0.45}
            strokeDasharray={[3, 3]}
          />
        </Svg>
      </View>
    </>
  );
  if (moves) {
    return (
      <AnimatedPriceReference
        scale={chart.animatedScale}
        value={value}
        height={size.height}
        style={styles.row}
        clampToPlot
      >
        {content}
      </AnimatedPriceReference>
    );
  }
  // The row's negative margin lifts it by half its height. A value at y 80 gives a row from 69 to
  // 91, with the line through its middle at 80.
  return (
    <View style={[styles.row, { top: plotY(value, chart.yDomain, size.height) }]}>{content}</View>
  );
}

const styles = StyleSheet.create({
  // Centred on the value. Without a height, a phone would give its text none either.
  row: {
    position: 'absolute',
    left: 0,
    right: 0,
    height: CHIP_HEIGHT,
    marginTop: -CHIP_HEIGHT / 2,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    pointerEvents: 'none',
  },
  chip: {
    borderRadius: 6,
    paddingHorizontal: 6,
    paddingVertical: 2,
    backgroundColor: colors.alphaPrimary90,
  },
  chipText: { ...textStyles.micro, color: colors.white },
  dashes: { flex: 1, height: 1 },
  cryptoLine: { flex: 1, height: 1, backgroundColor: colors.textHigh },
  cryptoChip: {
    position: 'absolute',
    height: CHIP_HEIGHT,
    borderRadius: 8,
    paddingHorizontal: 4,
    paddingVertical: 2,
    backgroundColor: colors.borderMid,
  },
  cryptoText: {
    ...textStyles.footnote,
    color: colors.textHigh,
  },
});
