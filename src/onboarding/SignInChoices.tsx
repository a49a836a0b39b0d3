/*
 * Fills the sign-in sheet according to the state of the connection and of a sign-out: a wait for
 * the connection, a wait for the sign-out, or the buttons to sign in with. The main component
 * picks one of the three and decides whether the terms and the sign-in link go with it. Presses
 * call functions of the onboarding state, and their results come back as new props. The waits
 * share one announced row, and the buttons share one styled component.
 */
import { StyleSheet, Text, View } from 'react-native';
import { openLegalLink } from '../platform/legalPages';
import type { OAuthProvider } from '../platform/signIn';
import { taps } from '../platform/taps';
import { AlertText, useSpokenAlert } from '../ui/AlertText';
import { Image } from '../ui/Image';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { Spinner } from '../ui/Spinner';
import { CARD_SHADOW, colors, fonts, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import type { OnboardingState } from './useOnboarding';

type Props = { onboarding: OnboardingState };

/** What the sign-in sheet holds: the ways in, or why there are none yet. */
export function SignInChoices({ onboarding }: Props) {
  const { connection, signOut, note, showSignInHint } = onboarding;
  const connecting = connection.waiting;
  // Waiting for the connection wins: when both are true, the connecting view shows and leaving is
  // false.
  const leaving = !connecting && signOut.signingOut;
  // The terms appear with the choices alone. The sign-in link also stays during the connection
  // wait and goes during a sign-out. The note is rendered in all three states.
  return (
    <>
      {connecting ? (
        <Connecting connection={connection} />
      ) : leaving ? (
        <SigningOut signOut={signOut} />
      ) : (
        <Choices signIn={onboarding.signIn} />
      )}
      <AlertText text={note} style={styles.note} />
      {connecting || leaving ? null : <Terms />}
      {leaving ? null : (
        <InteractionPressable
          accessibilityRole="link"
          feedback="opacity"
          onPress={withHaptic(showSignInHint)}
          style={styles.signInRow}
        >
          <Text style={styles.signInText}>
            Already have an account?<Text style={styles.signInLink}> Sign in</Text>
          </Text>
        </InteractionPressable>
      )}
    </>
  );
}

/**
 * An ordinary wait is just the row with the spinner. Once it is slow, the text changes and a Retry
 * button joins it, disabled while a retry runs.
 */
function Connecting({ connection }: Pick<OnboardingState, 'connection'>) {
  const { slow, retry, retrying } = connection;
  return (
    <View style={styles.group}>
      <Waiting text={slow ? 'Still connecting. Check your internet connection.' : 'Connecting…'} />
      {slow ? (
        <Button
          label={retrying ? 'Retrying…' : 'Retry'}
          tone="dark"
          disabled={retrying}
          onPress={() => void retry()}
        />
      ) : null}
    </View>
  );
}

function SigningOut({ signOut }: Pick<OnboardingState, 'signOut'>) {
  // The wait lasts until the sign-out is marked as failed; then a button takes its place and calls
  // finishSignOut again.
  if (!signOut.failed) return <Waiting text="Signing out…" />;
  return <Button label="Retry" tone="dark" onPress={() => void signOut.finishSignOut()} />;
}

function Choices({ signIn }: Pick<OnboardingState, 'signIn'>) {
  const { openProvider, doAuth } = signIn;
  // Gives a provider button its busy flag and handler from one name, so the two can't refer to
  // different providers. With openProvider at 'google', the Google button alone shows the spinner.
  const provider = (name: OAuthProvider) => ({
    busy: openProvider === name,
    onPress: () => void doAuth(name),
  });
  return (
    <View style={styles.group}>
      <Button
        label="Continue with Twitter"
        tone="light"
        icon={murnAssets.iconX}
        {...provider('twitter')}
      />
      <Button
        label="Continue with Google"
        tone="dark"
        icon={murnAssets.iconGoogle}
        {...provider('google')}
      />
      <View style={styles.divider}>
        <View style={styles.rule} />
        <Text style={styles.or}>or</Text>
        <View style={styles.rule} />
      </View>
      <Button label="Continue with email" tone="plain" onPress={() => void doAuth('email')} />
    </View>
  );
}

function Waiting({ text }: { text: string }) {
  // The hook gets the current text on each render, so a wait that turns slow hands it the new
  // sentence.
  useSpokenAlert(text);
  return (
    <View accessible accessibilityRole="alert" style={[styles.button, styles.waiting]}>
      <Spinner size={18} color={colors.textMid} />
      <Text style={styles.waitingText}>{text}</Text>
    </View>
  );
}

type ButtonProps = {
  label: string;
  /**
   * Also a key into the styles below: a new tone needs a style of the same name.
   */
  tone: 'light' | 'dark' | 'plain';
  /**
   * An image asset number. The check is against undefined, so 0 would still count as an icon.
   */
  icon?: number;
  /**
   * Puts a spinner in place of the icon and marks the button as busy for assistive technology.
   * Blocking presses is left to disabled.
   */
  busy?: boolean;
  disabled?: boolean;
  onPress: () => void;
};

function Button({ label, tone, icon, busy = false, disabled = false, onPress }: ButtonProps) {
  // White on the dark tone, the primary colour on the other two; spinner and label share it.
  const ink = tone === 'dark' ? colors.white : colors.primary;
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityState={{ busy }}
      disabled={disabled}
      onPress={withHaptic(onPress)}
      style={[styles.button, styles[tone]]}
    >
      {busy ? (
        <Spinner size={20} color={ink} />
      ) : icon === undefined ? null : (
        <Image source={icon} contentFit="contain" style={styles.icon} />
      )}
      <Text style={[styles.label, { color: ink }]}>{label}</Text>
    </InteractionPressable>
  );
}

