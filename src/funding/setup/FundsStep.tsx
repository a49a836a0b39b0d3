/*
 * Lets the user choose between a crypto deposit and a card purchase and, where it is needed, enter
 * an amount. The method in setup picks the footer, the tab, the body and which of the two amounts
 * is edited. Each method keeps its own state, but work under way in either one locks the tabs and
 * the amount field. Both ways out go through setup.leaveFunds instead of setup.go.
 */
import { StyleSheet, Text, View } from 'react-native';
import { isDecimal } from '../../money/decimalInput';
import { AlertText } from '../../ui/AlertText';
import { AmountInput } from '../../ui/AmountInput';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { Segmented } from '../../ui/Segmented';
import { StepPage } from '../../ui/StepPage';
import { colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { WizardChrome } from '../../ui/WizardChrome';
import { CardFooter, CardMethod, CardQuickAmounts } from '../card/CardMethod';
import { sellsUsdc } from '../card/cardProviders';
import { CryptoFooter, CryptoMethod } from '../crypto/CryptoMethod';
import { chosenOption } from '../crypto/cryptoDeposit';
import type { StepProps } from './useSetup';

/**
 * Maps each tab label to the method stored in setup. The keys must match LABELS exactly, since
 * onChange looks the method up by the label it receives.
 */
const METHODS = { Crypto: 'crypto', 'Credit/ Debit': 'card' } as const;
const LABELS = ['Crypto', 'Credit/ Debit'] as const;

/** How the money is to come in, and how much of it. */
export function FundsStep({ setup }: StepProps) {
  const { method, crypto, card } = setup;
  const isCard = method === 'card';
  // Either flow counts, not just the visible one, so the method can't be switched while a crypto
  // action runs or a card purchase is opening.
  const busy = crypto.state.busy || card.state.opening;
  return (
    <WizardChrome
      {...setup.fundsProgress('funds')}
      navTitle="Add Funds"
      onBack={() => setup.leaveFunds('follows')}
      onSkip={() => setup.leaveFunds('invite')}
    >
      <StepPage footer={isCard ? <CardFooter setup={setup} /> : <CryptoFooter setup={setup} />}>
        <View style={styles.column}>
          <Amount setup={setup} busy={busy} />
          <Segmented
            items={LABELS}
            value={isCard ? 'Credit/ Debit' : 'Crypto'}
            onChange={(label) => {
              // A tap on a tab is dropped while busy; the tab shown is derived from method, so it
              // stays with the running flow.
              if (!busy) setup.setMethod(METHODS[label]);
            }}
          />
          {isCard ? <CardMethod setup={setup} /> : <CryptoMethod setup={setup} />}
        </View>
      </StepPage>
    </WizardChrome>
  );
}

/** A crypto deposit names its amount only where it has to be converted. */
function Amount({ setup, busy }: StepProps & { busy: boolean }) {
  const { method, crypto, card } = setup;
  const option = chosenOption(crypto.state, crypto.legacy);
  const isCard = method === 'card';
  // The coin picture stands in for the input on every crypto rail but relay, and also while no
  // option is chosen, since undefined is not 'relay' either. Past this point it is either a card
  // purchase or a relay deposit.
  if (!isCard && option?.rail !== 'relay') {
    return (
      <View {...unspoken} style={[styles.amount, styles.picture]}>
        <Image source={murnAssets.murnCoin} contentFit="contain" style={styles.coin} />
      </View>
    );
  }
  // The provider decides what the typed number means: 50 is 50 USDC to receive where it sells
  // USDC, and 50 dollars to spend where it does not. Label and sign have to change with it.
  const inUsdc = sellsUsdc(card.state.provider);
  const value = isCard ? card.state.amount : crypto.state.amount;
  return (
    <View style={styles.amount}>
      {isCard ? (
        <AmountInput
          label={inUsdc ? 'USDC to buy' : 'Amount to spend in USD'}
          sign={inUsdc ? 'USDC' : '$'}
          value={value}
          onChange={card.deposit.editAmount}
          disabled={busy}
        />
      ) : (
        <AmountInput
          label="Deposit amount"
          sign={option?.symbol}
          value={value}
          onChange={crypto.deposit.editAmount}
          disabled={busy}
        />
      )}
      <AlertText
        text={!isDecimal(value) && 'Enter a positive decimal amount.'}
        style={styles.wrong}
      />
      {isCard ? (
        <CardQuickAmounts setup={setup} disabled={busy} />
      ) : (
        <Text style={styles.hint}>
          {`Enter the amount of ${option?.symbol} you will send. It will be converted to USDC.`}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { flexGrow: 1, gap: 28 },
  // The same height whatever stands here, so that the tabs below stay where they are.
  amount: { minHeight: 148, alignItems: 'center', gap: 12, paddingTop: 8 },
  picture: { justifyContent: 'center' },
  coin: { width: 112, height: 112 },
  wrong: { ...textStyles.captionStrong, textAlign: 'center', color: '#b42326' },
  hint: { ...textStyles.bodySmall, textAlign: 'center', color: colors.textMid, maxWidth: 300 },
});
