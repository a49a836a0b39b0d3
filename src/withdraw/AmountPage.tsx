/*
 * Draws the step where the amount, the network and the currency are chosen. Choices are read from
 * `state`, the money from `withdraw.available()`, and edits go back through `withdraw`. Two
 * figures are kept apart: `spendable` decides the checks and the percent chips, while `shown` is
 * only printed, so a balance can be on view while the chips are disabled.
 */
import { StyleSheet, Text, View } from 'react-native';
import { spendableMoney } from '../money/format';
import { serverNow } from '../server/serverClock';
import { AlertText } from '../ui/AlertText';
import { AmountInput } from '../ui/AmountInput';
import { Callout } from '../ui/Callout';
import { ChoiceChip } from '../ui/ChoiceChip';
import { Cta } from '../ui/Cta';
import { Icon } from '../ui/Icon';
import { Labelled } from '../ui/Labelled';
import { NetworkCarousel } from '../ui/NetworkCarousel';
import { Notice } from '../ui/Notice';
import { StepPage } from '../ui/StepPage';
import { colors, textStyles } from '../ui/theme';
import { ago } from './account';
import { amountError, canContinue, chosenNetwork } from './form';
import { carouselItems, currenciesOf, tokenLogo } from './networks';
import type { WithdrawState } from './state';
import { endedNote } from './statusView';
import type { Withdraw } from './withdraw';

type Props = { state: WithdrawState; withdraw: Withdraw; lockText: string | null };

/**
 * Label and the percentage handed to `pickPercent`; Max is simply 100. `as const` keeps each pair
 * a tuple, so the label stays a string and the percentage a number when they are taken apart.
 */
const PERCENTS = [
  ['25%', 25],
  ['50%', 50],
  ['Max', 100],
] as const;

/** How much, on which network, in which currency. */
export function AmountPage({ state, withdraw, lockText }: Props) {
  const { busy, networks, endedEntry, error } = state;
  // Read once, so the age of the balance and the check for Continue go by the same moment.
  const now = serverNow();
  const { spendable, shown, asOf } = withdraw.available();
  const chosen = chosenNetwork(state);
  const wrong = amountError(state, spendable);
  // Without an ended withdrawal this is empty and no callout is drawn.
  const ended = endedEntry && endedNote(endedEntry);
  // Printed when there is no balance to show. The test is for null and not for falsy, so a delay
  // of 0 still reads "Updating…"; only null gives the dash.
  const missing = withdraw.staleCashDelay() === null ? '—' : 'Updating…';
  // Brings its own separator, so the line ends cleanly after the amount when the time is unknown.
  // It is left out when `missing` is printed.
  const age = asOf === null ? '' : ` · as of ${ago(asOf, now)}`;
  // Depends on the chosen network; when the list is empty, the whole Currency part is left out.
  const currencies = currenciesOf(networks, chosen);

  // An error appears in one of two places. With networks loaded it is the page's notice; with none
  // it stands below with "Try again", which calls `load`, since there is nothing to choose from
  // until networks arrive.
  return (
    <StepPage
      notice={error && networks.length > 0 ? <Callout tone="problem" text={error} /> : null}
      footer={
        <Cta
          label="Continue"
          onPress={withdraw.toAddress}
          disabled={!canContinue(state, spendable, now)}
          loading={busy}
        />
      }
    >
      <View style={styles.column}>
        {lockText ? <Callout tone="warning" text={lockText} urgent /> : null}
        {ended ? <Callout tone="plain" text={ended} urgent /> : null}
        <View style={styles.amount}>
          <AmountInput
            label="Withdrawal amount"
            value={state.amountText}
            onChange={withdraw.editAmount}
            disabled={busy}
            locked={lockText !== null}
            autoFocus
          />
          <Text style={styles.available}>
            {`Available ${shown === null ? missing : `${spendableMoney(shown)}${age}`}`}
          </Text>
          <View style={styles.percents}>
            {PERCENTS.map(([label, percent]) => (
              <ChoiceChip
                key={label}
                label={label}
                disabled={busy || spendable === null}
                onPress={() => withdraw.pickPercent(percent)}
              />
            ))}
          </View>
          <AlertText text={wrong} style={styles.wrong} />
        </View>

        <Labelled label="Network">
          {networks.length > 0 ? (
            <NetworkCarousel
              items={carouselItems(networks)}
              selected={String(chosen?.chainId)}
              onPick={withdraw.pickChain}
              disabled={busy}
            />
          ) : (
            <Text style={styles.none}>No withdrawal network available</Text>
          )}
        </Labelled>
        {currencies.length > 0 ? (
          <Labelled label="Currency">
            <View style={styles.currencies}>
              {currencies.map(({ key, token }) => (
                <ChoiceChip
                  key={key}
                  label={token}
                  selected={key === state.selectedKey}
                  disabled={busy}
                  icon={<Icon source={tokenLogo(token)} size={20} />}
                  onPress={() => withdraw.pickNetwork(key)}
                />
              ))}
            </View>
          </Labelled>
        ) : null}
        {error && networks.length === 0 ? (
          <Notice
            urgent
            title={error}
            action={{ label: 'Try again', onPress: () => void withdraw.load() }}
          />
        ) : null}
      </View>
    </StepPage>
  );
}

/**
 * Tabular figures give digits equal widths, so the centred balance line doesn't jitter as its
 * numbers change.
 */
const styles = StyleSheet.create({
  column: { flexGrow: 1, gap: 28 },
  amount: { alignItems: 'center', gap: 12, paddingTop: 16 },
  available: { ...textStyles.bodySmall, color: colors.textMid, fontVariant: ['tabular-nums'] },
  percents: { flexDirection: 'row', gap: 8, paddingTop: 4 },
  wrong: { ...textStyles.captionStrong, textAlign: 'center', color: '#b42326' },
  none: { ...textStyles.bodySmall, color: colors.textMid },
  currencies: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
