/*
 * Draws the two pages that connect a deposit to a Link account: one takes the email, the other the
 * name and phone for a new account. Neither keeps state of its own: edits go to flow.edit as
 * patches and values return through state, which is how the second page can show the email from
 * the first.
 */
import { StyleSheet, Text } from 'react-native';
import { colors, textStyles } from '../../ui/theme';
import { StripeField } from './StripeField';
import { StripeStepPage, type StripeStepProps } from './StripeStepPage';

export function EmailStep({ flow, state }: StripeStepProps) {
  const { busy, email } = state;
  return (
    <StripeStepPage
      title="Connect with Link"
      text="Use your Link account to securely verify your identity and choose a card."
      action={{ label: 'Continue with Link', onPress: flow.connect, disabled: busy }}
      note="Stripe card deposits are available to US residents, excluding New York."
    >
      <StripeField
        label="Email address"
        value={email}
        onChangeText={(next) => flow.edit({ email: next })}
        editable={!busy}
        keyboardType="email-address"
        autoComplete="email"
        maxLength={254}
      />
    </StripeStepPage>
  );
}

/**
 * The email is trimmed for display only, and can't be edited here; the second button is the way to
 * a different one.
 */
export function RegisterStep({ flow, state }: StripeStepProps) {
  // The phone's 16 characters hold a plus sign and 15 digits, the longest international number.
  // '+1' is a mere placeholder, so the country code has to be typed.
  const { busy, email, fullName, phone } = state;
  return (
    <StripeStepPage
      title="Create your Link account"
      text={email.trim()}
      action={{ label: 'Create Link account', onPress: flow.register, disabled: busy }}
      other={{ label: 'Use another email', onPress: flow.useAnotherEmail, disabled: busy }}
    >
      <StripeField
        label="Full legal name"
        value={fullName}
        onChangeText={(next) => flow.edit({ fullName: next })}
        editable={!busy}
        autoCapitalize="words"
        autoComplete="name"
        maxLength={120}
      />
      <StripeField
        label="Phone number"
        value={phone}
        onChangeText={(next) => flow.edit({ phone: next })}
        editable={!busy}
        keyboardType="phone-pad"
        autoComplete="tel"
        placeholder="+1"
        maxLength={16}
      />
      <Text style={styles.country}>Country: United States</Text>
    </StripeStepPage>
  );
}

const styles = StyleSheet.create({
  country: { ...textStyles.caption, color: colors.textMid },
});
