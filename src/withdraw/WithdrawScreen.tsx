/*
 * Lets a signed-in user through to the withdrawal flow and shows everyone else a page about
 * signing in. The identity is also the key of the flow, so another user mounts it anew. Until the
 * session is ready the second page only asks to wait and has no button. Its sign-in button takes
 * the route's parameters along, so that the way back can lead to the same withdrawal.
 */
import { useLocalSearchParams } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSignedIn } from '../session/signedIn';
import { useLeave } from '../session/useLeave';
import { withdrawalReturnTarget } from '../session/withdrawalReturn';
import { Cta } from '../ui/Cta';
import { goBackOr } from '../ui/goBack';
import { PageHeader } from '../ui/PageHeader';
import { colors, textStyles } from '../ui/theme';
import { WithdrawContent } from './WithdrawContent';

export function WithdrawScreen() {
  // Both are needed: a null identity means signed out only once `ready` is true, and before that
  // it may just not be restored yet.
  const { ready, identity } = useSignedIn();
  // A change of user leaves nothing of the one before.
  return ready && identity !== null ? (
    <WithdrawContent key={identity} identity={identity} />
  ) : (
    <SignInFirst ready={ready} />
  );
}

/** A saved withdrawal stays with its account: this screen only asks to sign in to it. */
function SignInFirst({ ready }: { ready: boolean }) {
  const params = useLocalSearchParams();
  const leave = useLeave();
  const { bottom } = useSafeAreaInsets();
  const signIn = () => {
    // `returnTo` stands after the spread, so a value of that name in the route can't replace it.
    const target = withdrawalReturnTarget({ ...params, returnTo: 'withdraw' });
    // Without a target only the plain return to this flow is passed on. The target's own
    // parameters come last and win over it.
    leave({ returnTo: 'withdraw', ...target?.params });
  };
  // The padding is added to the bottom inset: an inset of 34 gives 48, and a device without one
  // still keeps 14 below the button.
  return (
    <View style={[styles.page, { paddingBottom: bottom + 14 }]}>
      <PageHeader title="Withdraw" onBack={() => goBackOr('/')} />
      <View style={styles.middle}>
        <Text accessibilityRole="header" style={styles.title}>
          {ready ? 'Sign in to view your withdrawals' : 'Restoring your session…'}
        </Text>
        <Text style={styles.text}>
          {ready
            ? 'Your saved withdrawal stays with its account. Sign in to check its status.'
            : 'Please wait while we check your saved sign-in.'}
        </Text>
      </View>
      {ready ? <Cta label="Sign in" onPress={signIn} style={styles.button} /> : null}
    </View>
  );
}

/**
 * `middle` takes up the free height, which centres the text and keeps the button at the bottom.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 8, padding: 32 },
  title: { ...textStyles.title, textAlign: 'center', color: colors.textHigh },
  text: { ...textStyles.body, textAlign: 'center', color: colors.textMid },
  button: { marginHorizontal: 16 },
});
