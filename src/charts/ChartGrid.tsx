/*
 * Draws the plot's three rules with their values in a column to the right. The column's width
 * comes from one function, used both for placing the labels and by `labelColumn`, which tells how
 * much room they take. When the labels change, old and new ones can lie over each other while they
 * fade.
 */
import { Animated, StyleSheet, View } from 'react-native';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { clampToPlot, PLOT_INSET, type PlotSize } from './plot';
import type { ChartValueMode } from './types';
import { useLabelCrossfade } from './useLabelCrossfade';

const LABEL_GAP = 6;
const LABEL_HEIGHT = 18;
/**
 * How near a chip's centre may come to a rule before that rule's label gives way.
 */
const CHIP_CLEARANCE = 20;

// Their texts keep their size: cut short, a figure would read as another.
const MONEY_CHARACTER = 7.5;
const LABELS = {
  money: { ...textStyles.tiny, width: 86 },
  price: { ...textStyles.footnote, width: 52 },
  percent: { ...textStyles.caption, width: 36 },
};

/** Dollars come in all lengths, and a small sum leaves the plot more room. */
function labelWidth(mode: ChartValueMode, labels: readonly string[]): number {
  // For money the width is a cap: a longest label of 6 characters takes 45, one of 12 would take
  // 90 and gets 86. Money needs at least one label, as the maximum of none is minus infinity.
  const { width } = LABELS[mode];
  const longest = Math.max(...labels.map(({ length }) => length));
  return mode === 'money' ? Math.min(width, longest * MONEY_CHARACTER) : width;
}

/**
 * Must be given the same mode and labels as the grid, or the room kept free won't match the column
 * drawn.
 */
export const labelColumn = (mode: ChartValueMode, labels: readonly string[]): number =>
  labelWidth(mode, labels) + LABEL_GAP;

type Props = {
  size: PlotSize;
  labels: string[];
  valueMode: ChartValueMode;
  animate: boolean;
  /** Where a reference chip stands in the label column. */
  chipY: number | null;
};

/** Three rules across the plot, and their values beside it. */
export function ChartGrid({ size: { width, height }, labels, valueMode, animate, chipY }: Props) {
  const { rows, opacity } = useLabelCrossfade(labels, animate);
  const labelled = { left: width + LABEL_GAP, width: labelWidth(valueMode, labels) };
  const place = [LABELS[valueMode], styles.label, labelled];
  // The order is top, middle, bottom, and `labels` must follow it, since the index picks the text,
  // the fade and the key.
  return [PLOT_INSET, height / 2, height - PLOT_INSET].map((y, index) => {
    const fade = opacity?.[index];
    const leaving = rows?.[index]?.out;
    // The chip is measured where it is drawn, after clamping to the plot, so one for a value off
    // the scale still hides the label at that edge. The rule itself stays.
    const isCovered = chipY !== null && Math.abs(y - clampToPlot(chipY, height)) < CHIP_CLEARANCE;
    // Centres the label on its rule: half of its height of 18 lies above.
    const top = y - LABEL_HEIGHT / 2;
    return (
      <View key={['top', 'middle', 'bottom'][index]} style={styles.row}>
        <Image
          source={index === 0 ? murnAssets.mChartGridTop : murnAssets.mChartGrid}
          contentFit="fill"
          style={[styles.rule, { top: y - 0.5, width }]}
        />
        {isCovered ? null : (
          <>
            {leaving == null ? null : (
              <Animated.Text
                {...unspoken}
                numberOfLines={1}
                allowFontScaling={false}
                style={[place, { top, opacity: fade?.out ?? 0 }]}
              >
                {leaving}
              </Animated.Text>
            )}
            <Animated.Text
              {...unspoken}
              numberOfLines={1}
              allowFontScaling={false}
              style={[place, { top, opacity: fade?.in ?? 1 }]}
            >
              {labels[index]}
            </Animated.Text>
          </>
        )}
      </View>
    );
  });
}

const styles = StyleSheet.create({
  row: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  rule: { position: 'absolute', left: 0, height: 1 },
  label: {
    position: 'absolute',
    height: LABEL_HEIGHT,
    lineHeight: LABEL_HEIGHT,
    textAlign: 'right',
    color: colors.alphaDark60,
    fontVariant: ['tabular-nums'],
  },
});
