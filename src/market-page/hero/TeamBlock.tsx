/*
 * Draws one team of the hero in two layouts that share the same texts. TeamBlock sets a crest
 * beside them and mirrors the row for the right side, while BalloonTeamBlock centres a balloon
 * above them and presents the whole column to a screen reader as one element. Both hand the team
 * to TeamTexts, which leaves out a score or record that is empty.
 */
import { StyleSheet, Text, View } from 'react-native';
import { FitText } from '../../ui/FitText';
import { Image } from '../../ui/Image';
import { colors, fonts, textStyles } from '../../ui/theme';
import type { SportTeam } from '../pageView';
import { TeamBalloon } from './TeamBalloon';

type Props = { team: SportTeam; side: 'left' | 'right' };

/** A team without a balloon of its own: its crest, where there is one, and its code. */
export function TeamBlock({ team, side }: Props) {
  const { asset, assetUri } = team;
  // A non-empty assetUri wins over asset; with neither, no image is drawn and the texts stand
  // alone.
  const crest = assetUri ? { uri: assetUri } : asset;
  return (
    <View style={[styles.block, side === 'right' && styles.rightBlock]}>
      {crest ? <Image source={crest} contentFit="cover" style={styles.crest} /> : null}
      <View style={[styles.texts, side === 'right' && styles.rightTexts]}>
        <TeamTexts team={team} />
      </View>
    </View>
  );
}

/**
 * The side reaches only the balloon, because the column is centred alike on both sides.
 */
export function BalloonTeamBlock({ team, side, animate }: Props & { animate: boolean }) {
  const { name, abbr, balloon } = team;
  return (
    <View
      accessible
      role="group"
      accessibilityLabel={name ? `${name}, ${abbr}` : abbr}
      style={styles.column}
    >
      {balloon ? <TeamBalloon source={balloon} side={side} animate={animate} /> : null}
      <TeamTexts team={team} />
    </View>
  );
}

const TeamTexts = ({ team: { abbr, score, leading, record } }: { team: SportTeam }) => (
  <>
    <FitText minimumFontScale={0.75} style={styles.abbr}>
      {abbr}
    </FitText>
    {score ? <Text style={[styles.score, leading && styles.leading]}>{score}</Text> : null}
    {record ? <Text style={styles.record}>{record}</Text> : null}
  </>
);

/**
 * Reversing the row keeps each crest at the outer edge, with the texts towards the middle.
 */
const styles = StyleSheet.create({
  block: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
  rightBlock: { flexDirection: 'row-reverse' },
  crest: { width: 64, height: 64 },
  texts: { flexShrink: 1 },
  rightTexts: { alignItems: 'flex-end' },
  column: { flex: 1, alignItems: 'center', gap: 4 },
  abbr: { ...textStyles.heading, fontFamily: fonts.headingBold, color: colors.textHigh },
  score: { ...textStyles.pageTitle, color: colors.textMid },
  leading: { color: colors.primary },
  record: { ...textStyles.footnote, color: colors.textMid },
});
