/*
 * Draws a guild's badges as a strip that scrolls sideways, or a notice when there are none to
 * show. GuildBadges decides which badges appear and finds their art by id, while GuildBadge only
 * lays out one card. The table of art and the card are exported for use elsewhere.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { own } from '../../lib/record';
import { MURN_VERIFIED_BADGE } from '../../people/guilds/guildBadges';
import type { Picture } from '../../ui/Icon';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { Notice } from '../../ui/Notice';
import { colors, textStyles } from '../../ui/theme';
import { Section } from './Section';
import type { GuildPart } from './useGuildPage';

/**
 * Keyed by badge id. GuildBadge falls back to giBadgeHonor when it is handed no art, so a badge
 * without an entry here can still be drawn.
 */
export const BADGE_ART: Record<string, Picture> = {
  pnl_top10: murnAssets.giBadgeHonor,
  volume_top3: murnAssets.giBadgeVolume,
  one_year: murnAssets.giBadgeYear,
};

export function GuildBadges({ page: { badges } }: GuildPart) {
  // Without a list the whole section is left out, while an empty list goes on to the notice.
  if (!badges) return null;
  // The verified one stands beside the name.
  const shown = badges.filter(({ id }) => id !== MURN_VERIFIED_BADGE);
  // The choice rests on the filtered list, so a guild with just the verified badge gets the notice
  // too.
  return (
    <Section title="Guild badges">
      {shown.length > 0 ? (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          style={styles.strip}
          contentContainerStyle={styles.badges}
        >
          {shown.map(({ id, name, description }) => (
            <GuildBadge key={id} title={name} detail={description ?? ''} art={own(BADGE_ART, id)} />
          ))}
        </ScrollView>
      ) : (
        <Notice
          title="No badges completed yet"
          text="Trade together — PnL, volume and longevity badges land here."
        />
      )}
    </Section>
  );
}

type BadgeProps = { title: string; detail: string; art?: Picture };

export const GuildBadge = ({ title, detail, art = murnAssets.giBadgeHonor }: BadgeProps) => (
  <View style={styles.badge}>
    <Image source={art} contentFit="contain" style={styles.art} />
    <View>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.detail}>{detail}</Text>
    </View>
  </View>
);

/**
 * The strip reaches 12 past its parent on both sides and its content is padded by the same 12: the
 * first card lines up with the section, yet cards scroll right to the edge.
 */
const styles = StyleSheet.create({
  strip: { marginHorizontal: -12 },
  badges: { paddingHorizontal: 12, gap: 8 },
  badge: {
    width: 140,
    padding: 12,
    borderRadius: 20,
    alignItems: 'center',
    gap: 12,
    backgroundColor: colors.neutral,
  },
  art: { width: 64, height: 64, transform: [{ rotate: '15deg' }] },
  title: { ...textStyles.bodySmallStrong, textAlign: 'center', color: colors.textHigh },
  detail: { ...textStyles.footnote, textAlign: 'center', color: colors.textMid },
});
