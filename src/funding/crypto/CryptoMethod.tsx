/*
 * Offers the networks and coins of a crypto deposit and opens the deposit from the footer. Both
 * components read the same setup.crypto state and pass choices to its deposit object; the lists
 * are worked out from that state on each render. While an opening is busy, the networks, the coins
 * and the button are disabled. The step changes only after openDeposit has resolved to true.
 */
import { StyleSheet, Text, View } from 'react-native';
import { isDecimal } from '../../money/decimalInput';
import { Callout } from '../../ui/Callout';
import { ChoiceChip } from '../../ui/ChoiceChip';
import { Cta } from '../../ui/Cta';
import { Icon } from '../../ui/Icon';
import { Labelled } from '../../ui/Labelled';
import { murnAssets } from '../../ui/murnAssets';
import { NetworkCarousel } from '../../ui/NetworkCarousel';
import { Notice } from '../../ui/Notice';
import { colors, textStyles } from '../../ui/theme';
import type { StepProps } from '../setup/useSetup';
import { chosenNetwork, chosenOption, currencyToSend, offeredCurrencies } from './cryptoDeposit';
import { assetLogo, chainLogo, depositNetworks, networkTicker } from './networks';

export function CryptoMethod({ setup }: StepProps) {
  const { deposit, state, legacy, reload } = setup.crypto;
  // The loading note needs both the addresses and addressError to be missing, and a failed account
  // without a userId puts its own retry in that place.
  const { addressError, busy, relayError } = state;
  const networks = depositNetworks(state.addresses);
  const currencies = offeredCurrencies(state, legacy);
  return (
    <>
      {networks.length > 0 ? (
        <Labelled label="Network">
          <NetworkCarousel
            items={networks.map(({ key }) => {
              const logo = chainLogo(key);
              // A network without a logo passes the falsy value on, so that murnAssets is never
              // indexed with it.
              return { key, ticker: networkTicker(key), logo: logo && murnAssets[logo] };
            })}
            selected={state.networkKey}
            onPick={deposit.pickNetwork}
            disabled={busy}
          />
        </Labelled>
      ) : null}
      {setup.accountFailed && !setup.userId ? (
        <Notice
          urgent
          title="We couldn’t load your account. Please try again."
          action={{ label: 'Try again', onPress: setup.account.retryMe }}
        />
      ) : state.addresses || addressError ? null : (
        <Text style={styles.note}>Loading your deposit options…</Text>
      )}
      {addressError ? (
        <Notice urgent title={addressError} action={{ label: 'Try again', onPress: reload }} />
      ) : null}
      {currencies.length > 0 ? (
        <Labelled label="Currency">
          <View style={styles.chips}>
            {currencies.map((option) => {
              // The chip is compared with currencyToSend and not with state.currency, so the
              // default coin looks selected before anything is picked. A legacy network whose
              // first asset is USDC marks the USDC chip while the currency is still empty.
              const logo = assetLogo(option.display);
              return (
                <ChoiceChip
                  key={option.display}
                  label={option.display}
                  selected={option.symbol === currencyToSend(state, legacy)}
                  disabled={busy || option.disabled}
                  icon={logo ? <Icon source={murnAssets[logo]} size={20} /> : null}
                  onPress={() => deposit.pickCurrency(option)}
                />
              );
            })}
          </View>
          {chosenOption(state, legacy)?.rail === 'relay' ? (
            <Text style={styles.note}>Converted to USDC when it arrives.</Text>
          ) : null}
        </Labelled>
      ) : null}
      {relayError ? <Callout tone="problem" text={relayError} /> : null}
    </>
  );
}

export function CryptoFooter({ setup }: StepProps) {
  const { deposit, state, legacy } = setup.crypto;
  const { amount, busy } = state;
  // This looks at the picked coin, not at the default one. A relay coin is converted for a stated
  // amount, so the button stays off while isDecimal refuses that amount.
  const isRelay = chosenOption(state, legacy)?.rail === 'relay';
  const open = async () => {
    // False covers a refused gate, a cancelled request and a failed one-time address. The visitor
    // then stays on this step, where relayError is shown if one was set.
    if (await deposit.openDeposit(setup.funding, { userId: setup.userId, legacy })) {
      setup.go('deposit');
    }
  };
  return (
    <Cta
      label={busy ? 'Getting address…' : 'Continue'}
      loading={busy}
      disabled={busy || !chosenNetwork(state) || (isRelay && !isDecimal(amount))}
      onPress={() => void open()}
    />
  );
}

const styles = StyleSheet.create({
  note: { ...textStyles.bodySmall, color: colors.textMid },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
