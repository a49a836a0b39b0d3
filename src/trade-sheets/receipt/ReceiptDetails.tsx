/*
 * Draws the folding lower part of a receipt: a toggle and, behind it, the filled route, the detail
 * rows, a note and a refresh button. It keeps no state of its own. The parent holds `open` and
 * hears about presses through `onToggle` and `onRefresh`.
 */
import { StyleSheet, Text, View } from 'react-native';
import { FilledRoute } from '../../trading/FilledRoute';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { MotionCollapse } from '../../ui/MotionCollapse';
import { colors, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { DetailsToggle } from '../DetailsToggle';
import { FactoidList } from '../FactoidList';
import type { TradeReceipt } from './receipt';
import { shownDetails } from './shownReceipt';

type Props = {
  receipt: TradeReceipt;
  open: boolean;
  onToggle: () => void;
  onRefresh: () => void;
};

export function ReceiptDetails({ receipt, open, onToggle, onRefresh }: Props) {
  const { rows, note } = shownDetails(receipt);
  // The route is drawn only when both `position` and `route` are there. The refresh button waits
  // until the order is terminal, and then needs a financial check on offer or a P&L whose `check`
  // flag asks for another look.
  const { position, route, action, terminal, financialCheckAvailable, pnl } = receipt;
  // Without rows or a note the toggle goes too, and with it the route and the refresh button, even
  // where their own conditions hold.
  if (rows.length === 0 && !note) return null;
  return (
    <View>
      <DetailsToggle label="Trade details" open={open} onToggle={onToggle} />
      <MotionCollapse open={open}>
        {() => (
          <View style={styles.details}>
            {position && route ? <FilledRoute route={route} saving={null} action={action} /> : null}
            <FactoidList rows={rows} />
            {note ? <Text style={styles.note}>{note}</Text> : null}
            {terminal && (financialCheckAvailable || pnl?.check) ? (
              <InteractionPressable
                accessibilityRole="button"
                accessibilityLabel="Refresh trade details"
                onPress={withHaptic(onRefresh)}
                style={styles.refresh}
              >
                <Text style={styles.link}>Refresh details</Text>
              </InteractionPressable>
            ) : null}
          </View>
        )}
      </MotionCollapse>
    </View>
  );
}

const styles = StyleSheet.create({
  refresh: { minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  link: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  details: { gap: 12, paddingTop: 8 },
  note: { ...textStyles.caption, color: colors.slate600 },
});
