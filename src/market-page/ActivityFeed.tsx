/*
 * Draws a card of trades, one row each, from values already worded for display. Loading adds a
 * busy line above whatever rows there are, so earlier trades stay readable during a refresh. Each
 * row hands its middle line to one of two forms: a named outcome with a coloured mark, or a side
 * in green or red followed by its outcome.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { readableChartColor, readableTextColor } from '../charts/readableColor';
import { Chip } from '../ui/Chip';
import { Notice } from '../ui/Notice';
import { CARD_SURFACE, colors, fonts, textStyles } from '../ui/theme';
import { UserAvatar } from '../ui/UserAvatar';
import type { ActivityLegend, ActivityRow } from './activityRows';
import { BusyLine } from './BusyLine';
import { ACTIVITY } from './samples';

/**
 * Left out, items falls back to the sample rows, so a caller that has no trades must pass an empty
 * list to get the notice.
 */
type Props = { items?: readonly ActivityRow[]; loading?: boolean };

/** The latest trades that people here made on the market. */
export const ActivityFeed = memo(function ActivityFeed({
  items = ACTIVITY,
  loading = false,
}: Props) {
  // Loading wins over emptiness: with no rows and a read under way the card holds just the busy
  // line, and the notice waits until the read is over.
  if (!loading && items.length === 0) {
    return (
      <Notice
        title="No trades on Murn yet"
        text="Fills by Murn traders on this market show up here."
      />
    );
  }
  return (
    <View style={styles.card}>
      {loading ? (
        <BusyLine text={items.length > 0 ? 'Refreshing activity' : 'Loading activity'} />
      ) : null}
      {items.map((row, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a trade has no id, and the newest push down.
        <Trade key={place} row={row} isFirst={place === 0} />
      ))}
    </View>
  );
});

/**
 * The dividing line belongs to the top of a row, so the first row goes without it and the card's
 * edge stays clear.
 */
function Trade({ row, isFirst }: { row: ActivityRow; isFirst: boolean }) {
  const { actor, detail, age } = row;
  return (
    <View style={[styles.row, !isFirst && styles.ruled]}>
      <UserAvatar size={32} seed={actor} />
      <View style={styles.texts}>
        <View style={styles.name}>
          <Text numberOfLines={1} style={styles.actor}>
            {actor}
          </Text>
          {row.pnl ? <Chip label={row.pnl} /> : null}
        </View>
        {row.named ? <NamedTrade row={row} legend={row.named} /> : <SidedTrade row={row} />}
      </View>
      <View style={styles.end}>
        <Text style={styles.detail}>{detail}</Text>
        <Text style={styles.age}>{age}</Text>
      </View>
    </View>
  );
}

/**
 * Only the exact text "Yes" is drawn green; a side with any other wording or case is red.
 */
const SidedTrade = ({ row: { verb, side, outcome } }: { row: ActivityRow }) => (
  <Text numberOfLines={1} style={styles.trade}>
    {verb} <Text style={side === 'Yes' ? styles.yes : styles.no}>{side}</Text> on {outcome}
  </Text>
);

type NamedProps = { row: ActivityRow; legend: ActivityLegend };

/**
 * A neutral outcome gets a hollow ring and another one a filled dot, both in the same ink.
 */
function NamedTrade({ row: { verb, outcome }, legend: { color, neutral } }: NamedProps) {
  // The mark and the name start from one colour but pass through separate functions, one for
  // charts and one for text on white. Without a colour the mark is left out and the name keeps the
  // style's own colour.
  const ink = color && readableChartColor(color);
  // Grouped under one label, so that a screen reader speaks verb and outcome as one phrase and
  // skips the mark.
  return (
    <View accessible accessibilityLabel={`${verb} ${outcome}`} style={styles.named}>
      <Text style={styles.trade}>{verb}</Text>
      {ink ? (
        <View
          style={[
            styles.dot,
            neutral ? [styles.ring, { borderColor: ink }] : { backgroundColor: ink },
          ]}
        />
      ) : null}
      <Text
        numberOfLines={1}
        style={[styles.outcome, color ? { color: readableTextColor(color, colors.white) } : null]}
      >
        {outcome}
      </Text>
    </View>
  );
}

/**
 * Actor and outcome may shrink, which lets a long name be cut to one line while the chip or dot
 * beside it keeps its size.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    paddingHorizontal: 16,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  row: { paddingVertical: 12, flexDirection: 'row', gap: 12 },
  ruled: { borderTopWidth: 1, borderTopColor: colors.borderLow },
  texts: { flex: 1 },
  name: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  actor: { flexShrink: 1, ...textStyles.bodySmallStrong, color: colors.textHigh },
  trade: { ...textStyles.caption, color: colors.textMid },
  yes: { fontFamily: fonts.semibold, color: colors.green700 },
  no: { fontFamily: fonts.semibold, color: colors.red600 },
  named: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  ring: { borderWidth: 1.5 },
  outcome: { flexShrink: 1, ...textStyles.captionStrong, color: colors.textHigh },
  end: { alignItems: 'flex-end' },
  detail: {
    ...textStyles.bodySmallStrong,
    fontVariant: ['tabular-nums'],
    color: colors.textHigh,
  },
  age: { ...textStyles.footnote, color: colors.textMid },
});
