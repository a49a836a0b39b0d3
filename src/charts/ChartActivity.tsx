/*
 * Tells the reader of a chart what its data is doing: paused, busy, or whatever message the caller
 * passes. The pieces keep no state and let touches through to the plot. Where they sit depends on
 * whether there is a line to keep clear of.
 */
import { StyleSheet, Text, View } from 'react-native';
import { colors, textStyles } from '../ui/theme';

const PAUSED = 'Price history updates are temporarily paused.';
const RETAINED = 'Showing the last available history.';

type PausedProps = { label: string | undefined; hasPoints: boolean; live: boolean };

export function PausedNotice({ label: given, hasPoints, live }: PausedProps) {
  // An empty label also falls back to the standard text.
  const label = given || PAUSED;
  // Said only when old points are on show and nothing live comes in. The spoken label joins both
  // texts, since an accessible view is read as one element.
  const retained = hasPoints && !live ? RETAINED : null;
  return (
    <View
      accessible
      aria-label={retained ? `${label} ${retained}` : label}
      aria-busy={false}
      aria-live="off"
      style={hasPoints ? styles.badge : styles.block}
    >
      <Text style={styles.activity}>{label}</Text>
      {retained ? <Text style={styles.note}>{retained}</Text> : null}
    </View>
  );
}

type BusyProps = { label: string | undefined; loading: boolean; hasPoints: boolean };

/** For screen readers, which leave out what has no opacity: on screen it is empty. */
export function BusyIndicator({ label, loading, hasPoints }: BusyProps) {
  // A given label wins. Otherwise loading is told apart by whether points are there already, and
  // work that isn't loading counts as a refresh.
  const loadingText = hasPoints ? 'Loading more price history' : 'Loading price history';
  return (
    <View
      accessible
      role="progressbar"
      aria-busy
      aria-label={label || (loading ? loadingText : 'Refreshing price history')}
      style={styles.busy}
    />
  );
}

export function ChartMessage({ children }: { children: string }) {
  return <Text style={styles.message}>{children}</Text>;
}

/**
 * Spread after the text styles, so that its colour and alignment win over theirs.
 */
const text = { color: colors.textMid, textAlign: 'center' } as const;

// Texts on an empty plot grow upwards from the rule across its middle, which would strike them out.
const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    left: 8,
    right: 8,
    bottom: 8,
    gap: 4,
    paddingVertical: 8,
    borderRadius: 12,
    backgroundColor: colors.alphaWhite83,
    pointerEvents: 'none',
  },
  block: {
    position: 'absolute',
    bottom: '52%',
    left: 0,
    right: 0,
    gap: 4,
    paddingHorizontal: 12,
    pointerEvents: 'none',
  },
  activity: { ...textStyles.footnote, ...text, lineHeight: 16 },
  note: { ...textStyles.tiny, ...text },
  busy: { position: 'absolute', width: 1, height: 1, pointerEvents: 'none' },
  message: {
    ...textStyles.caption,
    ...text,
    position: 'absolute',
    bottom: '55%',
    left: 0,
    right: 0,
    pointerEvents: 'none',
  },
});
