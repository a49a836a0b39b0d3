/*
 * Supplies three pieces of the card funding step: the provider list with its hints, the quick
 * amounts, and the footer that starts the checkout. All three read the same deposit store through
 * setup.card, so a provider picked in the list at once changes the hints, amounts and button
 * label. Choices go back through chooseProvider and editAmount, and the footer hands
 * openCardCheckout whatever it needs from the surrounding screen. While opening is true, the
 * provider list and the footer button are disabled.
 */
import { router } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { haptics } from '../../platform/haptics';
import { getMe } from '../../server/endpoints/accounts';
import { Callout } from '../../ui/Callout';
import { ChoiceChip } from '../../ui/ChoiceChip';
import { Cta } from '../../ui/Cta';
import { Image } from '../../ui/Image';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { Labelled } from '../../ui/Labelled';
import { murnAssets } from '../../ui/murnAssets';
import { PillButton } from '../../ui/PillButton';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import type { StepProps } from '../setup/useSetup';
import { useCardPaid } from '../useCardPaid';
import {
  CARD_PROVIDERS,
  type CardProviderId,
  isCardAmount,
  providerDetail,
  providerHints,
  providerName,
  quickAmounts,
  sellsUsdc,
} from './cardProviders';

/**
 * Rows of unavailable providers can still be chosen: a row is disabled only while a checkout
 * opens, and the detail and hints then explain the state. The recheck button is limited to Stripe,
 * and waits for settled so that it does not appear while the first answer is pending.
 */
export function CardMethod({ setup }: StepProps) {
  const { deposit, state, walletFunding, recheck } = setup.card;
  const { provider, offers, opening } = state;
  // Wallet funding comes from a hook and not from the deposit store, so it has to be passed in on
  // each call.
  const isAvailable = (id: CardProviderId) => deposit.providerAvailable(id, walletFunding);
  const available = isAvailable(provider);
  return (
    <>
      <Labelled label="Choose a payment provider">
        <View accessibilityRole="radiogroup" style={styles.providers}>
          {CARD_PROVIDERS.map(({ id, name, mark, color }, place) => (
            <InteractionPressable
              key={id}
              accessibilityRole="radio"
              accessibilityLabel={name}
              accessibilityState={{ checked: id === provider, selected: id === provider }}
              disabled={opening}
              onPress={() => {
                haptics.selection();
                // Choosing also clears an earlier error or finished notice, and leaves the typed
                // amount as it was, even if the new provider's limits reject it.
                deposit.chooseProvider(id);
              }}
              style={[styles.provider, place > 0 && styles.ruled]}
            >
              {mark ? (
                <View {...unspoken} style={[styles.mark, { backgroundColor: color }]}>
                  <Text allowFontScaling={false} style={styles.letter}>
                    {mark}
                  </Text>
                </View>
              ) : (
                <Image
                  {...unspoken}
                  source={murnAssets.applePayMark}
                  contentFit="contain"
                  style={styles.mark}
                />
              )}
              <View style={styles.texts}>
                <Text style={styles.name}>{name}</Text>
                <Text style={styles.detail}>{providerDetail(id, isAvailable(id), offers)}</Text>
              </View>
              <View style={[styles.radio, id === provider && styles.chosen]} />
            </InteractionPressable>
          ))}
        </View>
      </Labelled>
      <View style={styles.hints}>
        {providerHints(provider, available, offers).map((hint) => (
          <Text key={hint} style={styles.hint}>
            {hint}
          </Text>
        ))}
        {provider === 'stripe' && offers.settled && !available ? (
          <PillButton
            label="Check availability again"
            disabled={opening}
            onPress={recheck}
            style={styles.recheck}
          />
        ) : null}
      </View>
    </>
  );
}

/**
 * Chips over the provider's upper limit are left out. The label shows a bare number for providers
 * that sell USDC and a dollar sign for the others, while the value stored has two decimals either
 * way: the 50 chip writes "50.00".
 */
export function CardQuickAmounts({ setup, disabled }: StepProps & { disabled: boolean }) {
  const { deposit, state } = setup.card;
  return (
    <View style={styles.quick}>
      {quickAmounts(state.provider, state.offers).map((amount) => (
        <ChoiceChip
          key={amount}
          label={sellsUsdc(state.provider) ? String(amount) : `$${amount}`}
          disabled={disabled}
          onPress={() => deposit.editAmount(amount.toFixed(2))}
        />
      ))}
    </View>
  );
}

/**
 * The button is disabled under the same amount and availability rules that the store applies, so a
 * refusal normally shows before a press. The store still tests again, since its state may have
 * moved between render and press.
 */
export function CardFooter({ setup }: StepProps) {
  const { account, crypto, funding } = setup;
  const { deposit, state, walletFunding } = setup.card;
  const { provider, amount, offers, opening, error, finished } = state;
  const name = providerName(provider);
  useCardPaid(finished);
  // Builds the desk at press time from the values of the latest render. The returned promise is
  // dropped by the button, which is fine for checkout failures because openCardCheckout turns them
  // into state.error.
  const open = () =>
    deposit.openCardCheckout({
      identity: funding.identity,
      gate: funding,
      funding: walletFunding,
      // Called only on the path that buys USDC, once the checkout has begun, so a failure in here
      // is reported like any other checkout error.
      async readAddresses() {
        // Asks the server for the user only when setup does not know it yet.
        const userId = setup.userId ?? (await getMe()).userId;
        // Held before the addresses are read, so the account is told whose they are before they
        // arrive.
        account.hold(userId);
        return crypto.deposit.readAddresses({ userId, legacy: crypto.legacy });
      },
      // Navigation is passed in, which keeps the store free of the router.
      openRoute: (pathname, params) => router.push({ pathname, params }),
    });
  return (
    <View style={styles.footer}>
      {error ? <Callout tone="problem" text={error} /> : null}
      {finished ? (
        <Callout
          urgent
          tone="plain"
          text="If you completed checkout, your balance will update when the deposit arrives."
        />
      ) : null}
      <Cta
        label={opening ? `Opening ${name}…` : `Continue with ${name}`}
        loading={opening}
        disabled={
          opening ||
          !isCardAmount(amount, provider, offers) ||
          !deposit.providerAvailable(provider, walletFunding)
        }
        onPress={() => void open()}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  providers: {
    ...CARD_SURFACE,
    paddingHorizontal: 16,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  provider: { minHeight: 68, flexDirection: 'row', alignItems: 'center', gap: 12 },
  ruled: { borderTopWidth: 1, borderTopColor: colors.borderLow },
  mark: {
    width: 40,
    height: 40,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  letter: { ...textStyles.heading, color: colors.white },
  texts: { flex: 1, minWidth: 0 },
  name: { ...textStyles.bodyStrong, color: colors.textHigh },
  detail: { ...textStyles.caption, color: colors.textMid },
  radio: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 2,
    borderColor: colors.slate300,
  },
  chosen: { borderWidth: 7, borderColor: colors.primary },
  hints: { gap: 6 },
  hint: { ...textStyles.caption, color: colors.textMid },
  recheck: { alignSelf: 'flex-start', marginTop: 6 },
  footer: { gap: 12 },
  quick: { flexDirection: 'row', gap: 8 },
});
