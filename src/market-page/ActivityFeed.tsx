import { memo, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { readableChartColor, readableTextColor } from '../charts/readableColor';
import { UserAvatar } from '../markets/UserAvatar';
import { getMarketActivity } from '../server/endpoints/markets';
import { createReading } from '../server/reading';
import { Notice } from '../ui/Notice';
import { CARD_SURFACE, colors, fonts, textStyles } from '../ui/theme';
import { useReading } from '../ui/useReading';
import {
  type ActivityRow,
  type ActivityTarget,
  activityLegendFor,
  readActivity,
} from './activityRows';
import { BusyLine } from './BusyLine';
import { ladderRowsOf } from './marketClass';
import { FIRST_ROWS, usePage } from './page';

const LISTED = 20;

type Wanted = { targets: readonly ActivityTarget[]; title: string };

const marketActivity = createReading(({ targets, title }: Wanted, signal) =>
  readActivity((id) => getMarketActivity(id, LISTED, signal), targets, title),
);

/** Read whenever it is opened; until then, what was read last stays. */
export function useActivity(isOpen: boolean) {
  const { conditionId, view, expanded, reloads } = usePage();
  const rungs = ladderRowsOf(view);
  const shown = rungs.slice(0, expanded ? undefined : FIRST_ROWS);
  const own = conditionId ? [{ conditionId, rowName: '' }] : [];
  const targets =
    rungs.length > 1 ? shown.map(({ id, name }) => ({ conditionId: id, rowName: name })) : own;
  const { value, waiting, busy, error, again } = useReading(
    marketActivity,
    isOpen && targets.length > 0 ? { targets, title: view.title } : null,
  );
  const [rows, setRows] = useState<readonly ActivityRow[]>();
  useEffect(() => {
    if (value) setRows(value);
  }, [value]);
  useEffect(() => {
    if (reloads > 0) again();
  }, [reloads, again]);
  return { rows, loading: waiting || busy, failed: error !== undefined, again };
}

/** The latest trades that people here made on the market. */
export const ActivityFeed = memo(function ActivityFeed({
  rows,
  loading,
  failed,
  again,
}: ReturnType<typeof useActivity>) {
  if (!loading && !rows && failed) {
    return (
      <Notice
        urgent
        title="Couldn’t load the latest trades."
        action={{ label: 'Try again', onPress: again }}
      />
    );
  }
  if (!loading && rows?.length === 0) {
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
        <BusyLine text={rows?.length ? 'Refreshing activity' : 'Loading activity'} />
      ) : null}
      {rows?.map((row, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a trade has no id, and the newest push down.
        <Trade key={place} row={row} isFirst={place === 0} />
      ))}
    </View>
  );
});

function Trade({ row, isFirst }: { row: ActivityRow; isFirst: boolean }) {
  const { actor, detail, age } = row;
  return (
    <View style={[styles.row, !isFirst && styles.ruled]}>
      <UserAvatar size={32} seed={actor} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.actor}>
          {actor}
        </Text>
        {row.named ? <NamedTrade row={row} /> : <SidedTrade row={row} />}
      </View>
      <View style={styles.end}>
        <Text style={styles.detail}>{detail}</Text>
        <Text style={styles.age}>{age}</Text>
      </View>
    </View>
  );
}

const SidedTrade = ({ row: { verb, side, outcome } }: { row: ActivityRow }) => (
  <Text numberOfLines={1} style={styles.trade}>
    {verb} <Text style={side === 'Yes' ? styles.yes : styles.no}>{side}</Text> on {outcome}
  </Text>
);

function NamedTrade({ row: { verb, outcome } }: { row: ActivityRow }) {
  const { view } = usePage();
  const { color, neutral } = activityLegendFor(view.statements, outcome);
  const ink = color && readableChartColor(color);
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
  actor: { ...textStyles.bodySmallStrong, color: colors.textHigh },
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
