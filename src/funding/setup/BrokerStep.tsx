/*
 * Draws the venue list as a column of cards, one for each entry of BROKER_VENUES. The list itself
 * is fixed data; the step only supplies the way back to the invite step, while Continue leaves
 * through setup.leaveBrokers. Each card looks up its own artwork and display name from the venue
 * id.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { tradeVenueArtwork } from '../../markets/venueLooks';
import { venueDisplayName } from '../../money/venueNames';
import { Cta } from '../../ui/Cta';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { StepPage } from '../../ui/StepPage';
import { CARD_BORDER, colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { WizardChrome } from '../../ui/WizardChrome';
import type { StepProps } from './useSetup';

/**
 * The order here is the order on screen, and each id doubles as the React key of its card, so an
 * id may stand here only once.
 */
export const BROKER_VENUES = [
  'polymarket',
  'predict',
  'limitless',
  'hyperliquid',
  'myriad',
] as const;

const ART_SCALE = 0.875;
/** Of every large balloon, from the card's right edge. */
const BALLOON_MIDDLE = 64;

export function BrokerStep({ setup }: StepProps) {
  return (
    <WizardChrome
      progress={5}
      title="See your brokers"
      subtitle="Murn looks for the best price across all of them."
      onBack={() => setup.go('invite')}
    >
      <StepPage footer={<Cta label="Continue" onPress={setup.leaveBrokers} />}>
        <View style={styles.list}>
          {BROKER_VENUES.map((venue) => (
            <VenueCard key={venue} venue={venue} />
          ))}
        </View>
      </StepPage>
    </WizardChrome>
  );
}

function VenueCard({ venue }: { venue: string }) {
  // Art may be absent, and then the card shows just sky and name. The image is placed by the
  // balloon's middle, not by its edge, so balloons of different widths line up: with cardWidth 160
  // and cardMiddle 0.5 it is drawn 140 wide, and right is 64 - 70 = -6, six points past the card's
  // edge, where overflow cuts it off. The white gradient stays nearly solid over the left 30% to
  // keep the name readable.
  const art = tradeVenueArtwork(venue);
  return (
    <View style={styles.card}>
      <View {...unspoken} style={StyleSheet.absoluteFill}>
        <Image source={murnAssets.sky} contentFit="cover" style={StyleSheet.absoluteFill} />
        <LinearGradient
          colors={['rgba(255,255,255,0.96)', 'rgba(255,255,255,0.96)', 'rgba(255,255,255,0)']}
          locations={[0, 0.3, 0.78]}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 0 }}
          style={StyleSheet.absoluteFill}
        />
        {art ? (
          <Image
            source={art.card}
            contentFit="contain"
            style={{
              position: 'absolute',
              right: BALLOON_MIDDLE - (1 - (art.cardMiddle ?? 0.5)) * art.cardWidth * ART_SCALE,
              top: (art.cardTop ?? -2) * ART_SCALE,
              width: art.cardWidth * ART_SCALE,
              height: art.cardHeight * ART_SCALE,
            }}
          />
        ) : null}
      </View>
      <Text style={styles.name}>{venueDisplayName(venue)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: 12 },
  card: {
    ...CARD_BORDER,
    minHeight: 84,
    paddingHorizontal: 20,
    borderRadius: 24,
    overflow: 'hidden',
    justifyContent: 'center',
  },
  name: { ...textStyles.heading, color: colors.textHigh },
});
