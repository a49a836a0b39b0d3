/*
 * Draws a guild of the directory, and a skeleton with the same frame to stand in for it. The card
 * keeps no state of its own: joined, busy and error come in as props, and presses go out through
 * onPress and onJoin. Texts and figures arrive ready to show, while the banner and the verified
 * mark are looked up here through hooks. The card redraws on new props unless sameValue finds them
 * equal to the old ones, a test that replaces React's own shallow one.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { sameValue } from '../../lib/sameValue';
import { AlertText } from '../../ui/AlertText';
import { BalloonAvatar } from '../../ui/BalloonAvatar';
import type { Picture } from '../../ui/Icon';
import { Image } from '../../ui/Image';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { PillButton } from '../../ui/PillButton';
import { Bone, SkeletonGroup } from '../../ui/Skeleton';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { usePicture } from '../../ui/usePicture';
import { withHaptic } from '../../ui/withHaptic';
import { FeedCard } from '../feed/FeedCard';
import { GuildVerifiedMark } from './GuildVerifiedMark';
import type { GuildStatItem } from './guildFigures';

type Props = {
  guild: {
    name: string;
    /**
     * Finished text such as "1 member", not a count; it is shown unchanged.
     */
    members: string;
    /**
     * Each label is also the React key, so labels within one list must differ. Without stats the
     * whole line is dropped, and the period with it.
     */
    stats?: readonly GuildStatItem[];
    /** The time that they tell of. */
    period?: string;
    /**
     * Null and empty text both leave the line out.
     */
    blurb?: string | null;
    /**
     * Stands in while bannerUri yields no picture.
     */
    banner?: Picture;
    bannerUri?: string | null;
    avatarArt?: Picture;
    avatarUri?: string | null;
  };
  /**
   * Serves the verified mark alone. onPress and onJoin are called without it, so the caller has to
   * bind them to this guild.
   */
  guildId: string;
  /**
   * Shared by the card, by its head with avatar and name, and by the button once it says Joined.
   */
  onPress: () => void;
  onJoin: () => void;
  /**
   * Outranks busy: with both set the button says Joined and opens the guild, and onJoin can't be
   * reached.
   */
  joined?: boolean;
  busy?: boolean;
  error?: string | null;
};

/** A guild in the directory. */
export const GuildCard = memo(function GuildCard(props: Props) {
  const { guild, guildId, onPress, onJoin, joined = false, busy = false, error } = props;
  const { name, members, stats, period, blurb, banner, bannerUri, avatarArt, avatarUri } = guild;
  // The picture from bannerUri comes first, then the given banner, wrapped as a source because the
  // result is spread into Image as props. With neither it is undefined, and the plain noBanner
  // block is drawn.
  const picture = usePicture(bannerUri) ?? (banner && { source: banner });
  return (
    <FeedCard onPress={onPress} style={styles.card}>
      <View style={styles.head}>
        <InteractionPressable feedback="none" onPress={withHaptic(onPress)} style={styles.title}>
          <BalloonAvatar size={48} art={avatarArt} photoUri={avatarUri} />
          <View style={styles.texts}>
            <View style={styles.line}>
              <Text numberOfLines={1} style={styles.name}>
                {name}
              </Text>
              <GuildVerifiedMark guildId={guildId} size={13} />
            </View>
            <Text style={styles.members}>{members}</Text>
          </View>
        </InteractionPressable>
        {joined ? (
          <PillButton label="Joined" spoken={`Open ${name}`} onPress={onPress} />
        ) : (
          <PillButton
            label={busy ? 'Joining…' : 'Join'}
            spoken={`Join ${name}`}
            dark
            busy={busy}
            onPress={onJoin}
          />
        )}
      </View>
      <AlertText text={error} style={styles.error} />
      {stats ? (
        <View style={styles.stats}>
          {stats.map(({ label, value }) => (
            <Text key={label} style={styles.stat}>
              {label} <Text style={styles.value}>{value}</Text>
            </Text>
          ))}
          {period ? <Text style={styles.stat}>{period}</Text> : null}
        </View>
      ) : null}
      {picture ? (
        <Image {...picture} contentFit="cover" style={styles.banner} />
      ) : (
        <View style={styles.noBanner} />
      )}
      {blurb ? <Text style={styles.blurb}>{blurb}</Text> : null}
    </FeedCard>
  );
}, sameValue);

/**
 * Borrows the card's own styles for frame, head and figures, so that little moves when the guild
 * arrives. The sizes written out here have to follow the card by hand: 48 for the avatar, 140 with
 * radius 20 for the banner. The three labels are the ones that guildStatTriple gives, in its
 * order.
 */
export function GuildCardSkeleton() {
  return (
    <View {...unspoken} style={[styles.outline, styles.card]}>
      <SkeletonGroup fill={false} contentStyle={styles.bones}>
        <View style={styles.head}>
          <View style={styles.title}>
            <Bone width={48} height={48} radius={24} />
            <View style={[styles.texts, styles.boneTexts]}>
              <Bone width={120} height={14} />
              <Bone width={72} height={10} />
            </View>
          </View>
          <Bone width={68} height={32} radius={16} />
        </View>
        <View style={styles.stats}>
          {['Winrate', 'Volume', 'PnL'].map((label) => (
            <View key={label} style={styles.boneStat}>
              <Text style={styles.stat}>{label}</Text>
              <Bone width={34} height={12} />
            </View>
          ))}
          <View style={styles.bonePeriod}>
            <Bone width={78} height={12} />
          </View>
        </View>
        <Bone width="100%" height={140} radius={20} />
        <Bone width="80%" height={10} />
      </SkeletonGroup>
    </View>
  );
}

/**
 * The name may shrink, so a long one is cut short and the mark beside it keeps its place. The gap
 * of 12 in bones repeats that of card, because SkeletonGroup stands between the card and the parts
 * to be spaced. The outline gives the skeleton its surface, since it is not drawn within a
 * FeedCard.
 */
const styles = StyleSheet.create({
  outline: { ...CARD_SURFACE, backgroundColor: colors.white },
  card: { borderRadius: 20, padding: 12, gap: 12 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { flexShrink: 1, ...textStyles.bodyStrong, color: colors.textHigh },
  members: { ...textStyles.caption, color: colors.textMid },
  error: { ...textStyles.caption, color: colors.redText },
  stats: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16, rowGap: 4 },
  stat: { ...textStyles.caption, color: colors.textMid },
  value: { ...textStyles.captionStrong, color: colors.textHigh },
  banner: { alignSelf: 'stretch', height: 140, borderRadius: 20 },
  noBanner: { height: 120, borderRadius: 8, backgroundColor: colors.onDisabled },
  blurb: { ...textStyles.caption, color: colors.textHigh },
  bones: { gap: 12 },
  boneTexts: { gap: 8 },
  // Beside the figures there is no room for it.
  bonePeriod: { width: '100%', height: 18, justifyContent: 'center' },
  boneStat: { flexDirection: 'row', alignItems: 'center', gap: 4 },
});
