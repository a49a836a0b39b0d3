/*
 * Draws one row of a holders list from texts that are already formatted. HolderRow is the contract
 * with the code that builds the rows: a missing field has a fallback here, so a builder leaves out
 * what it doesn't know. HolderLine lays out the avatar, place, value and optional note, and passes
 * the profit to Profit, which picks its colour.
 */
import { StyleSheet, Text, View } from 'react-native';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { colors, fonts, textStyles } from '../../ui/theme';
import { UserAvatar } from '../../ui/UserAvatar';
import { withHaptic } from '../../ui/withHaptic';

/** One holder of an outcome; all its figures are formatted. */
export type HolderRow = {
  name: string;
  /** Also tells rows apart: a user id or a wallet address. */
  avatarSeed?: string;
  avatarUrl?: string;
  /** Null hides the place; left out, the row shows its place in the list. */
  rank?: number | null;
  /**
   * Left out, the line under the name reads "Current value".
   */
  detail?: string;
  /**
   * Left out, a dash stands in its place.
   */
  valueUsd?: string;
  /**
   * Left out when the profit is unknown, which the row says in words; a profit of zero is still
   * passed, marked neutral.
   */
  pnl?: {
    usd: string;
    pct?: string;
    positive: boolean;
    neutral?: boolean;
    accessibilityLabel: string;
  };
  /**
   * An empty note counts as none.
   */
  note?: string;
  /**
   * Without it the note is shown with no "Read more" button; without a note it has no effect.
   */
  onOpenNote?: () => void;
  /** Has an account in the app. */
  isMurn: boolean;
  /** Belongs only to the list of those who have one. */
  murnOnly?: boolean;
};

export function HolderLine({ holder, place }: { holder: HolderRow; place: number }) {
  // A default replaces undefined alone, so a rank of null survives and hides the badge, while a
  // missing rank becomes the place.
  const { name, avatarSeed, avatarUrl, rank = place, detail, valueUsd, note, onOpenNote } = holder;
  return (
    <View style={styles.row}>
      <View>
        <UserAvatar size={44} seed={avatarSeed ?? name} uri={avatarUrl} />
        {rank === null ? null : (
          <View style={styles.place}>
            <Text allowFontScaling={false} style={styles.placeText}>
              {rank}
            </Text>
          </View>
        )}
      </View>
      <View style={styles.content}>
        <View style={styles.lines}>
          <View style={styles.line}>
            <Text numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            <Text style={styles.value}>{valueUsd ?? '—'}</Text>
          </View>
          <View style={styles.line}>
            <Text numberOfLines={2} style={styles.detail}>
              {detail ?? 'Current value'}
            </Text>
            <Profit pnl={holder.pnl} />
          </View>
        </View>
        {note ? (
          <View style={styles.note}>
            <Text numberOfLines={2} style={styles.noteText}>
              {note}
            </Text>
            {onOpenNote ? (
              <InteractionPressable
                accessibilityRole="button"
                hitSlop={6}
                onPress={withHaptic(onOpenNote)}
                style={styles.more}
              >
                <Text style={styles.moreText}>Read more</Text>
              </InteractionPressable>
            ) : null}
          </View>
        ) : null}
      </View>
    </View>
  );
}

function Profit({ pnl }: Pick<HolderRow, 'pnl'>) {
  if (!pnl) return <Text style={styles.profit}>P&L unavailable</Text>;
  // Neutral is tested first because a profit of zero may be marked positive as well, and would
  // otherwise be shown in the success colour.
  const color = pnl.neutral ? colors.textMid : pnl.positive ? colors.success : colors.red400;
  return (
    <Text accessibilityLabel={pnl.accessibilityLabel} style={[styles.profit, { color }]}>
      {pnl.usd}
      {pnl.pct ? <Text style={styles.share}> ({pnl.pct})</Text> : null}
    </Text>
  );
}

/**
 * The two lines are at least 44 high, like the avatar, so they stay centred on it when there is no
 * note; a note goes below them. The place badge is positioned against the avatar's own wrapper and
 * overhangs its corner by 4. Its size is fixed, which is why its text doesn't scale with the
 * system font.
 */
const styles = StyleSheet.create({
  row: {
    paddingTop: 12,
    borderTopWidth: 1,
    borderTopColor: colors.borderLow,
    flexDirection: 'row',
    gap: 10,
  },
  place: {
    position: 'absolute',
    top: -4,
    left: -4,
    width: 24,
    height: 24,
    borderRadius: 12,
    borderWidth: 2.5,
    borderColor: colors.neutral,
    backgroundColor: colors.brand,
    alignItems: 'center',
    justifyContent: 'center',
  },
  placeText: { ...textStyles.badge, fontFamily: fonts.semibold, color: colors.onBrand },
  content: { flex: 1, gap: 6 },
  lines: { minHeight: 44, justifyContent: 'center' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: {
    flex: 1,
    ...textStyles.bodyStrong,
    color: colors.textHigh,
  },
  detail: { flex: 1, ...textStyles.tiny, color: colors.textLow },
  value: {
    ...textStyles.bodySmallStrong,
    fontVariant: ['tabular-nums'],
    color: colors.textHigh,
  },
  profit: {
    ...textStyles.footnote,
    fontFamily: fonts.medium,
    fontVariant: ['tabular-nums'],
    color: colors.textMid,
  },
  share: { fontFamily: fonts.regular },
  note: { gap: 2 },
  noteText: { ...textStyles.footnote, color: colors.textMid },
  more: { alignSelf: 'flex-start' },
  moreText: { ...textStyles.footnote, fontFamily: fonts.medium, color: colors.textHigh },
});
