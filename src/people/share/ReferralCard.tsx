/*
 * Draws the invitation by filling the shared card frame with artwork, a two-line heading and a
 * ticket that holds the referral code. The children are drawn in order, so the heading and the
 * ticket lie above the artwork. The code is passed through figureSize, so its letter size depends
 * on the code itself.
 */
import { StyleSheet, View } from 'react-native';
import { murnAssets } from '../../ui/murnAssets';
import { colors } from '../../ui/theme';
import { CardArt } from './CardArt';
import { CardText, figureSize } from './CardText';
import { ShareCardFrame, type SharingPerson } from './ShareCardFrame';

export type ReferralShareCard = SharingPerson & { code: string };

/** An invitation with a referral code as a picture to post. */
export function ReferralCard({ d }: { d: ReferralShareCard }) {
  return (
    <ShareCardFrame person={d} sky={murnAssets.pnlSky}>
      <CardArt source={murnAssets.rfBalloon} size={150} right={36} top={100} turn={8} />
      <CardArt source={murnAssets.rfVote} size={118} right={190} top={138} turn={-12} />
      <CardArt source={murnAssets.rfPhone} size={130} right={24} top={330} turn={12} />
      <CardArt source={murnAssets.pnl2Murn} size={230} right={90} top={216} turn={-8} />
      <CardText size={52} weight="bold" style={styles.heading} text={'Call it with me\non Murn'} />
      <View style={styles.ticket}>
        <CardText size={18} style={styles.label} text="Sign up with my code" />
        <CardText
          size={figureSize(d.code, 330, 56)}
          weight="bold"
          style={styles.code}
          text={d.code}
        />
      </View>
    </ShareCardFrame>
  );
}

/**
 * The offsets count in the frame's 743 by 493 units, whatever the size of the screen, because the
 * preview scales the finished card as a whole. The ticket hangs from the bottom and grows upwards
 * and to the right.
 */
const styles = StyleSheet.create({
  heading: { position: 'absolute', left: 36, top: 136, color: colors.white },
  ticket: {
    position: 'absolute',
    left: 32,
    bottom: 36,
    minWidth: 300,
    paddingHorizontal: 28,
    paddingVertical: 18,
    borderRadius: 28,
    backgroundColor: colors.brand,
  },
  label: { color: colors.neonGreen700 },
  code: { color: colors.onBrand },
});