/** A link inside a text isn't told where a tap began: a second one on the scene must not open it. */
const opens = (page: 'terms' | 'privacy') => () => {
  // The remaining rest is read when the link is tapped, not when the text is rendered.
  if (taps.restsIn() === 0) openLegalLink(page);
};

function Terms() {
  // JSX drops the white space at line breaks, so the {' '} pieces keep the links from running into
  // the words around them.
  return (
    <Text style={styles.terms}>
      By continuing you confirm you are 18 or older and agree to the{' '}
      <Text accessibilityRole="link" onPress={opens('terms')} style={styles.link}>
        Terms
      </Text>{' '}
      and{' '}
      <Text accessibilityRole="link" onPress={opens('privacy')} style={styles.link}>
        Privacy Policy
      </Text>
    </Text>
  );
}

/**
 * Order matters in these styles: a fontFamily after a spread text style replaces the one it
 * brings, and the tone comes after button, so plain lowers the minimum height from 54 to 48. The
 * radius of 27 is half of 54, which gives round ends at that height.
 */
const styles = StyleSheet.create({
  group: { gap: 10 },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    minHeight: 54,
    paddingHorizontal: 20,
    borderRadius: 27,
  },
  light: { backgroundColor: colors.white, ...CARD_SHADOW },
  dark: { backgroundColor: colors.primary },
  plain: { minHeight: 48 },
  icon: { width: 20, height: 20 },
  label: {
    flexShrink: 1,
    ...textStyles.subheading,
    fontFamily: fonts.semibold,
    textAlign: 'center',
  },
  divider: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 2 },
  rule: { flex: 1, height: 1, backgroundColor: colors.borderMid },
  or: { ...textStyles.caption, color: colors.textMid },
  waiting: { backgroundColor: colors.alphaWhite70, paddingVertical: 14 },
  waitingText: {
    flexShrink: 1,
    ...textStyles.body,
    fontFamily: fonts.medium,
    color: colors.textMid,
    textAlign: 'center',
  },
  note: {
    marginTop: 12,
    ...textStyles.bodySmallStrong,
    color: colors.redText,
    textAlign: 'center',
  },
  terms: {
    marginTop: 12,
    paddingHorizontal: 12,
    ...textStyles.footnote,
    color: colors.textMid,
    textAlign: 'center',
  },
  link: { fontFamily: fonts.medium, color: colors.textHigh, textDecorationLine: 'underline' },
  signInRow: { alignSelf: 'center', minHeight: 44, justifyContent: 'center', marginTop: 2 },
  signInText: { ...textStyles.bodySmall, color: colors.textMid },
  signInLink: { fontFamily: fonts.semibold, color: colors.textHigh },
});
