/*
 * Small building blocks for cards about positions: a coloured pill for the side, a pair of large
 * figures, and a panel of labelled cells with a line for each venue. They get finished texts and
 * tones and choose just colours, sizes and layout. Every text takes its limit of enlargement from
 * `useTextCap`, which depends on the page's width, so the parts of a card grow together. Figures
 * and cell values go through `FitText`, while names and pills are cut to one line.
 */
import { StyleSheet, Text, type TextStyle, View } from 'react-native';
import { FIGURE_FIT, positionTextCap, VALUE_FIT } from '../../markets/textFit';
import { VenueIcons } from '../../markets/VenueIcons';
import { FitText } from '../../ui/FitText';
import { usePageWidth } from '../../ui/pageWidth';
import { colors, fonts, textStyles } from '../../ui/theme';
import type { BetView, PositionsOverview } from './positionViews';

/**
 * Keyed by the tone of a profit or loss; "flat" is as quiet as the labels.
 */
const INKS = { up: colors.greenText, down: colors.red600, flat: colors.textMid };
/**
 * Fill and ink belong together: both change with the tone, so the text stands out from its pill.
 * "other" is for a side that is neither yes nor no.
 */
const PILLS = {
  yes: { fill: colors.green100, ink: colors.green700 },
  no: { fill: colors.red100, ink: colors.red600 },
  other: { fill: colors.mintTile, ink: colors.textHigh },
};

/** How far the system may enlarge the texts of these cards. */
export const useTextCap = () => positionTextCap(usePageWidth());

/**
 * `tone` sets the colours and `label` the text; neither is derived from the other.
 */
type PillProps = { label: string; tone: BetView['pillTone']; large?: boolean };

/**
 * The label stays on one line within the pill's 180 points, so a long name is cut off and doesn't
 * stretch the row. `large` adds padding and a bigger text style, but keeps that width.
 */
export function SidePill({ label, tone, large = false }: PillProps) {
  const { fill, ink } = PILLS[tone];
  return (
    <View style={[styles.pill, large && styles.largePill, { backgroundColor: fill }]}>
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={useTextCap()}
        style={[large ? styles.largePillText : styles.pillText, { color: ink }]}
      >
        {label}
      </Text>
    </View>
  );
}

type FiguresProps = {
  /**
   * Just the fields that a single bet and an overview have in common, so either can be passed.
   */
  view: Pick<PositionsOverview, 'value' | 'valueLabel' | 'pnl' | 'pnlTone' | 'pnlLabel'>;
  big?: boolean;
};

/** What a position is worth, and what it has brought. */
export function Figures({ view, big = false }: FiguresProps) {
  // `pnl` is null when the result isn't known, which is different from a result of zero.
  const { value, valueLabel, pnl, pnlTone, pnlLabel } = view;
  const cap = useTextCap();
  // Both halves take the same size, so the worth and the result keep equal weight.
  const size = big ? styles.bigFigure : styles.figure;
  // Two equal halves, the right one aligned to its outer edge. For a missing result `missing`
  // comes last in the style list and wins over the tone's ink, so "Unavailable" is never green or
  // red.
  return (
    <View style={styles.figures}>
      <View style={styles.half}>
        <FitText {...FIGURE_FIT} maxFontSizeMultiplier={cap} style={size}>
          {value}
        </FitText>
        <Text maxFontSizeMultiplier={cap} style={styles.label}>
          {valueLabel}
        </Text>
      </View>
      <View style={[styles.half, styles.right]}>
        <FitText
          {...FIGURE_FIT}
          maxFontSizeMultiplier={cap}
          style={[size, { color: INKS[pnlTone] }, pnl === null && styles.missing]}
        >
          {pnl ?? 'Unavailable'}
        </FitText>
        <Text maxFontSizeMultiplier={cap} style={[styles.label, styles.rightText]}>
          {pnlLabel}
        </Text>
      </View>
    </View>
  );
}

