/*
 * Shows the bonus terms in a sheet: numbered steps, then the fine print, then a button that closes
 * it. The content is two constant lists drawn in order, and no bonus state is read. Closing
 * belongs to the caller, since the sheet's own close and the "Got it" button both call the same
 * `onClose`.
 */
import { StyleSheet, Text, View } from 'react-native';
import { BONUS_TAGLINE } from '../../people/guildBonus/bonusProgress';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { Sheet } from '../../ui/Sheet';
import { colors, fonts, textStyles } from '../../ui/theme';

/**
 * The numbers are typed into the titles, so moving or adding a step means renumbering by hand.
 * There are five entries because claiming follows the four steps that the tracker counts. Amounts
 * such as 3 trades or 50 spots are plain text too: the tracker reads its limits from progress, and
 * a change there doesn't reach these sentences.
 */
const STEPS = [
  {
    title: '1 · Join a bonus guild.',
    text: 'Pick one of the Murn-verified guilds (they have the ✓ next to their name). Each has 50 spots.',
  },
  {
    title: '2 · Deposit $10 or more.',
    text: 'Add at least $10 to your Murn balance. Your deposit claims your spot in your guild. Money already in Murn counts if it’s still in your balance when you join.',
  },
  {
    title: '3 · Make 3 trades, $50 in total.',
    text: 'Only buys count, on any market. $50 or more.',
  },
  { title: '4 · Follow 3 people.', text: 'Any 3 traders on Murn.' },
  {
    title: '5 · Claim it.',
    text: 'Do the 4 steps in any order. Once they’re done, your $10 lands in Cashback. Claim it in Profile and it joins your Murn balance.',
  },
];

/**
 * Each entry becomes one bullet and also serves as its React key, so two entries may not have the
 * same text. The bullet sign is added when drawing and doesn't belong in the strings.
 */
const FINE_PRINT = [
  'For new Murn accounts only: made on or after the campaign start.',
  'One bonus per person, across all the bonus guilds, and one account per phone can join them. Extra or shared accounts don’t qualify, and Murn can cancel bonuses that come from them.',
  'Each guild’s 50 spots go to the first 50 members whose deposit lands. Once a guild has 50, it’s full, and you can join another guild that has spots. Your spot stays yours.',
  'Leaving the guild after you get your spot doesn’t take your spot or your bonus away.',
  'The campaign runs until all spots are claimed. Murn may end it early. A $10 already in your Cashback stays yours to claim.',
];

/**
 * Keeps no open or closed state. The caller mounts it to show the sheet and has to unmount it when
 * `onClose` runs.
 */
export const BonusRulesSheet = ({ onClose }: { onClose: () => void }) => (
  <Sheet title={BONUS_TAGLINE} onClose={onClose} bodyStyle={styles.body}>
    {STEPS.map(({ title, text }) => (
      <View key={title} style={styles.step}>
        <Text style={styles.title}>{title}</Text>
        <Text style={styles.text}>{text}</Text>
      </View>
    ))}
    <Text accessibilityRole="header" style={styles.title}>
      The fine print
    </Text>
    {FINE_PRINT.map((line) => (
      <Text key={line} style={styles.text}>
        • {line}
      </Text>
    ))}
    <InteractionPressable accessibilityRole="button" onPress={onClose} style={styles.button}>
      <Text style={styles.label}>Got it</Text>
    </InteractionPressable>
  </Sheet>
);

const styles = StyleSheet.create({
  body: { alignItems: 'stretch', gap: 14 },
  step: { gap: 2 },
  title: { ...textStyles.bodyStrong, color: colors.textHigh },
  text: { ...textStyles.bodySmall, color: colors.slate600 },
  button: {
    minHeight: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primary,
  },
  label: { ...textStyles.subheading, fontFamily: fonts.semibold, color: colors.white },
});
