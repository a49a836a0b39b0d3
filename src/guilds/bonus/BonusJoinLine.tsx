/*
 * Tells someone, next to a way to join a guild, what joining means for their bonus. BonusJoinLine
 * takes the shared bonus view, lets bonusJoinLine choose the words, and shows either a grey notice
 * card or a green line with a check. The other two exports cover a phone that can't join: a
 * refusal text and the muted look for its button.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useGuildBonusScreens } from '../../people/guildBonus/useGuildBonus';
import { BONUS_PHONE_USED_COPY } from '../../people/guilds/guildErrors';
import { AlertText } from '../../ui/AlertText';
import { colors, fonts, textStyles } from '../../ui/theme';
import { BonusNoticeCard } from './BonusNoticeCard';
import { bonusJoinLine } from './bonusOfGuild';

const INK = '#2f4d00';
const REFUSED = '#eef1f5';

/** What joining brings, said before it. */
export function BonusJoinLine({ guildId }: { guildId: string }) {
  // `end` is a ready-made notice that, when set, takes the place of the green line.
  const { view, end } = useGuildBonusScreens();
  const model = bonusJoinLine(view, guildId);
  // No model means there is nothing to say about this guild, so no empty box is left in the
  // layout.
  if (!model) return null;
  // A notice about this guild or this person's spot goes ahead of `end`, because it is the more
  // specific of the two. Swapping these two checks would hide it.
  if (model.kind === 'notice') return <BonusNoticeCard notice={model.notice} />;
  if (end) return <BonusNoticeCard notice={end} />;
  return (
    <View style={styles.line}>
      <GreenCheck />
      <Text style={styles.text}>{model.text}</Text>
    </View>
  );
}

/**
 * The drawing has no text, so the wrapper carries a label for screen readers.
 */
const GreenCheck = () => (
  <View accessible accessibilityRole="image" accessibilityLabel="Bonus">
    <Svg width={20} height={20} viewBox="0 0 24 24" fill="none">
      <Path
        d="M4.5 12.5l5 5L19.5 7"
        stroke={INK}
        strokeWidth={3}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  </View>
);

/**
 * Shares its grey background with the refused button below, so the text and the button read as one
 * state.
 */
export const BonusPhoneRefusedLine = () => (
  <View style={styles.refused}>
    <AlertText text={BONUS_PHONE_USED_COPY} style={styles.refusedText} />
  </View>
);

/** The look of a Join button that this phone can't use. */
export const BONUS_REFUSED_JOIN = StyleSheet.create({
  button: { backgroundColor: REFUSED },
  label: { color: '#8a96a8' },
});

const styles = StyleSheet.create({
  line: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 12,
    borderRadius: 16,
    backgroundColor: '#effbc8',
  },
  text: { flex: 1, ...textStyles.captionStrong, fontFamily: fonts.semibold, color: INK },
  refused: {
    alignSelf: 'stretch',
    paddingVertical: 12,
    paddingHorizontal: 14,
    borderRadius: 14,
    backgroundColor: REFUSED,
  },
  refusedText: { ...textStyles.bodySmall, lineHeight: 19, color: colors.slate600 },
});