type PanelProps = {
  /**
   * The label is also the key of its cell, so two cells of one panel mustn't share a label.
   */
  cells: readonly { label: string; value: string }[];
  /**
   * One line for each venue. The venue is the key, so it may occur once; without legs the panel
   * ends after its cells.
   */
  legs?: BetView['legs'];
  /**
   * Less padding above and below and smaller gaps; the text sizes stay the same.
   */
  compact?: boolean;
};

/**
 * Cells share the width equally in one row, and the legs follow below. The first leg alone has a
 * line above it, which parts the legs from the cells. A leg without a value leaves that column
 * out, and its shares move to the edge.
 */
export function Panel({ cells, legs = [], compact = false }: PanelProps) {
  const cap = useTextCap();
  return (
    <View style={[styles.panel, compact && styles.compactPanel]}>
      <View style={styles.cells}>
        {cells.map(({ label, value }) => (
          <View key={label} style={styles.cell}>
            <Text maxFontSizeMultiplier={cap} style={styles.label}>
              {label}
            </Text>
            <FitText {...VALUE_FIT} maxFontSizeMultiplier={cap} style={styles.value}>
              {value}
            </FitText>
          </View>
        ))}
      </View>
      {legs.map(({ venue, name, shares, value }, place) => (
        <View key={venue} style={[styles.leg, place === 0 && styles.firstLeg]}>
          <VenueIcons venues={[venue]} accessibilityLabel={name} style={styles.logo} />
          <Text numberOfLines={1} maxFontSizeMultiplier={cap} style={styles.legName}>
            {name}
          </Text>
          <Text maxFontSizeMultiplier={cap} style={styles.legShares}>
            {shares}
          </Text>
          {value ? (
            <Text maxFontSizeMultiplier={cap} style={styles.legValue}>
              {value}
            </Text>
          ) : null}
        </View>
      ))}
    </View>
  );
}

/**
 * Digits of equal width keep a number from shifting sideways when its value changes. Spread this
 * after a text style, so that its colour counts.
 */
const figures: TextStyle = { color: colors.textHigh, fontVariant: ['tabular-nums'] };

/**
 * In a list of styles the later one wins, and the same goes for spreads: `legShares` sets its
 * colour after `figures` and so stays quieter than `legValue`. `largePill` and `compactPanel` hold
 * only what differs from `pill` and `panel`, and are laid over them. `legName` takes the free
 * width and pushes the numbers to the right.
 */
const styles = StyleSheet.create({
  pill: { maxWidth: 180, paddingHorizontal: 8, paddingVertical: 1, borderRadius: 999 },
  largePill: { paddingHorizontal: 10, paddingVertical: 2 },
  pillText: { ...textStyles.badge, fontFamily: fonts.semibold },
  largePillText: { ...textStyles.captionStrong, fontFamily: fonts.semibold },
  figures: { flexDirection: 'row', gap: 16 },
  half: { flex: 1 },
  right: { alignItems: 'flex-end' },
  rightText: { textAlign: 'right' },
  figure: { ...textStyles.heading, fontFamily: fonts.semibold, ...figures },
  bigFigure: { ...textStyles.display, ...figures },
  missing: { color: colors.textMid },
  label: { ...textStyles.footnote, color: colors.textMid },
  panel: { padding: 12, gap: 10, borderRadius: 16, backgroundColor: colors.neutralLow },
  compactPanel: { paddingVertical: 8, gap: 6 },
  cells: { flexDirection: 'row', gap: 12 },
  cell: { flex: 1 },
  value: { ...textStyles.bodySmallStrong, ...figures },
  leg: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  firstLeg: { paddingTop: 8, borderTopWidth: 1, borderTopColor: colors.borderLow },
  logo: { marginTop: 0 },
  legName: { flex: 1, ...textStyles.caption, color: colors.textHigh },
  legShares: { ...textStyles.caption, ...figures, color: colors.textMid },
  legValue: { ...textStyles.captionStrong, ...figures },
});
