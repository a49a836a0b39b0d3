/*
 * Shows the holders of an outcome in a panel with two tabs, one for the whole ranking and one for
 * holders with an account. Each render filters the given rows by the chosen tab and never sorts
 * them. The read status is separate from the rows, so a list already at hand stays visible while
 * it is refreshed or after a refresh fails.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Spinner } from '../../ui/Spinner';
import { TabRow } from '../../ui/TabRow';
import { CARD_SURFACE, colors, fonts, textStyles } from '../../ui/theme';
import { HolderLine, type HolderRow } from './HolderLine';

/**
 * Tells how the latest read stands, not whether there are rows.
 */
export type HoldersStatus = 'ready' | 'loading' | 'unavailable';

/**
 * The constant assertion keeps the keys literal, so that Scope is a union of them and not just a
 * string.
 */
const SCOPES = [
  { key: 'all', label: 'All' },
  { key: 'murn', label: 'On Murn' },
] as const;
type Scope = (typeof SCOPES)[number]['key'];

type Props = { holders: readonly HolderRow[]; status?: HoldersStatus };

/** The biggest holders of an outcome, in the order given. */
export function TopHolders({ holders, status = 'ready' }: Props) {
  const [scope, setScope] = useState<Scope>('all');
  const all = holders.filter(({ murnOnly }) => !murnOnly);
  // The second tab filters the full list and not the first tab's, since rows marked murnOnly would
  // already be missing there.
  const shown = scope === 'all' ? all : holders.filter(({ isMurn }) => isMurn);

  // The empty text waits for the ready status, because ReadStatus speaks for the other two. It
  // blames the tab only when the first tab has rows. A place is counted within the visible tab and
  // matters just to rows that carry no rank of their own.
  return (
    <View style={styles.panel}>
      <View style={styles.header}>
        <Text style={styles.title}>Top holders</Text>
        <TabRow
          items={SCOPES}
          value={scope}
          onChange={setScope}
          height={28}
          gap={2}
          tabStyle={(selected) => [styles.scope, selected && styles.chosen]}
        >
          {({ label }, selected) => (
            <Text style={[styles.scopeLabel, selected && styles.chosenLabel]}>{label}</Text>
          )}
        </TabRow>
      </View>
      <ReadStatus status={status} hasRows={all.length > 0} />
      {shown.length > 0 ? <Text style={styles.caption}>Unrealized P&L</Text> : null}
      {shown.length === 0 && status === 'ready' ? (
        <Text style={styles.empty}>
          {scope === 'murn' && all.length > 0
            ? 'No Murn profiles in these top holders'
            : 'No holders yet'}
        </Text>
      ) : null}
      {shown.map((holder, index) => (
        <HolderLine
          key={holder.avatarSeed ?? `${holder.name}-${index}`}
          holder={holder}
          place={index + 1}
        />
      ))}
    </View>
  );
}

/**
 * The wording depends on the first tab's rows, so switching tabs doesn't change it.
 */
function ReadStatus({ status, hasRows }: { status: HoldersStatus; hasRows: boolean }) {
  if (status === 'ready') return null;
  if (status === 'unavailable') {
    return (
      <Text style={styles.status}>
        {hasRows
          ? 'Couldn’t refresh top holders. Showing recent holders.'
          : 'Top holders are temporarily unavailable.'}
      </Text>
    );
  }
  // One label serves both the screen reader and the visible text, which adds an ellipsis.
  const label = hasRows ? 'Refreshing top holders' : 'Loading top holders';
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={label}
      aria-busy
      style={styles.loading}
    >
      <Spinner size={16} color={colors.textMid} />
      <Text style={styles.status}>{label}…</Text>
    </View>
  );
}

/**
 * The panel's gap is 12; the caption's negative margin brings it within 6 of the first row.
 */
const styles = StyleSheet.create({
  panel: {
    paddingHorizontal: 12,
    paddingVertical: 16,
    borderRadius: 24,
    gap: 12,
    backgroundColor: colors.neutral,
    ...CARD_SURFACE,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
  },
  title: {
    flexShrink: 1,
    ...textStyles.subheading,
    color: colors.textHigh,
  },
  scope: { paddingHorizontal: 12, borderRadius: 14, justifyContent: 'center' },
  chosen: { backgroundColor: colors.white, boxShadow: '0px 2px 6px rgba(29,41,61,0.10)' },
  scopeLabel: {
    ...textStyles.caption,
    color: colors.textMid,
  },
  chosenLabel: { fontFamily: fonts.medium, color: colors.textHigh },
  loading: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  status: {
    flexShrink: 1,
    ...textStyles.caption,
    color: colors.textMid,
  },
  caption: {
    marginBottom: -6,
    ...textStyles.tiny,
    textAlign: 'right',
    color: colors.textLow,
  },
  empty: {
    paddingVertical: 12,
    ...textStyles.caption,
    textAlign: 'center',
    color: colors.textMid,
  },
});
