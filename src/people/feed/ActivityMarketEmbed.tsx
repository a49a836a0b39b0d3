/*
 * Draws a market as a tinted panel: a head with title and art, a bar for each outcome, and a
 * footer with tags and venues. One theme, chosen from the market's category and title, colours all
 * of these, so the parts take it as a prop and hold no state. Outcomes and footer are left out
 * when they have nothing to show, and the head changes its height to suit. The panel handles no
 * presses itself; whoever wraps it decides where a press leads.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { type ActivityTheme, activityThemeFor } from '../../markets/activityTheme';
import { TeamBalloonPair } from '../../markets/TeamBalloonPair';
import type { ActivityEmbed, CardOutcome } from '../../markets/types';
import { Image } from '../../ui/Image';
import { colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { EmbedVenues } from './EmbedVenues';

type Props = {
  market: ActivityEmbed;
  side?: string;
  /** Where a trade was filled; the market's own venues when left out. */
  venues?: readonly string[] | null;
};

/** The market that a post or a trade is about, inside its card. */
export function ActivityMarketEmbed({ market, side, venues: filled }: Props) {
  // Only null or undefined falls through to the next choice. An empty list from the caller counts
  // as an answer and hides the venues, even if the market has its own.
  const venues = filled ?? market.venues ?? [];
  const { title, teams, category, meta, outcomes, tvl, left } = market;
  // meta stands in for a missing category; an empty category is not replaced.
  const theme = activityThemeFor(category ?? meta, title);
  // Drops empty and missing texts, so a market with tvl '' and no left has no tags, and the footer
  // then depends on venues alone.
  const tags = [tvl, left].filter(Boolean);
  // In the head's style list the last match wins: 92 high as a rule, 108 over theme art, but 72
  // when neither outcomes nor tags follow. The gloss comes last so that it lies over the rest, and
  // it lets presses through.
  return (
    <LinearGradient
      colors={[theme.background, theme.end]}
      style={[styles.frame, { borderColor: theme.border }]}
    >
      <View
        style={[
          styles.head,
          !teams && theme.art !== null && styles.overArt,
          outcomes.length === 0 && tags.length === 0 && styles.alone,
        ]}
      >
        <HeadArt teams={teams} theme={theme} />
        <View style={[styles.heading, (teams || theme.art !== null) && styles.besideArt]}>
          <Text numberOfLines={3} style={[styles.title, { color: theme.title }]}>
            {title}
          </Text>
          {side ? (
            <Text numberOfLines={1} style={[styles.side, { color: theme.title }]}>
              {side}
            </Text>
          ) : null}
          {meta ? (
            <Text numberOfLines={1} style={[styles.meta, { color: theme.label }]}>
              {meta}
            </Text>
          ) : null}
        </View>
      </View>
      {outcomes.length > 0 ? (
        <View style={styles.outcomes}>
          {outcomes.map((outcome, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two outcomes may share a name
            <Outcome key={`${outcome.name}-${at}`} {...outcome} at={at} theme={theme} />
          ))}
        </View>
      ) : null}
      {tags.length > 0 || venues.length > 0 ? (
        <View style={[styles.footer, { backgroundColor: theme.footer }]}>
          <View style={styles.tags}>
            {tags.map((tag) => (
              <Text key={tag} numberOfLines={1} style={[styles.tag, { color: theme.label }]}>
                {tag}
              </Text>
            ))}
          </View>
          <EmbedVenues venues={venues} ring={theme.footer} />
        </View>
      ) : null}
      <View style={styles.gloss} />
    </LinearGradient>
  );
}

/**
 * Teams win over the theme's art. When there are no teams and the art is null nothing is drawn,
 * and the heading then drops its right margin by the same test.
 */
function HeadArt({ teams, theme }: Pick<ActivityEmbed, 'teams'> & { theme: ActivityTheme }) {
  if (teams) return <TeamBalloonPair {...teams} size={104} style={styles.teams} />;
  if (theme.art === null) return null;
  // The box hangs over the corner and the frame cuts it off. Of its 118 width 94 stays inside,
  // while the heading ends 102 from the edge (padding 14 and margin 88), which leaves 8 between
  // them.
  return (
    <View {...unspoken} style={styles.art}>
      <Image
        source={theme.art}
        contentFit="contain"
        style={[StyleSheet.absoluteFill, { transform: [{ rotate: `${theme.rotation}deg` }] }]}
      />
    </View>
  );
}

type OutcomeProps = CardOutcome & { at: number; theme: ActivityTheme };

/**
 * The place in the list is needed for the bar's colour as well as for the key.
 */
function Outcome({ name, percent, fill, color, at, theme }: OutcomeProps) {
  // Without art an outcome keeps its own colour. Over art the theme's two bar colours take turns:
  // places 0, 1, 2 get the first, the second, the first.
  const bar = theme.art === null ? color : theme.bars[at % 2 === 0 ? 0 : 1];
  // fill is a share from 0 to 1, and the clamp keeps the bar inside its track: 0.5 gives 50%, 1.3
  // gives 100% and -0.2 gives 0%.
  const width = `${Math.min(1, Math.max(0, fill)) * 100}%` as const;
  // A number gets a percent sign, while a text is shown as it came.
  return (
    <View style={styles.outcome}>
      <View style={styles.line}>
        <Text numberOfLines={1} style={[styles.name, { color: theme.label }]}>
          {name}
        </Text>
        <Text style={[styles.percent, { color: theme.label }]}>
          {typeof percent === 'number' ? `${percent}%` : percent}
        </Text>
      </View>
      <View style={[styles.track, { backgroundColor: theme.track }]}>
        <View style={[styles.bar, { width, backgroundColor: bar }]} />
      </View>
    </View>
  );
}

/**
 * Inner corners are derived from this one so that the curves run parallel: the gloss lies inside
 * the border of 1 and gets 17, the footer lies 4 further in and gets 13.
 */
const RADIUS = 18;

const styles = StyleSheet.create({
  frame: { borderRadius: RADIUS, borderWidth: 1, overflow: 'hidden' },
  head: { minHeight: 92, padding: 14, justifyContent: 'center' },
  // The art ends above the figures.
  overArt: { minHeight: 108 },
  alone: { minHeight: 72 },
  heading: { gap: 4 },
  besideArt: { marginRight: 88 },
  title: { ...textStyles.heading, letterSpacing: -0.36 },
  side: textStyles.captionStrong,
  meta: textStyles.footnote,
  teams: { position: 'absolute', top: -6, right: -6 },
  art: {
    position: 'absolute',
    top: -22,
    right: -24,
    width: 118,
    height: 126,
    pointerEvents: 'none',
  },
  outcomes: { paddingHorizontal: 14, paddingBottom: 14, gap: 10 },
  outcome: { gap: 6 },
  line: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
  name: { flexShrink: 1, ...textStyles.captionStrong },
  percent: { ...textStyles.captionStrong, fontVariant: ['tabular-nums'] },
  track: { height: 6, borderRadius: 3, overflow: 'hidden' },
  bar: { height: '100%', borderRadius: 3 },
  footer: {
    minHeight: 38,
    margin: 4,
    marginTop: 0,
    paddingHorizontal: 8,
    borderRadius: RADIUS - 5,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
  },
  tags: { flexShrink: 1, flexDirection: 'row', gap: 4 },
  tag: {
    flexShrink: 1,
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 11,
    overflow: 'hidden',
    ...textStyles.badge,
    backgroundColor: colors.alphaWhite60,
  },
  gloss: {
    ...StyleSheet.absoluteFill,
    borderRadius: RADIUS - 1,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.65)',
    pointerEvents: 'none',
  },
});
