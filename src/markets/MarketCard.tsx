/*
 * Draws a market as a card: picture or team pair beside the title, outcome bars, a chip and venue
 * icons, and sometimes a footer for comments. The body and the footer are siblings, each with its
 * own press target, so a press on the footer does not also fire the body's handler. The venue part
 * follows the clock, since matches run out. The skeleton shares the card's styles, so that a
 * loading list takes up much the same room.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { venueDisplayName } from '../money/venueNames';
import { Chip } from '../ui/Chip';
import { discoveryStyles } from '../ui/discoveryStyles';
import { Image } from '../ui/Image';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { colors, marketCardTheme, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { useLargerText } from '../ui/useLargerText';
import { withHaptic } from '../ui/withHaptic';
import { type CommentActivity, MarketCardFooter, MarketCardFooterBones } from './MarketCardFooter';
import { MarketImage } from './MarketImage';
import { OutcomeBar, OutcomeBarBones } from './OutcomeBar';
import { TeamBalloonPair } from './TeamBalloonPair';
import type { RailCard } from './types';
import { useMatchesNow } from './useMatchesNow';
import { VenueIcons } from './VenueIcons';
import { cardVenueIds } from './venues';

/**
 * The caller's style is applied after this width and may replace it.
 */
export const MARKET_CARD_WIDTH = 334;

/**
 * Takes its shape from RailCard, leaving out the key and loosening the three fields that samples
 * may lack.
 */
type Props = Omit<RailCard, 'key' | 'tvl' | 'venues' | 'matches'> & {
  /** Samples have no market behind them. */
  matches?: RailCard['matches'];
  /**
   * Left out, it falls back to the sample text, so a caller with no figure should pass an empty
   * string. That hides the chip, and an empty view keeps the venues at the right edge.
   */
  tvl?: string;
  /**
   * Only a missing list is replaced by the sample venues; an empty one is used as it is.
   */
  venues?: string[];
  /** A picture of the app. */
  thumb?: number;
  /** A fixed text for the footer. */
  comments?: string;
  /**
   * Its label takes precedence over the fixed text in comments, and its commenters appear as faces
   * in the footer.
   */
  commentActivity?: CommentActivity;
  onPress: () => void;
  /**
   * Setting this is enough to bring up the footer, with "View comments" as its label when no other
   * text is given. Without it, a footer that shows for another reason opens the market.
   */
  onCommentsPress?: () => void;
  style?: StyleProp<ViewStyle>;
};

/**
 * Kept outside the component so that the default is the same array at every render.
 */
const SAMPLE_VENUES = ['polymarket', 'kalshi'];

/** A market in a list. */
export const MarketCard = memo(function MarketCard({
  title,
  category,
  matches,
  meta,
  thumb,
  thumbUri,
  outcomes,
  tvl = '$1.2M TVL',
  venues = SAMPLE_VENUES,
  comments,
  commentActivity,
  teams,
  onPress,
  onCommentsPress,
  style,
}: Props) {
  // A round is told from the next by the end of its title alone.
  const titleLines = useLargerText() ? 3 : 2;
  // Any one of the three brings up the footer; an empty comments text alone does not.
  const hasFooter = Boolean(onCommentsPress || commentActivity || comments);
  return (
    <View style={[styles.card, style]}>
      <InteractionPressable feedback="opacity" onPress={withHaptic(onPress)} style={styles.body}>
        <View style={styles.head}>
          {teams ? (
            <View style={[styles.tile, styles.teams]}>
              <TeamBalloonPair {...teams} size={54} />
            </View>
          ) : (
            <View style={styles.tile}>
              <MarketImage
                uri={thumbUri}
                thumb={thumb}
                category={category}
                style={StyleSheet.absoluteFill}
              />
            </View>
          )}
          <View style={styles.texts}>
            <Text numberOfLines={titleLines} style={styles.title}>
              {title}
            </Text>
            <Text numberOfLines={2} style={styles.meta}>
              {meta}
            </Text>
          </View>
        </View>
        <View style={styles.bars}>
          {outcomes.map(({ name, percent, fill, color }, index) => (
            <OutcomeBar
              // biome-ignore lint/suspicious/noArrayIndexKey: two outcomes may share a name
              key={`${name}-${index}`}
              name={name}
              percent={percent}
              fill={fill}
              color={color}
            />
          ))}
        </View>
        <View style={styles.bottom}>
          {tvl ? <Chip label={tvl} /> : <View />}
          <CardVenues venues={venues} matches={matches} outcomes={outcomes} />
        </View>
      </InteractionPressable>
      {hasFooter ? (
        <MarketCardFooter
          label={commentActivity?.label ?? comments ?? 'View comments'}
          activity={commentActivity}
          onPress={onCommentsPress ?? onPress}
        />
      ) : null}
    </View>
  );
});

