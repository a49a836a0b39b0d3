/*
 * Renders the withdraw step that asks for a deposit or a move of funds before a withdrawal can
 * begin. The caller's `empty` flag picks both the message and the button, so the two can't
 * disagree: an empty wallet leads to the funds view of setup, any other to the migration route.
 * The balance record only supplies a figure for the text.
 */
import { router } from 'expo-router';
import { spendableMoney } from '../money/format';
import { serverNow } from '../server/serverClock';
import { Callout } from '../ui/Callout';
import { Cta } from '../ui/Cta';
import { StepPage } from '../ui/StepPage';
import { type BalanceRecord, balanceView } from '../wallet/balance';

/** For money that is still in the older money system while the account trades in the new one. */
export function MoveFirstPage({ balance, empty }: { balance: BalanceRecord; empty: boolean }) {
  const { venueWalletUsd } = balanceView(balance, serverNow());
  // A zero or absent figure is falsy and gives the wording without an amount, so the sentence
  // never speaks of moving $0.
  const yours = venueWalletUsd ? `Your ${spendableMoney(venueWalletUsd)} is` : 'Your balance is';
  return (
    <StepPage
      footer={
        empty ? (
          <Cta
            label="Deposit"
            onPress={() => router.push({ pathname: '/setup', params: { view: 'funds' } })}
          />
        ) : (
          <Cta label="Move existing balance" onPress={() => router.push('/funding-migration')} />
        )
      }
    >
      {empty ? (
        <Callout
          tone="plain"
          title="Nothing to withdraw yet"
          text="Your account doesn’t hold any cash yet. Deposit first, then you can withdraw it."
        />
      ) : (
        <Callout
          tone="plain"
          title="Move your balance first"
          text={`${yours} still in your old Murn wallet. Move it to your account, then you can withdraw it.`}
        />
      )}
    </StepPage>
  );
}
