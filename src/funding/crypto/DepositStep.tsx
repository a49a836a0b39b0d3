/*
 * Shows where to send the coins, as a QR code and as text to copy, with instructions that depend
 * on the kind of address. An intent means a one-time address for an exact amount; without one it
 * is a standing address for the chosen currency. The data comes from setup.crypto and nothing is
 * written back to it here. Pressing the footer button reports the address through coinsSent and
 * moves on to 'incoming', while going back returns to 'funds'.
 */
import { StyleSheet, Text, View } from 'react-native';
import { coinsSent } from '../../platform/otherWallet';
import type { RelayIntent } from '../../server/records/funding';
import { Callout } from '../../ui/Callout';
import { Cta } from '../../ui/Cta';
import { Notice } from '../../ui/Notice';
import { PillButton } from '../../ui/PillButton';
import { StepPage } from '../../ui/StepPage';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { useCopied } from '../../ui/useCopied';
import { WizardChrome } from '../../ui/WizardChrome';
import type { StepProps } from '../setup/useSetup';
import { chosenNetwork } from './cryptoDeposit';
import { depositTarget } from './networks';
import { QrCode } from './QrCode';

/**
 * Also the height of the box around the code, so the page doesn't jump when the loading text or an
 * error gives way to the code.
 */
const QR_SIZE = 232;
const COPIED_MS = 1800;

/** The address to send to, and what exactly to send. */
export function DepositStep({ setup }: StepProps) {
  const { state, legacy, reload } = setup.crypto;
  // openDeposit stores the default coin in currency before it succeeds, so the text can name a
  // coin even when the visitor never picked one.
  const { currency, intent, addressError } = state;
  // The state holds only the key of the network. The network itself is looked up among the loaded
  // addresses and added here for depositTarget.
  const { address, netName } = depositTarget({ ...state, network: chosenNetwork(state) });
  // Stays null without an intent, and that null switches the heading text and the warning to their
  // plain forms. With amountInFormatted '40' and originSymbol 'POL' it reads '40 POL'; an empty
  // amountInFormatted falls back to the amount typed.
  const exactly = intent && `${intent.amountInFormatted || state.amount} ${intent.originSymbol}`;
  const waitForThem = () => {
    coinsSent(address);
    setup.go('incoming');
  };
  // An address wins over an error in the code box, and the preparing text needs both to be
  // missing. The warning has three forms: one exact transfer for an intent, a pointer to the
  // currency list for a legacy account, and a pointer to the balance for the rest.
  return (
    <WizardChrome
      {...setup.fundsProgress('deposit')}
      navTitle="Add Funds"
      onBack={() => setup.go('funds')}
      onSkip={() => setup.leaveFunds('invite')}
    >
      <StepPage footer={<Cta label="I’ve sent it" disabled={!address} onPress={waitForThem} />}>
        <View style={styles.column}>
          <View style={styles.heading}>
            <Text accessibilityRole="header" style={styles.title}>
              {intent ? 'One-time deposit address' : 'Deposit address'}
            </Text>
            <Text style={styles.text}>
              {exactly
                ? `Send exactly ${exactly} on ${netName} network to this address. It converts to USDC in your balance.`
                : `Send your ${currency} on ${netName} network to this address`}
            </Text>
          </View>
          <View style={styles.code}>
            {address ? (
              <View accessible role="img" aria-label="QR code of the address">
                <QrCode text={address} size={QR_SIZE} />
              </View>
            ) : addressError ? (
              <Notice
                fill
                urgent
                title={addressError}
                action={{ label: 'Try again', onPress: reload }}
              />
            ) : (
              <Text style={styles.text}>Preparing your address…</Text>
            )}
          </View>
          <View style={styles.card}>
            <Address address={address} mayCopy={setup.funding.captureFunding} />
            {intent ? <Amount intent={intent} exactly={exactly ?? ''} /> : null}
          </View>
          <Callout
            tone="warning"
            title="Warning"
            text={
              exactly
                ? `Send exactly ${exactly} on ${netName}, once. A different amount or asset may be refunded to your wallet instead of credited.`
                : `Only send ${currency} on ${netName} to this address. ${
                    legacy
                      ? 'Other assets are not credited — pick them from the currency list to get a converting address.'
                      : 'Return to your balance after the transfer confirms.'
                  }`
            }
          />
        </View>
      </StepPage>
    </WizardChrome>
  );
}

/**
 * mayCopy works in two stages: the outer call captures the authority and returns a check, the
 * inner call asks that check. The button does both within one press, and a false answer leaves the
 * address uncopied.
 */
type AddressProps = { address: string; mayCopy: () => () => boolean };

function Address({ address, mayCopy }: AddressProps) {
  const { copied, copy } = useCopied(COPIED_MS);
  return (
    <View style={styles.row}>
      <View style={styles.fill}>
        <Text style={styles.label}>Address</Text>
        <Text selectable style={styles.value}>
          {address || '—'}
        </Text>
      </View>
      <PillButton
        dark
        label={copied ? 'Copied' : 'Copy'}
        spoken={copied ? 'Copied' : 'Copy address'}
        disabled={!address}
        onPress={() => mayCopy()() && copy(address)}
        style={styles.copy}
      />
    </View>
  );
}

/**
 * The estimate is added only when the intent carries one: '40 POL' with an amountOutFormatted of
 * '12' reads '40 POL  ≈ 12 USDC', and without it the row shows just '40 POL'.
 */
function Amount({ intent, exactly }: { intent: RelayIntent; exactly: string }) {
  const { amountOutFormatted } = intent;
  return (
    <View style={[styles.row, styles.ruled]}>
      <View style={styles.fill}>
        <Text style={styles.label}>Amount</Text>
        <Text selectable style={styles.value}>
          {amountOutFormatted ? `${exactly}  ≈ ${amountOutFormatted} USDC` : exactly}
        </Text>
      </View>
    </View>
  );
}

/**
 * The minWidth of 0 in fill matters under the web's flex rules, where a long unbroken address
 * would otherwise refuse to shrink and push the Copy button out of the row.
 */
const styles = StyleSheet.create({
  column: { gap: 20 },
  heading: { alignItems: 'center', gap: 6 },
  title: { ...textStyles.title, textAlign: 'center', color: colors.textHigh },
  text: { ...textStyles.body, textAlign: 'center', color: colors.textMid, maxWidth: 280 },
  code: { height: QR_SIZE, alignItems: 'center', justifyContent: 'center' },
  card: {
    ...CARD_SURFACE,
    paddingHorizontal: 16,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  row: { paddingVertical: 14, flexDirection: 'row', alignItems: 'center', gap: 12 },
  ruled: { borderTopWidth: 1, borderTopColor: colors.borderLow },
  fill: { flex: 1, minWidth: 0, gap: 2 },
  label: { ...textStyles.caption, color: colors.textMid },
  value: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  // As wide with either word.
  copy: { width: 76 },
});
