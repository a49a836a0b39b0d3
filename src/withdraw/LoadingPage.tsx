/*
 * Shows that the balance is being checked or why the check failed, with one button that is
 * disabled while loading and tries again afterwards.
 */
import { StyleSheet, Text } from 'react-native';
import { Cta } from '../ui/Cta';
import { StepPage } from '../ui/StepPage';
import { SupportMail } from '../ui/SupportMail';
import { colors, textStyles } from '../ui/theme';
import { UNVERIFIED_ACCOUNT } from './load';

type Props = { loading: boolean; error: string | null; onRetry: () => void };

export function LoadingPage({ loading, error, onRetry }: Props) {
  // Only the failure has the alert role, so the check itself isn't announced as one. A null
  // `error` still gives a text through `UNVERIFIED_ACCOUNT`.
  return (
    <StepPage
      centered
      footer={
        <Cta
          label={loading ? 'Checking…' : 'Try again'}
          disabled={loading}
          loading={loading}
          onPress={onRetry}
        />
      }
    >
      <Text accessibilityRole={loading ? undefined : 'alert'} style={styles.text}>
        {loading ? 'Checking your balance…' : (error ?? UNVERIFIED_ACCOUNT)}
      </Text>
      <SupportMail text={error} style={styles.mail} />
    </StepPage>
  );
}

const styles = StyleSheet.create({
  text: { ...textStyles.body, maxWidth: 300, textAlign: 'center', color: colors.textMid },
  mail: { alignSelf: 'center', marginTop: 12 },
});
