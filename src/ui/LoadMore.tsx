/*
 * Draws the foot of a paged list: a spinner while the next page is on its way, otherwise a button
 * that asks for it, labelled as a retry after a failure. It holds no state of its own; the parent
 * steers it through `paging` and `failed`.
 */
import { StyleSheet, View } from 'react-native';
import { AlertText } from './AlertText';
import { PillButton } from './PillButton';
import { Spinner } from './Spinner';
import { colors, textStyles } from './theme';

type Props = {
  /** What the list holds more of. */
  what: string;
  paging: boolean;
  /**
   * Independent of `paging`: with both true, the failure text stands above the spinner and there
   * is no button.
   */
  failed: boolean;
  onMore: () => void;
};

/** Ends a list that goes on. */
export function LoadMore({ what, paging, failed, onMore }: Props) {
  return (
    <View style={styles.footer}>
      <AlertText text={failed && `More ${what} could not be loaded.`} style={styles.text} />
      {paging ? (
        <LoadingMark label={`Loading more ${what}`} />
      ) : (
        <PillButton label={failed ? 'Try again' : 'Load more'} onPress={onMore} />
      )}
    </View>
  );
}

export const LoadingMark = ({ label }: { label: string }) => (
  <View accessible accessibilityRole="progressbar" accessibilityLabel={label} aria-busy>
    <Spinner size={24} color={colors.textMid} />
  </View>
);

const styles = StyleSheet.create({
  footer: { minHeight: 56, alignItems: 'center', justifyContent: 'center', gap: 12 },
  text: { ...textStyles.bodySmall, color: colors.textMid, textAlign: 'center' },
});
