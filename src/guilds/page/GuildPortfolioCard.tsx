import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import type { GuildStatItem } from '../../markets/guilds/guildFigures';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { PfpBalloon } from '../PfpBalloon';

const SKY_HEIGHT = 238;

type Props = { name: string; stats: readonly GuildStatItem[]; avatarUri?: string | null };

export const GuildPortfolioCard = ({ name, stats, avatarUri }: Props) => (
  <View style={styles.card}>
    <View {...unspoken} style={styles.sky}>
      <Image source={murnAssets.inRankSky} contentFit="cover" style={styles.picture} />
      <LinearGradient
        colors={['rgba(249,245,241,0)', 'rgb(249,245,241)']}
        locations={[0.35, 1]}
        style={StyleSheet.absoluteFill}
      />
    </View>
    <View style={styles.body}>
      <PfpBalloon size={96} uri={avatarUri} />
      <Text style={styles.title}>{name} portfolio</Text>
      <View style={styles.stats}>
        {stats.map(({ label, value }) => (
          <View key={label} style={styles.stat}>
            <Text style={styles.label}>{label}</Text>
            <Text style={styles.value}>{value}</Text>
          </View>
        ))}
      </View>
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
  stats: { alignSelf: 'stretch', flexDirection: 'row' },
  stat: { flex: 1, alignItems: 'center' },
  label: { ...textStyles.caption, color: colors.textMid },
  value: { ...textStyles.heading, color: colors.textHigh },
});
