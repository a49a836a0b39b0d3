/*
 * Draws the rank, the volume traded, a bar towards the next tier and the row of all tiers from one
 * rewards summary. The rank and the progress are read from the summary separately, so either may
 * be missing without the other. The bar uses the exact volume, while the dollar figures come
 * rounded from rankVolume.
 */
import { StyleSheet, Text, View } from 'react-native';
import { groupedAmount } from '../money/format';
import { rankBadge, rankBadgeForLabel, TIERS } from '../people/rankBadges';
import { rewardTierBadge } from '../people/rewardTier';
import { Image } from '../ui/Image';
import { colors, textStyles } from '../ui/theme';
import { rankVolume } from './rankVolume';
import { type RewardsSummary, rankProgressOf } from './rewardsReading';

const dollars = (amount: number) => `$${groupedAmount(amount, 0)}`;

/** Where somebody stands on the ladder, and what is missing to the next tier. */
export function RankSection({ summary }: { summary: RewardsSummary }) {
  const rank = rewardTierBadge(summary);
  // Null when the progression can't be read. The volume, the bar and the line under it are then
  // left out, while the rank and the tiers still show.
  const progress = rankProgressOf(summary);
  // The part of the label before the first space is looked up as the tier. Without a rank, or with
  // an unknown tier, this is -1, and since places begin at 0 all tiers show as not reached.
  const reached = TIERS.indexOf(rank?.split(' ')[0] ?? '');
  const next = progress?.nextTier;
  // On the highest tier there is no next threshold; rankVolume then takes 0, so nothing is missing
  // and the volume is merely rounded.
  const { traded, missing } = rankVolume(progress?.volumeUsd ?? 0, next?.fromUsd);
  // The share of the way from this tier's start to the next one's. From $100 to $250, a volume of
  // $175 gives 75 / 150, a bar of 50%. Without a next tier the bar is full. The width is held
  // between 0 and 100% below, in case the volume lies outside the tier it was sent with.
  const done =
    progress && next
      ? (progress.volumeUsd - progress.tierFromUsd) / (next.fromUsd - progress.tierFromUsd)
      : 1;
  return (
    <View style={styles.section}>
      <View style={styles.head}>
        {rank ? (
          <Image source={rankBadgeForLabel(rank)} contentFit="contain" style={styles.badge} />
        ) : null}
        <View style={styles.texts}>
          <Text style={styles.label}>Your rank</Text>
          <Text style={styles.rank}>{rank ?? 'Not ranked yet'}</Text>
        </View>
        {progress ? (
          <View style={styles.traded}>
            <Text style={styles.label}>Traded</Text>
            <Text style={styles.volume}>{dollars(traded)}</Text>
          </View>
        ) : null}
      </View>
      {progress ? (
        <>
          <View style={styles.track}>
            <View style={[styles.done, { width: `${100 * Math.max(0, Math.min(1, done))}%` }]} />
          </View>
          <Text style={styles.note}>
            {next ? `${dollars(missing)} more to ${next.tier}` : 'You’ve reached the highest tier.'}
          </Text>
        </>
      ) : null}
      <View style={styles.tiers}>
        {TIERS.map((tier, place) => (
          <View
            key={tier}
            accessible
            role="group"
            accessibilityLabel={`${tier}, ${place <= reached ? 'reached' : 'not reached yet'}`}
            style={[styles.tier, place > reached && styles.ahead]}
          >
            <Image source={rankBadge(tier, 1)} contentFit="contain" style={styles.tierBadge} />
            <Text numberOfLines={1} allowFontScaling={false} style={styles.tierName}>
              {tier}
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  section: { padding: 16, gap: 12 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  badge: { width: 56, height: 56 },
  texts: { flex: 1, gap: 2 },
  traded: { alignItems: 'flex-end', gap: 2 },
  label: { ...textStyles.caption, color: colors.textMid },
  rank: { ...textStyles.heading, color: colors.textHigh },
  volume: { ...textStyles.heading, fontVariant: ['tabular-nums'], color: colors.textHigh },
  track: { height: 8, borderRadius: 4, overflow: 'hidden', backgroundColor: colors.neutral },
  done: { height: 8, borderRadius: 4, backgroundColor: colors.success },
  note: { ...textStyles.caption, color: colors.textMid },
  tiers: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 4 },
  tier: { alignItems: 'center', gap: 2 },
  ahead: { opacity: 0.32 },
  tierBadge: { width: 32, height: 32 },
  tierName: { ...textStyles.micro, letterSpacing: -0.4, color: colors.textMid },
});
