/*
 * Joins the crypto wait of the setup wizard to the status page: the watch supplies rows and phase,
 * the setup state supplies destination and currency, and the buttons lead back into the wizard.
 */
import { StyleSheet, Text } from 'react-native';
import { Cta } from '../../ui/Cta';
import { colors, textStyles } from '../../ui/theme';
import { WizardChrome } from '../../ui/WizardChrome';
import { chosenNetwork } from '../crypto/cryptoDeposit';
import { depositTarget, isRefunded } from '../crypto/networks';
import type { StepProps } from '../setup/useSetup';
import { IncomingDeposits } from './IncomingDeposits';

export function IncomingStep({ setup }: StepProps) {
  const { deposit, state, watch } = setup.crypto;
  const { intent, currency, openedAt } = state;
  const target = depositTarget({ ...state, network: chosenNetwork(state) });
  // A refund is shown only while no deposit was found; once the watch sees one, its own phase
  // wins.
  const phase = watch.phase === 'waiting' && isRefunded(state) ? 'refunded' : watch.phase;
  const mayLeave = phase === 'waiting' || phase === 'detected';
  // Asks about the watch's phase, not the shown one, so a refund counts as nothing seen. The
  // answer of leaveWait then picks the screen.
  const back = () => setup.go(deposit.leaveWait(watch.phase !== 'waiting') ? 'deposit' : 'funds');
  // The phase is passed after the spread, as it has to override the watch's own.
  return (
    <WizardChrome {...setup.fundsProgress('incoming')} navTitle="Add Funds" onBack={back}>
      <IncomingDeposits
        {...watch}
        phase={phase}
        onRefresh={() => void watch.refresh()}
        network={target.netName}
        currency={intent?.originSymbol ?? currency}
        address={target.address}
        note={target.relayLine}
        openedAt={openedAt}
        footer={
          <>
            <Cta label="Done" onPress={() => setup.leaveFunds('invite')} />
            {mayLeave ? (
              <Text style={styles.caption}>You can leave — it’ll land in Wallet history</Text>
            ) : null}
          </>
        }
      />
    </WizardChrome>
  );
}

const styles = StyleSheet.create({
  caption: { ...textStyles.caption, paddingTop: 4, textAlign: 'center', color: colors.textMid },
});
