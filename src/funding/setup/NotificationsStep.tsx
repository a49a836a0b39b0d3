/*
 * Asks for push permission, with a mock notification on a phone to show what it is for. The main
 * button runs the request through the shared saving hook, while Skip calls setup.finishOnboarding
 * directly without asking. Back goes to the broker step.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { pushAccess } from '../../push/pushAccess';
import { discardPendingPushTap } from '../../push/session';
import { Cta } from '../../ui/Cta';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { StepPage } from '../../ui/StepPage';
import { CARD_BORDER, colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { useSaving } from '../../ui/useSaving';
import { WizardChrome } from '../../ui/WizardChrome';
import type { StepProps } from './useSetup';

export function NotificationsStep({ setup }: StepProps) {
  const { save } = useSaving();
  // The answer to the request is not looked at, so granting and refusing take the same path
  // onwards. The steps run in order, and if the request rejects, neither of the later two is
  // reached.
  const turnOn = () =>
    save(async () => {
      await pushAccess.ask();
      discardPendingPushTap();
      // The function is handed back uncalled, so it is save that decides when it runs, not this
      // callback.
      return setup.finishOnboarding;
    });
  return (
    <WizardChrome
      progress={5}
      title="Know when it happens"
      subtitle="Hear about your trades, follows and markets."
      onBack={() => setup.go('broker')}
      onSkip={setup.finishOnboarding}
    >
      <StepPage footer={<Cta label="Turn on notifications" onPress={() => void turnOn()} />}>
        <Example />
      </StepPage>
    </WizardChrome>
  );
}

/**
 * Pure decoration with fixed text; no real trade stands behind it. The layers are drawn in order,
 * so the card lies over the fade and the fade over the phone.
 */
function Example() {
  return (
    <View {...unspoken} style={styles.example}>
      <Image source={murnAssets.iphoneMock} contentFit="contain" style={styles.phone} />
      <LinearGradient colors={['rgba(250,250,250,0)', colors.bg]} style={styles.fade} />
      <View style={styles.card}>
        <Image source={murnAssets.notifIcon3} contentFit="cover" style={styles.icon} />
        <View style={styles.texts}>
          <View style={styles.line}>
            <Text style={styles.title}>Trade filled</Text>
            <Text style={styles.age}>now</Text>
          </View>
          <Text style={styles.body}>You bought 40 shares of Yes.</Text>
        </View>
      </View>
    </View>
  );
}

/**
 * The phone is drawn 232 wide and 464 high in a box of 340, so its lower 124 points are cut off.
 * The fade covers the last 120 of the visible part and ends in the page colour, which hides the
 * cut.
 */
const PHONE = 232;

const styles = StyleSheet.create({
  // Only the upper part of the phone shows.
  example: { height: 340, alignItems: 'center', overflow: 'hidden' },
  phone: { width: PHONE, height: PHONE * 2 },
  fade: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 120 },
  card: {
    ...CARD_BORDER,
    position: 'absolute',
    top: 104,
    width: '100%',
    maxWidth: 328,
    padding: 14,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  icon: { width: 44, height: 44, borderRadius: 12 },
  texts: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', gap: 8 },
  title: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  age: { ...textStyles.footnote, color: colors.textMid },
  body: { ...textStyles.bodySmall, color: colors.textMid },
});
