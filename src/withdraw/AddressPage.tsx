/*
 * Draws the step where the destination address is entered and, in the review phase, the cost is
 * looked over before sending. It keeps no state of its own: what it shows comes from `state`, and
 * edits go back through `withdraw`. The phase swaps the footer button and adds the review block,
 * while the address field stays and can still be edited unless the page is busy. What the user
 * must know first is boiled down to a single notice by `noticeOf`.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { RECIPIENT_NOT_READY } from '../server/failures';
import { serverNow } from '../server/serverClock';
import { Callout } from '../ui/Callout';
import { Cta } from '../ui/Cta';
import { InteractionPressable } from '../ui/InteractionPressable';
import { StepPage } from '../ui/StepPage';
import { CONTROL_BORDER, colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import { addressError, canReview, chosenNetwork } from './form';
import { changedNote, reviewFlags } from './quoteRules';
import { ReviewBlock } from './ReviewBlock';
import { ReviewButton } from './ReviewButton';
import type { WithdrawState } from './state';
import type { Withdraw } from './withdraw';

/**
 * `lockText` is null when there is nothing to tell. On this page it feeds the notice only; the
 * Review button goes by `canReview`.
 */
type Props = { state: WithdrawState; withdraw: Withdraw; lockText: string | null };

/** Where to, and what it will cost. */
export function AddressPage({ state, withdraw, lockText }: Props) {
  const { busy, addressText, phase } = state;
  const network = chosenNetwork(state);
  const token = network?.token ?? 'this asset';
  const on = network?.label ?? 'the selected network';
  const reviewing = phase === 'review';
  // Shown in the column with the field and not through `noticeOf`, so an address problem and a
  // notice can stand at the same time.
  const misfit = addressError(state);

  // While a quote is being fetched `disabled` is false and `loading` is set instead. `canReview`
  // is given the server time of this render, so its verdict is as old as the last render.
  return (
    <StepPage
      notice={noticeOf(state, lockText)}
      footer={
        reviewing ? (
          <ReviewButton state={state} withdraw={withdraw} />
        ) : (
          <Cta
            label={busy ? 'Getting quote…' : 'Review'}
            onPress={() => void withdraw.review()}
            disabled={!busy && !canReview(state, withdraw.available().spendable, serverNow())}
            loading={busy}
          />
        )
      }
    >
      <View style={styles.column}>
        <View style={styles.heading}>
          <Text accessibilityRole="header" style={styles.title}>
            Withdrawal address
          </Text>
          <Text style={styles.text}>{`Paste a wallet that can receive ${token} on ${on}`}</Text>
        </View>
        <View style={styles.field}>
          <TextInput
            accessibilityLabel="Destination address"
            value={addressText}
            onChangeText={(text) => withdraw.editAddress(text)}
            editable={!busy}
            placeholder={network?.solana ? 'Solana address' : 'EVM address (0x…)'}
            placeholderTextColor={colors.textLow}
            selectionColor={colors.textHigh}
            autoCapitalize="none"
            autoCorrect={false}
            spellCheck={false}
            multiline
            submitBehavior="blurAndSubmit"
            style={styles.input}
          />
          <InteractionPressable
            accessibilityRole="button"
            accessibilityLabel="Paste"
            disabled={busy}
            hitSlop={6}
            onPress={withHaptic(withdraw.paste)}
            style={styles.paste}
          >
            <Text style={styles.pasteLabel}>Paste</Text>
          </InteractionPressable>
        </View>
        {reviewing ? <ReviewBlock state={state} /> : null}
        {misfit ? <Callout tone="problem" text={misfit} /> : null}
        <Callout
          tone="warning"
          title="Warning"
          text={`Only send to a wallet that supports ${token} on ${on}. Withdrawals can’t be reversed.`}
        />
      </View>
    </StepPage>
  );
}

/** What is to be looked at before anything can be sent. */
function noticeOf(state: WithdrawState, lockText: string | null): ReactNode {
  // A changed quote goes before any error, because the figures the user looked at no longer hold.
  // After that the first text that isn't null wins: with no `error`, a `lockText` hides a
  // `quoteError`.
  const { review, error, quoteError } = state;
  if (review && reviewFlags(review, state).quoteChanged) {
    return <Callout tone="warning" text={changedNote(review)} />;
  }
  const problem = error ?? lockText ?? quoteError;
  if (problem === null) return null;
  // The problem arrives as bare text, so this case is known only by being equal to the shared
  // line. Text worded differently would show as a plain callout without the title.
  const { line, title, body } = RECIPIENT_NOT_READY;
  return problem === line ? (
    <Callout tone="problem" title={title} text={body} />
  ) : (
    <Callout tone="problem" text={problem} />
  );
}

/**
 * `minWidth: 0` lets the input shrink within the row, so a long address wraps and doesn't push the
 * Paste button out. The field has a minimum height and no fixed one, so it can grow with the
 * lines. Shared styles are spread first where a later value has to win, as with the text colours.
 */
const styles = StyleSheet.create({
  column: { gap: 16 },
  heading: { gap: 4, paddingBottom: 4 },
  title: { ...textStyles.title, color: colors.textHigh },
  text: { ...textStyles.bodySmall, color: colors.textMid },
  field: {
    ...CONTROL_BORDER,
    minHeight: 60,
    paddingLeft: 16,
    paddingRight: 8,
    borderRadius: 20,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    backgroundColor: colors.white,
  },
  input: {
    flex: 1,
    minWidth: 0,
    paddingVertical: 14,
    paddingHorizontal: 0,
    ...textStyles.body,
    color: colors.textHigh,
    outlineWidth: 0,
    outlineStyle: 'solid',
  },
  paste: {
    minHeight: 36,
    paddingHorizontal: 14,
    borderRadius: 18,
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  pasteLabel: { ...textStyles.button, color: colors.textHigh },
});