/**
 * Gathers the match records of the market and of its outcomes, turns them into venue ids for the
 * present moment, and splits off Polymarket, which gets its own round picture ahead of the other
 * icons.
 */
function CardVenues({
  venues,
  matches,
  outcomes,
}: Pick<RailCard, 'venues' | 'outcomes'> & Pick<Props, 'matches'>) {
  // Matches can sit on single outcomes as well as on the market, so both go into the two calls
  // below.
  const records = outcomes.map((outcome) => outcome.matches);
  // The hook supplies the time against which matches are judged and draws this part again when one
  // expires. The same value goes to cardVenueIds, so both work from one moment.
  const now = useMatchesNow(matches, records);
  const ids = cardVenueIds(venues, matches, records, now);
  // Leaves out the venue that is drawn separately, so it is neither shown twice nor named in the
  // label. From polymarket and kalshi only kalshi remains, and the label ends in "Kalshi".
  const others = ids.filter((venue) => venue !== 'polymarket');
  const names = others.map(venueDisplayName).join(', ');
  return (
    <View style={styles.venues}>
      {ids.includes('polymarket') ? (
        <Image source={murnAssets.mFace1} contentFit="cover" style={styles.face} />
      ) : null}
      <VenueIcons
        venues={others}
        accessibilityLabel={`Venues with matching outcomes: ${names}`}
        style={styles.icons}
      />
    </View>
  );
}

/**
 * Set showComments when the cards to come will have a footer; otherwise the list grows taller once
 * they arrive.
 */
type SkeletonProps = { style?: StyleProp<ViewStyle>; showComments?: boolean };

/** The room of a card while its list loads. */
export function MarketCardSkeleton({ style, showComments = false }: SkeletonProps) {
  // The bones copy the sizes of what they stand for: 64 by 64 with radius 12 for the picture tile,
  // and 22 across with radius 11 for the round venue picture. Change them together with the styles
  // below.
  return (
    <View {...unspoken} style={[styles.card, style]}>
      <SkeletonGroup fill={false} contentStyle={styles.body}>
        <View style={styles.head}>
          <Bone width={64} height={64} radius={12} />
          <View style={[styles.texts, styles.boneTexts]}>
            <Bone width="92%" height={14} />
            <Bone width="64%" height={14} />
            <Bone width="40%" height={10} />
          </View>
        </View>
        <View style={styles.bars}>
          <OutcomeBarBones index={0} />
          <OutcomeBarBones index={1} />
        </View>
        <View style={styles.bottom}>
          <Bone width={64} height={22} radius={11} />
          <Bone width={22} height={22} radius={11} />
        </View>
      </SkeletonGroup>
      {showComments ? <MarketCardFooterBones /> : null}
    </View>
  );
}

/**
 * The body grows into whatever height a stretched card has, which gives the automatic margin of
 * the bottom row space to push against. Across, the padding, tile and gap leave 334 − 24 − 64 − 12
 * = 234 points for the title, less any border of the card.
 */
const styles = StyleSheet.create({
  card: { ...discoveryStyles.card, width: MARKET_CARD_WIDTH, overflow: 'hidden' },
  body: { flexGrow: 1, padding: 12, gap: 16 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  tile: {
    width: 64,
    height: 64,
    borderRadius: 12,
    backgroundColor: colors.mintTile,
    overflow: 'hidden',
  },
  teams: { backgroundColor: colors.skyTile, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, gap: 2 },
  boneTexts: { gap: 8 },
  title: {
    ...textStyles.heading,
    lineHeight: 22,
    letterSpacing: -0.36,
    color: marketCardTheme.textHigh,
  },
  meta: {
    ...textStyles.badge,
    color: marketCardTheme.textMid,
  },
  bars: { gap: 8 },
  bottom: {
    // In a row of cards the shorter ones grow.
    marginTop: 'auto',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  venues: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  face: { width: 22, height: 22, borderRadius: 11, borderWidth: 2, borderColor: colors.white },
  icons: { marginTop: 0 },
});
