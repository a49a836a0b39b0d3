/*
 * Draws a guild's name, picture and figures on a card whose top is a faded sky. The sky is an
 * absolutely placed layer that comes first, so the body is painted over it and alone sets the
 * card's height.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { GuildStats } from '../../people/guilds/GuildStats';
import type { GuildStatItem } from '../../people/guilds/guildFigures';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { PillButton } from '../../ui/PillButton';
import { colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';

import { PfpBalloon } from '../PfpBalloon';

/**
 * The gradient is clear down to 0.35 of this height, about 83 of 238, then thickens to the card's
 * own background colour at the bottom, so the picture ends without a visible edge.
 */
const SKY_HEIGHT = 238;

type Props = {
  name: string;
  stats: readonly GuildStatItem[];
  avatarUri?: string | null;
  /**
   * Without a handler the button isn't drawn, as on the guild's info view, which passes none.
   */
  onMirror?: () => void;
};

export const GuildPortfolioCard = ({ name, stats, avatarUri, onMirror }: Props) => (
  <View style={styles.card}>
    <View {...unspoken} style={styles.sky}>
      <Image source={murnAssets.inRankSky} contentFit="cover" style={styles.picture} />
      <LinearGradient
        colors={['rgba(243,244,246,0)', colors.neutral]}
        locations={[0.35, 1]}
        style={StyleSheet.absoluteFill}
      />
    </View>
    <View style={styles.body}>
      <PfpBalloon size={96} uri={avatarUri} />
      <Text style={styles.title}>{name} portfolio</Text>
      <GuildStats stats={stats} />
      {onMirror ? <PillButton label="Mirror this Portfolio" dark onPress={onMirror} /> : null}
    </View>
  </View>
);

const styles = StyleSheet.create({
  card: { borderRadius: 24, overflow: 'hidden', backgroundColor: colors.neutral },
  sky: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: SKY_HEIGHT,
    pointerEvents: 'none',
  },
  picture: { ...StyleSheet.absoluteFill, opacity: 0.7 },
  body: { paddingTop: 40, paddingBottom: 24, paddingHorizontal: 16, alignItems: 'center', gap: 24 },
  title: { ...textStyles.heading, textAlign: 'center', color: colors.textHigh },
});
