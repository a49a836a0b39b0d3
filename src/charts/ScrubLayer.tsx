/*
 * Shows what a scrub has hit: a vertical line, a dot for each hit and a bubble with the values. It
 * draws nothing without hits, and it takes all positions in the plot's own coordinates. The bubble
 * is placed from the width its last layout reported, so a wide one is first drawn by estimate and
 * then moved.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { dateText } from '../lib/dateText';
import { colors, fonts, textStyles } from '../ui/theme';
import { type PlotSize, plotX, plotY } from './plot';
import { type ValueForm, valueText } from './reading';
import type { ScrubHit } from './scrub';
import type { ChartDomain, ValueRange } from './types';

/** Where the readout stands: over the plot, in room kept above it, or over whatever is above it. */
export type ScrubPlacement = 'overlay' | 'above' | 'over-heading';

type Props = {
  x: number;
  hits: ScrubHit[];
  size: PlotSize;
  window?: ChartDomain;
  yDomain: ValueRange;
  form: ValueForm;
  placement: ScrubPlacement;
  isTape: boolean;
};

const DOT = 10;

const timeText = (atMs: number): string =>
  `${dateText(atMs, 'Mar 4')} ${dateText(atMs, '3:05 PM')}`;

/** `drawn` is the bubble's own width: several values make it wider than it need be. */
function bubblePlace(
  x: number,
  width: number,
  { placement, hasTimes, drawn }: { placement: ScrubPlacement; hasTimes: boolean; drawn: number },
) {
  const isOverlay = placement === 'overlay';
  // Three widths, for rows with their own times, for the overlay and for a bubble above the plot.
  const wanted = hasTimes ? 220 : isOverlay ? 124 : 164;
  // Never wider than the plot, which keeps `width - bubble` below from going negative.
  const bubble = Math.min(width, isOverlay ? Math.max(wanted, drawn) : wanted);
  // Keeps the bubble within the plot. With a width of 300, a drawn width of 180 and the finger at
  // 290, an overlay wants 230 but gets 120. Going by the estimate of 124 it would start at 176 and
  // end at 356, outside the plot.
  const left = Math.max(0, Math.min(width - bubble, x - (isOverlay ? 60 : bubble / 2)));
  if (isOverlay) {
    const fixed = hasTimes ? { width: Math.min(width, wanted) } : { maxWidth: width };
    return { left, top: -6, minWidth: 124, ...fixed };
  }
  // Negative tops lift the bubble out of the plot. With one shared time it covers 52 to 8 above
  // the top edge, which fits the margin of 52 that the plot keeps for the `above` placement.
  return hasTimes
    ? { left, top: -90, width: bubble }
    : { left, top: -52, width: bubble, height: 44 };
}

/** What is under the finger: a line, a dot on each history, and their values. */
export function ScrubLayer({ x, hits, size, window, yDomain, form, placement, isTape }: Props) {
  // Has to stay above the early return, since hooks must run in the same order on every render.
  const [drawn, setDrawn] = useState(0);
  const first = hits[0];
  if (!first) return null;
  // One differing time is enough to give each value its own time and the bubble a general heading.
  const hasTimes = hits.some(({ atMs }) => atMs !== first.atMs);
  const span = window ?? { startMs: first.atMs, endMs: first.atMs };
  // The line is 1 wide and the dots are `DOT` wide, so half of that is taken off to centre them.
  // On a tape the dots are left out here, as the tape plot receives the same hits.
  return (
    <View testID="chart-scrub" style={styles.layer}>
      <View style={[styles.line, { left: x - 0.5, height: size.height }]} />
      {isTape
        ? null
        : hits.map(({ id, color, atMs, pct }) => (
            <View
              key={id}
              style={[
                styles.dot,
                {
                  left: plotX(atMs, span, size.width) - DOT / 2,
                  top: plotY(pct, yDomain, size.height) - DOT / 2,
                  backgroundColor: color,
                },
              ]}
            />
          ))}
      <View
        onLayout={({ nativeEvent }) => setDrawn(nativeEvent.layout.width)}
        style={[styles.bubble, bubblePlace(x, size.width, { placement, hasTimes, drawn })]}
      >
        <Text numberOfLines={1} style={styles.time}>
          {hasTimes ? 'Observation times' : timeText(first.atMs)}
        </Text>
        <View style={hasTimes ? styles.column : styles.row}>
          {hits.map((hit) => (
            <View key={hit.id} style={styles.value}>
              <View style={[styles.key, { backgroundColor: hit.color }]} />
              <Text numberOfLines={1} style={styles.number}>
                {valueText(hit.pct, form, hit.estimated)}
              </Text>
              {hasTimes ? <Text style={styles.time}>{timeText(hit.atMs)}</Text> : null}
            </View>
          ))}
        </View>
      </View>
    </View>
  );
}

/**
 * The layer lets touches through, so that the bubble and line do not take the finger's events from
 * the plot beneath.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  line: { position: 'absolute', top: 0, width: 1, backgroundColor: 'rgba(0,0,0,0.35)' },
  dot: {
    position: 'absolute',
    width: DOT,
    height: DOT,
    borderRadius: DOT / 2,
    borderWidth: 2,
    borderColor: colors.white,
  },
  bubble: {
    position: 'absolute',
    borderRadius: 12,
    paddingHorizontal: 10,
    paddingVertical: 6,
    gap: 2,
    backgroundColor: colors.alphaPrimary90,
  },
  time: {
    ...textStyles.micro,
    fontFamily: fonts.regular,
    color: colors.alphaWhite70,
    fontVariant: ['tabular-nums'],
  },
  row: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 10 },
  column: { gap: 2 },
  value: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  key: { width: 6, height: 6, borderRadius: 3 },
  number: {
    ...textStyles.footnote,
    fontFamily: fonts.semibold,
    color: colors.white,
    fontVariant: ['tabular-nums'],
  },
});
