/*
 * Draws a wrapping line with the faces of the venues, the volume and, when given, a status badge
 * and a link to the live market. Each optional part depends on its own prop, so badge and link can
 * stand together.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { venueDisplayName } from '../../money/venueNames';
import { Icon } from '../../ui/Icon';
import { Image } from '../../ui/Image';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { colors, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { MarketStatusBadge } from './MarketStatusBadge';

type Props = {
  venues?: readonly string[];
  volume?: string;
  statusLabel?: string;
  onGoLive?: () => void;
};

/**
 * Stands in when `venues` is undefined. An empty array is kept as it is and draws no faces.
 */
const USUAL_VENUES = ['polymarket', 'kalshi'];
/**
 * Also replaces undefined alone; an empty string would leave the volume text blank.
 */
const SAMPLE_VOLUME = 'Vol $0';

/** Where a market is traded, how much, and whether it still is. */
export const HeroVolumeLine = memo(function HeroVolumeLine({
  venues = USUAL_VENUES,
  volume = SAMPLE_VOLUME,
  statusLabel,
  onGoLive,
}: Props) {
  // The faces are read as one image whose label joins the venue names with commas. Each venue is
  // also a React key, so the list must hold no duplicates. Every venue except "kalshi" gets the
  // first face picture.
  return (
    <View style={styles.line}>
      <View
        accessible
        accessibilityRole="image"
        accessibilityLabel={venues.map(venueDisplayName).join(', ')}
        style={styles.faces}
      >
        {venues.map((venue, index) => (
          <Image
            key={venue}
            source={venue === 'kalshi' ? murnAssets.mFace2 : murnAssets.mFace1}
            style={[styles.face, index < venues.length - 1 && styles.tucked]}
          />
        ))}
      </View>
      <Text style={styles.volume}>{volume}</Text>
      {statusLabel ? <MarketStatusBadge label={statusLabel} /> : null}
      {onGoLive ? (
        <InteractionPressable
          accessibilityRole="link"
          hitSlop={8}
          onPress={withHaptic(onGoLive)}
          style={styles.live}
        >
          <Text style={styles.liveText}>Go to live market</Text>
          <Icon source={murnAssets.mIconChevronRight} size={11} color={colors.success} />
        </InteractionPressable>
      ) : null}
    </View>
  );
});

/**
 * A tucked face pulls the next one 6 to the left, so two faces of 22 take 38 in width. The last
 * face is not tucked, which keeps the full gap before the volume.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 7 },
  faces: { flexDirection: 'row' },
  face: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 2,
    borderColor: '#c0e2fb',
  },
  tucked: { marginRight: -6 },
  volume: { ...textStyles.bodySmallStrong, color: colors.alphaDark50 },
  live: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  liveText: { ...textStyles.captionStrong, color: colors.success },
});
