/*
 * Shows the opened part of a history row: its details, with a copy button where one is allowed,
 * and links to a block explorer. Copying and opening both go through run, which starts the work
 * and puts its outcome into one line of feedback at the bottom. That line belongs to the latest
 * press: an earlier one that finishes late is ignored.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { POLYGON_TRANSACTIONS } from '../../money/history/chains';
import type { WalletHistoryItem } from '../../money/history/item';
import { copyText } from '../../platform/clipboard';
import { haptics } from '../../platform/haptics';
import { openLink } from '../../platform/links';
import { AlertText } from '../../ui/AlertText';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { colors, textStyles } from '../../ui/theme';

/**
 * How long a feedback text stays before it clears itself.
 */
const FEEDBACK_MS = 3000;

/** What a row holds beyond its line: each part to read, to copy or to look up. */
export function TransactionDetails({ item }: { item: WalletHistoryItem }) {
  const { feedback, run } = useFeedback();
  // The list wins over the single link, even when the list is empty.
  const links = item.explorerUrls ?? (item.explorerUrl ? [item.explorerUrl] : []);
  const copy = (value: string) =>
    run(async () => {
      // The message of an error is shown as it stands, so the platform's own is replaced by one
      // that says what to do.
      await copyText(value).catch(() => {
        throw new Error('Could not copy. Tap Copy to retry.');
      });
      // Reached only once the copy has succeeded, so neither the buzz nor the text comes too
      // early.
      haptics.success();
      return 'Copied to clipboard';
    });
  const open = (url: string) =>
    run(async () => {
      await openLink(url).catch(() => {
        throw new Error('Could not open the explorer. Please try again.');
      });
      // Null shows nothing: the opened page is feedback enough.
      return null;
    });

  return (
    <View style={styles.details}>
      {item.details.map(({ label, value, copyable }) => (
        <View key={label} style={styles.detail}>
          <View style={styles.line}>
            <Text style={styles.label}>{label}</Text>
            {copyable ? (
              <InteractionPressable
                accessibilityRole="button"
                accessibilityLabel={`Copy ${label}`}
                hitSlop={8}
                onPress={() => copy(value)}
              >
                <Text style={styles.action}>Copy</Text>
              </InteractionPressable>
            ) : null}
          </View>
          <Text selectable style={styles.value}>
            {value}
          </Text>
        </View>
      ))}
      {links.map((url, place) => {
        // Several links are numbered from one.
        const { text, spoken } = linkLabel(url, place, links.length);
        return (
          <InteractionPressable
            key={url}
            accessibilityRole="link"
            accessibilityLabel={spoken}
            onPress={() => open(url)}
            style={styles.link}
          >
            <Text style={styles.linkLabel}>{text}</Text>
          </InteractionPressable>
        );
      })}
      <AlertText
        text={feedback?.text}
        style={[styles.feedback, feedback?.failed && styles.failed]}
      />
    </View>
  );
}

/**
 * Names PolygonScan only where the address starts with its transaction path. With three links the
 * second reads 'View transaction 2 on PolygonScan', with one there is no number. Links to other
 * explorers share one text and get no number.
 */
function linkLabel(url: string, place: number, count: number): { text: string; spoken: string } {
  if (!url.startsWith(POLYGON_TRANSACTIONS)) {
    return { text: 'View on explorer', spoken: 'View transaction on explorer' };
  }
  const text = count > 1 ? `View transaction ${place + 1} on PolygonScan` : 'View on PolygonScan';
  return { text, spoken: text };
}

/**
 * A failed text is shown in red instead of green.
 */
type Feedback = { text: string; failed: boolean };

/** What came of the last thing that was pressed, for a moment. */
function useFeedback() {
  const [feedback, setFeedback] = useState<Feedback | null>(null);
  // The number of the latest press. It is a ref because raising it must not draw the component
  // again.
  const latest = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(
    () => () => {
      // Presses count from 1, so -1 matches none of those under way: work that ends after
      // unmounting sets no state and starts no timer.
      latest.current = -1;
      clearTimeout(timer.current);
    },
    [],
  );
  const run = (work: () => Promise<string | null>) => {
    // The old text and its timer go first; otherwise that timer could wipe the new text too soon.
    const own = ++latest.current;
    clearTimeout(timer.current);
    setFeedback(null);
    const show = (text: string | null, failed: boolean) => {
      // If Copy is press 1 and a link press 2, the result of 1 no longer equals the latest number
      // and is dropped.
      if (own !== latest.current || text === null) return;
      setFeedback({ text, failed });
      timer.current = setTimeout(() => setFeedback(null), FEEDBACK_MS);
    };
    // Work has to reject with an Error, as its message is what gets shown.
    work().then(
      (text) => show(text, false),
      (error: Error) => show(error.message, true),
    );
  };
  return { feedback, run };
}

const styles = StyleSheet.create({
  details: { paddingHorizontal: 16, paddingBottom: 16, gap: 12 },
  detail: { gap: 2 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
  label: { ...textStyles.footnote, color: colors.textMid },
  action: { ...textStyles.captionStrong, color: colors.sky700 },
  value: { ...textStyles.bodySmall, color: colors.textHigh },
  link: {
    minHeight: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  linkLabel: { ...textStyles.button, color: colors.textHigh },
  feedback: { ...textStyles.captionStrong, textAlign: 'center', color: colors.greenDark },
  failed: { color: '#c52336' },
});
