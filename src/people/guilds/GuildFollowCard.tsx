/*
 * Draws a guild from a few given texts, with one bundled avatar for whichever guild it is. It
 * keeps no state and looks nothing up, so the caller supplies the membership and handles both
 * presses. The figures are handed on to GuildStats.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Image } from '../../ui/Image';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { PillButton } from '../../ui/PillButton';
import { colors, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { FeedCard } from '../feed/FeedCard';
import { GuildStats } from './GuildStats';
import type { GuildStatItem } from './guildFigures';

type Props = {
  name: string;
  members: string;
  blurb: string;
  /**
   * Changes the button's label and shade, not its handler: onFollow is called for Joined as well,
   * so the caller decides what a press means then.
   */
  joined?: boolean;
  onPress?: () => void;
  onFollow: () => void;
  /**
   * Without figures GuildStats is not drawn at all. Passing undefined on to it would bring up its
   * sample figures as if they were this guild's.
   */
  stats?: readonly GuildStatItem[];
};

/** A guild in few words, where no record of it is at hand. */
export const GuildCard = (props: Props) => {
  const { name, members, blurb, joined = false, onPress, onFollow, stats } = props;
  return (
    <FeedCard onPress={onPress} style={styles.card}>
      <View style={styles.head}>
        <Image source={murnAssets.gdAvatar} contentFit="cover" style={styles.avatar} />
        <InteractionPressable feedback="none" onPress={withHaptic(onPress)} style={styles.texts}>
          <Text style={styles.name}>{name}</Text>
          <Text style={styles.members}>{members}</Text>
        </InteractionPressable>
        <PillButton label={joined ? 'Joined' : 'Follow'} dark={!joined} onPress={onFollow} />
      </View>
      {stats ? <GuildStats stats={stats} /> : null}
      <Text style={styles.blurb}>{blurb}</Text>
    </FeedCard>
  );
};

const styles = StyleSheet.create({
  card: { padding: 12, gap: 12 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  avatar: { width: 48, height: 48, borderRadius: 24 },
  texts: { flex: 1 },
  name: { ...textStyles.bodyStrong, color: colors.textHigh },
  members: { ...textStyles.caption, color: colors.textMid },
  blurb: { ...textStyles.caption, color: colors.textHigh },
});
