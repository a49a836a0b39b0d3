/*
 * Shows a prepared checkout: its amounts, notices, and either the payment page or a status panel
 * in its place. What appears follows from the standing that the caller derives from the checkout
 * and its events; no state is kept here. Messages and load failures of the page go to the deposit,
 * whose changed state comes back as new props and can swap the page for the status panel. The
 * amounts shown are those of the session, which may differ from what the user asked for.
 */
import { StyleSheet, Text, View } from 'react-native';
import { displayMoney } from '../../money/format';
import { showDialog } from '../../platform/dialogs';
import { openLink } from '../../platform/links';
import { PaymentPage } from '../../platform/PaymentPage';
import { Callout } from '../../ui/Callout';
import { PillButton } from '../../ui/PillButton';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { type CheckoutProps, CheckoutStatus } from './CheckoutStatus';
import { usdcFromServer } from './coinbaseCheckout';
import { isCoinbaseNavigationAllowed } from './coinbaseSession';

/** What the provider's sandbox takes in place of a person. */
const TEST_DETAILS = [
  'No real money or crypto moves.',
  '',
  'Phone: +53920772648',
  'With US (+1) selected, enter 5671173894.',
  'Email: test@murn.test',
  'Verification code: 000000',
].join('\n');

/**
 * Two notices can stand side by side, one about the checkout and one about the status checks. The
 * legal lines depend on the session's state and not on the page, so they stay when a failed page
 * gives way to the status panel.
 */
export function CheckoutView(props: CheckoutProps) {
  const { checkout, standing, deposit, state } = props;
  const { session, recoveryOnly } = checkout;
  // The page is keyed by session and load count. A reload raises the count, so a fresh page is
  // mounted from the same payment link instead of the failed one being shown again.
  const { showsPage } = standing;
  return (
    <>
      {session.testMode ? <TestBanner showsPage={showsPage} /> : null}
      <Summary checkout={checkout} standing={standing} />
      {[state.checkoutNotice, state.statusNotice].map((notice) =>
        notice ? <Callout key={notice} tone="warning" urgent text={notice} /> : null,
      )}
      {showsPage && session.paymentLinkUrl ? (
        <View style={styles.page}>
          <PaymentPage
            key={`${session.sessionId}:${state.loads}`}
            url={session.paymentLinkUrl}
            isAllowed={isCoinbaseNavigationAllowed}
            onMessage={deposit.handleMessage}
            onLoadError={() =>
              deposit.pageFailed(
                'The checkout could not load. Try loading the same checkout again.',
              )
            }
            onHttpError={() =>
              deposit.pageFailed(
                'Coinbase is temporarily unavailable. Try loading the same checkout again.',
              )
            }
          />
        </View>
      ) : (
        <CheckoutStatus {...props} />
      )}
      {standing.state === 'checkout' && !recoveryOnly ? <LegalLines deposit={deposit} /> : null}
    </>
  );
}

/**
 * The phone hint is of use only beside the page, where it is typed in; without the page the banner
 * just says that no money moves.
 */
function TestBanner({ showsPage }: { showsPage: boolean }) {
  return (
    <View style={styles.test}>
      <Text style={styles.testText}>
        {showsPage
          ? 'Sandbox · Use test phone 5671173894'
          : 'Test deposit · No real money or crypto will move.'}
      </Text>
      <PillButton
        label="Test details"
        spoken="Show sandbox test details"
        onPress={() => showDialog({ title: 'Sandbox test details', message: TEST_DETAILS })}
      />
    </View>
  );
}

function Summary({ checkout, standing }: Pick<CheckoutProps, 'checkout' | 'standing'>) {
  const { session, resumed } = checkout;
  // Null when the server's amount is unreadable or below one cent; the whole "You receive" row is
  // then left out.
  const usdc = usdcFromServer(session.purchaseAmount);
  // Shown only for a resumed checkout. With 25.00 requested and 40.00 saved, the first text stands
  // until the user accepts the saved amount; then differs turns false and one of the others
  // follows.
  const saved = standing.differs
    ? 'Saved checkout amount'
    : standing.testLost
      ? 'Saved test checkout at its original amount.'
      : 'Resuming your previous checkout at its original amount.';
  return (
    <View style={[styles.card, standing.showsPage && styles.compact]}>
      <View style={styles.row}>
        <Text style={styles.label}>You pay</Text>
        <Text style={styles.value}>
          {displayMoney(Number(session.fiatAmount))}
          <Text style={styles.label}> USD</Text>
        </Text>
      </View>
      {usdc ? (
        <View style={styles.row}>
          <Text style={styles.label}>You receive</Text>
          <Text style={styles.value}>{`${usdc} USDC`}</Text>
        </View>
      ) : null}
      <Text style={styles.caption}>Fees are included in what you pay · USDC on Polygon</Text>
      {resumed ? <Text style={styles.caption}>{saved}</Text> : null}
    </View>
  );
}

/**
 * The keys are the link texts, shown in this order. The values end the address and also serve as
 * React keys, so they must differ from one another.
 */
const LEGAL_PAGES = {
  'Guest Checkout Terms': 'guest-checkout/us',
  'User Agreement': 'user_agreement',
  'Privacy Policy': 'privacy',
};

function LegalLines({ deposit }: Pick<CheckoutProps, 'deposit'>) {
  // A link that fails to open becomes a notice. The catch also keeps the rejection from going
  // unhandled, since the press handler drops the promise.
  const open = (page: string) =>
    openLink(`https://www.coinbase.com/legal/${page}`).catch(() =>
      deposit.showNotice('Could not open the policy. Please try again.'),
    );
  return (
    <View style={styles.legal}>
      <Text style={styles.caption}>By proceeding with payment, you agree to Coinbase’s</Text>
      {Object.entries(LEGAL_PAGES).map(([title, page]) => (
        <Text
          key={page}
          accessibilityRole="link"
          onPress={() => void open(page)}
          style={[styles.caption, styles.link]}
        >
          {title}
        </Text>
      ))}
    </View>
  );
}

/**
 * compact comes after card in the style list, so its smaller gap and vertical padding win while
 * the sides keep 16. The negative margin of page lets it reach 16 points past its container on
 * both sides.
 */
const styles = StyleSheet.create({
  test: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  testText: { ...textStyles.caption, flex: 1, color: colors.textMid },
  card: {
    ...CARD_SURFACE,
    gap: 10,
    padding: 16,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  compact: { gap: 4, paddingVertical: 10 },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 16 },
  label: { ...textStyles.bodySmall, color: colors.textMid },
  value: { ...textStyles.bodyStrong, color: colors.textHigh, fontVariant: ['tabular-nums'] },
  caption: { ...textStyles.caption, color: colors.textMid },
  page: { flexGrow: 1, minHeight: 420, marginHorizontal: -16 },
  legal: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 12 },
  link: { paddingVertical: 6, color: colors.textHigh, textDecorationLine: 'underline' },
});
