/*
 * Draws the card that takes the place of the referral list when nobody has joined yet: a small
 * icon, a title and a line asking the viewer to share the code. It takes no props and keeps no
 * state.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';

export const ReferralEmpty = () => (
  <View style={styles.card}>
    <View style={styles.inbox}>
      <Image source={murnAssets.co2InboxA} contentFit="fill" style={styles.tray} />
      <Image source={murnAssets.co2InboxB} contentFit="fill" style={styles.slot} />
    </View>
    <View style={styles.texts}>
      <Text style={styles.title}>No referrals yet</Text>
      <Text style={styles.text}>Share your code to invite friends to Murn</Text>
    </View>
  </View>
);

/**
 * The icon is two pictures laid over each other in a 24 by 24 box. The tray covers 2.5 to 21.5
 * both ways, the slot 7 to 17 across and 12 to 18 down, so the two have to be moved or scaled
 * together.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    alignSelf: 'stretch',
    paddingHorizontal: 24,
    paddingVertical: 32,
    borderRadius: 20,
    alignItems: 'center',
    gap: 12,
    backgroundColor: colors.bg,
  },
  inbox: { width: 24, height: 24 },
  tray: { position: 'absolute', left: 2.5, top: 2.5, width: 19, height: 19 },
  slot: { position: 'absolute', left: 7, top: 12, width: 10, height: 6 },
  texts: { alignItems: 'center' },
  title: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  text: { ...textStyles.footnote, textAlign: 'center', color: colors.textMid },
});
