/*
 * Fills the deposit step with a spinner, a message and the actions that fit the account's current
 * standing. The standing fields arrive as props, are gathered into one object and passed to
 * wording, which picks a single title and text. An effect may start activation by itself once, and
 * after that the buttons take over. While a check or an activation is running the buttons are
 * withheld, so neither can be started twice from here.
 */
import { router } from 'expo-router';
import { useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Cta } from '../ui/Cta';
import { Spinner } from '../ui/Spinner';
import { colors, textStyles } from '../ui/theme';
import { WizardChrome } from '../ui/WizardChrome';
import type { FundingAuthority } from './fundingAuthority';

type Standing = Pick<
  FundingAuthority,
  'loading' | 'activating' | 'activationRequired' | 'migrationRequired' | 'error' | 'authority'
>;

/**
 * Standing props are spread beside the handlers, so the rest parameter in the component holds just
 * the standing fields. Leaving out onActivate turns off both the automatic attempt and the
 * activation button.
 */
type Props = Standing & {
  onRetry: () => void;
  onActivate?: () => void;
  onBack: () => void;
  onSkip?: () => void;
  progress?: number;
  steps?: number;
};

/** Stands in for the ways to deposit while none can be offered. */
export function FundingAuthorityPending({
  onRetry,
  onActivate,
  onBack,
  onSkip,
  progress = 3,
  steps = 5,
  ...standing
}: Props) {
  const { top, bottom } = useSafeAreaInsets();
  const { activationRequired, authority, error, migrationRequired } = standing;
  const busy = standing.loading || standing.activating;
  // An error makes this false, so a failed activation is not repeated automatically and its
  // message stays readable until the user acts.
  const isDue = activationRequired && !busy && !error;
  // Kept in a ref because changing it must not cause a render, and it has to outlast changes of
  // isDue and of the onActivate identity.
  const begun = useRef(false);
  // One attempt by itself; any further one is the user's.
  useEffect(() => {
    if (!isDue || !onActivate || begun.current) return;
    // Set before the call, so a rerender caused by onActivate itself finds the attempt already
    // taken.
    begun.current = true;
    onActivate();
  }, [isDue, onActivate]);

  const { title, text } = wording(standing);
  return (
    <View style={[styles.page, { paddingTop: top, paddingBottom: bottom + 14 }]}>
      <WizardChrome
        progress={progress}
        steps={steps}
        navTitle="Add Funds"
        onBack={onBack}
        onSkip={onSkip}
      >
        <View style={styles.middle}>
          {busy ? <Spinner color={colors.textMid} style={styles.spinner} /> : null}
          <Text accessibilityRole="header" accessibilityLiveRegion="polite" style={styles.title}>
            {title}
          </Text>
          <Text style={styles.text}>{text}</Text>
        </View>
        {busy ? null : (
          <View style={styles.buttons}>
            {activationRequired && onActivate ? (
              <Cta label="Activate deposits" onPress={onActivate} />
            ) : null}
            {migrationRequired || authority === 'verifying' ? (
              <Cta
                ghost
                label={
                  authority === 'verifying' ? 'Check balance conversion' : 'Move existing balance'
                }
                onPress={() => router.push('/funding-migration')}
              />
            ) : null}
            {activationRequired ? null : <Cta label="Try again" onPress={onRetry} />}
          </View>
        )}
      </WizardChrome>
    </View>
  );
}

/**
 * The order of the tests is the priority: loading hides activating, and both hide an error from an
 * earlier attempt. With loading false, activating false and an error of "No connection", the text
 * is "No connection" under the title chosen by activationRequired.
 */
function wording(standing: Standing): { title: string; text: string } {
  const { loading, activating, error, activationRequired, authority } = standing;
  if (loading) {
    return {
      title: 'Checking your account…',
      text: 'Your funding options will appear shortly.',
    };
  }
  if (activating) {
    return {
      title: 'Activating your deposit account…',
      text: 'Checking your existing wallets and account history…',
    };
  }
  // Chosen ahead of the error test so that a failure keeps the same title as the state it happened
  // in.
  const title = activationRequired ? 'Activate your deposit account' : 'Your deposit account';
  if (error) return { title, text: error };
  if (activationRequired) {
    return {
      title,
      text: 'Enable deposits using your existing wallets. Your current balance stays recorded in your account history. This does not move or convert funds. Your available trading balance may be different.',
    };
  }
  return {
    title,
    text:
      authority === 'verifying'
        ? 'Your funding account is being updated. Please check again shortly.'
        : 'We need to confirm your deposit account before you continue.',
  };
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 8, padding: 16 },
  spinner: { marginBottom: 12 },
  title: { ...textStyles.title, textAlign: 'center', color: colors.textHigh },
  text: { ...textStyles.body, textAlign: 'center', color: colors.textMid, maxWidth: 320 },
  buttons: { gap: 8 },
});
