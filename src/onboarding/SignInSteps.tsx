/*
 * Lays out the account, email and code steps of signing in, with a picture and title on top and a
 * note at the bottom. The steps hold no state: typed text goes out through the sign-in actions and
 * comes back as the field's value on the next render. The account step has no field and shows
 * either progress or failure.
 */
import { StyleSheet, type TextInput, View } from 'react-native';
import { CentredField } from './CentredField';
import { CodeCells } from './CodeCells';
import { StepMurn, StepNote, StepTitle } from './StepText';
import type { SignInActions } from './useSignInActions';

type Props = { signIn: SignInActions; note: string };

export function AccountStep({ opening, note }: { opening: boolean; note: string }) {
  return (
    <>
      <StepMurn size={160} />
      <StepTitle text={opening ? 'Opening your account…' : 'Your account could not be loaded'} />
      <StepNote calm busy={opening}>
        {note}
      </StepNote>
    </>
  );
}

export function EmailStep({ signIn, note }: Props) {
  return (
    <>
      <StepMurn />
      <StepTitle text="What’s your email?" />
      <CentredField
        autoFocus
        accessibilityLabel="Email"
        value={signIn.email}
        placeholder="you@example.com"
        onChangeText={signIn.changeEmail}
        onSubmitEditing={() => {
          // The keyboard's send key works at any time, so the check that sending is allowed has to
          // be made here too.
          if (signIn.canSendCode) void signIn.doSendCode();
        }}
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="email"
        keyboardType="email-address"
        textContentType="emailAddress"
        returnKeyType="send"
        submitBehavior="submit"
        // The same for browsers.
        blurOnSubmit={false}
      />
      <StepNote>{note}</StepNote>
    </>
  );
}

/**
 * Kept outside the component so that it stays the same function on each render: React calls a
 * changed callback ref again, which would take the focus again.
 */
const focus = (input: TextInput | null) => input?.focus();

export function CodeStep({ signIn, note }: Props) {
  return (
    <>
      <StepMurn />
      <StepTitle text="Enter the code we emailed you" />
      <View style={styles.cells}>
        <CodeCells inputRef={focus} value={signIn.code} onChange={signIn.changeCode} />
      </View>
      <StepNote calm busy={signIn.busy && !note}>
        {note}
      </StepNote>
    </>
  );
}

const styles = StyleSheet.create({
  cells: { marginTop: 16 },
});
