/*
 * Lays out one step of a deposit: a heading, the step's own content, then a main button with an
 * optional second button and note.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Cta } from '../../ui/Cta';
import type { OrbTone } from '../../ui/steps/Orb';
import { colors, textStyles } from '../../ui/theme';
import { StateHeading } from '../StateHeading';
import type { StripeFlow } from './stripeFlow';
import type { StripeFlowState } from './stripeFlowState';

export type StripeStepProps = { flow: StripeFlow; state: StripeFlowState };

/**
 * `onPress` may return a promise, but the page drops it with `void`, so an action has to deal with
 * its own failures.
 */
type Action = { label: string; onPress: () => unknown; figures?: string; disabled?: boolean };
type Props = {
  title: string;
  text?: string;
  tone?: OrbTone;
  action: Action;
  other?: Action;
  /** Under the buttons. */
  note?: string;
  children?: ReactNode;
};

/** What a step says, asks and offers. */
export function StripeStepPage({ title, text, tone, action, other, note, children }: Props) {
  // Each button's `onPress` comes after the spread, so the wrapped handler replaces the raw one.
  return (
    <View style={styles.step}>
      <StateHeading title={title} text={text} tone={tone} />
      {children}
      <View style={styles.buttons}>
        <Cta {...action} onPress={() => void action.onPress()} />
        {other ? <Cta ghost {...other} onPress={() => void other.onPress()} /> : null}
        {note ? <Text style={styles.note}>{note}</Text> : null}
      </View>
    </View>
  );
}

/**
 * The step grows into spare height, and the automatic top margin puts that space above the
 * buttons.
 */
const styles = StyleSheet.create({
  step: { flexGrow: 1, gap: 20 },
  buttons: { marginTop: 'auto', gap: 4 },
  note: { ...textStyles.caption, marginTop: 8, textAlign: 'center', color: colors.textMid },
});
