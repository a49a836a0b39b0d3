/*
 * Lays out the body of a trade receipt in one of two forms. A receipt with a `position` shows the
 * change from before to after with its total; others show a market card and summary rows. Both end
 * up with the same notes and share `Venues`, which picks between a venue attribution and the
 * filled route.
 */
import { StyleSheet, Text, View } from 'react-native';
import { displayedShareQuantity } from '../../markets/shares';
import { displayMoney } from '../../money/format';
import { FilledRoute } from '../../trading/FilledRoute';
import type { PositionUpdate } from '../../trading/positionUpdate';
import { AlertText } from '../../ui/AlertText';
import { SupportMail } from '../../ui/SupportMail';
import { colors, textStyles } from '../../ui/theme';
import { PositionChange } from '../PositionChange';
import { RuledRows } from '../RuledRows';
import { payoutCaption } from '../sideLabels';
import { TradeMarketCard } from '../TradeMarketCard';
import { TradeVenueAttribution } from '../TradeVenueAttribution';
import { ReceiptSummary } from './ReceiptSummary';
import type { TradeReceipt } from './receipt';
import { CASHBACK } from './rows';
import { shownRows } from './shownReceipt';

type Props = {
  receipt: TradeReceipt;
  /** Why sharing failed. */
  error: string | null;
  /**
   * Held by the parent, which changes it through `onToggleSaving`; nothing here keeps its own
   * copy.
   */
  savingOpen: boolean;
  onToggleSaving: () => void;
};

export function ReceiptBody(props: Props) {
  const { receipt, error } = props;
  const { position, note } = receipt;
  // Built once for both forms, so a note or a sharing error appears whichever one is shown.
  const notes = (
    <>
      {note ? <Text style={styles.note}>{note}</Text> : null}
      <SupportMail text={note} />
      <AlertText text={error} style={[styles.note, styles.error]} />
    </>
  );
  if (position) {
    return (
      <>
        <GrownPosition {...props} position={position} />
        {notes}
      </>
    );
  }
  return (
    <>
      <View style={styles.cards}>
        {receipt.card ? <TradeMarketCard {...receipt.card} /> : null}
        <ReceiptSummary rows={shownRows(receipt)} />
        {notes}
      </View>
      <Venues {...props} />
    </>
  );
}

function GrownPosition({ position, ...props }: Props & { position: PositionUpdate }) {
  const { receipt } = props;
  const { side, route, venue, saving, rows } = receipt;
  // The caption's leading capital P is lowered because it follows 'Total'; other captions stay as
  // they are. The value takes each share as one dollar, so 25 displayed shares read as 25 dollars.
  const total = {
    label: `Total ${payoutCaption(side).replace(/^P/, 'p')}`,
    value: displayMoney(displayedShareQuantity(position.payoutShares)),
    tone: 'high',
  } as const;
  // Of the receipt's own rows only cashback is kept here, matched by its label; a receipt without
  // it shows the total alone.
  const cashback = rows.filter(({ label }) => label === CASHBACK);
  return (
    <View style={styles.position}>
      <PositionChange before={position.before} after={position.after} />
      <RuledRows rows={[total, ...cashback]}>
        {route || venue || saving ? <Venues {...props} spread /> : null}
      </RuledRows>
    </View>
  );
}

/** Where it was traded, and what the route saved. `spread` keeps it to one line. */
function Venues({
  receipt,
  savingOpen,
  onToggleSaving,
  spread = false,
}: Props & { spread?: boolean }) {
  const { route, venue, saving, action } = receipt;
  // Without a saving there is nothing to unfold, so no toggle handler is passed on.
  const toggle = { open: savingOpen, onToggle: saving ? onToggleSaving : undefined };
  // In one line, the route's first leg gives the venue, with `venue` as fallback. In the full form
  // a route leaves this false, so the legs are drawn by `FilledRoute` below instead.
  const first = spread ? (route?.[0]?.venue ?? venue) : !route && venue;
  if (first) {
    const venues = route?.map((leg) => leg.venue);
    return (
      <TradeVenueAttribution
        venue={first}
        venues={venues}
        saving={saving}
        spread={spread}
        {...toggle}
      />
    );
  }
  // A saving without a route still gets shown, with an empty list of legs; with neither, nothing
  // is rendered.
  return route || saving ? (
    <FilledRoute route={route ?? []} saving={saving} action={action} {...toggle} />
  ) : null;
}

const styles = StyleSheet.create({
  cards: { gap: 12 },
  position: { gap: 16 },
  note: { ...textStyles.caption, color: colors.slate600 },
  error: { color: colors.red500 },
});
