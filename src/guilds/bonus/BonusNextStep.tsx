/*
 * Shows the one thing to do next for the bonus, with the viewer's guild under it. The shared
 * progress goes through bonusNextStep, which picks the words and names a destination by key. This
 * component looks that key up in bonusActions and draws whichever parts the model filled in. A
 * second pressable row leads to the guild's own page.
 */
import { router } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { bonusActions } from '../../people/guildBonus/bonusPlaces';
import { bonusStyles } from '../../people/guildBonus/bonusStyles';
import { Chevron } from '../../people/guildBonus/Chevron';
import { useGuildBonusScreens } from '../../people/guildBonus/useGuildBonus';
import { VerifiedCheck } from '../../people/guilds/GuildVerifiedMark';
import { DimPressable } from '../../ui/DimPressable';
import { colors, fonts, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { guildHref } from '../guildHref';
import { PfpBalloon } from '../PfpBalloon';
import { type BonusNextStepModel, bonusNextStep } from './bonusPage';

export function BonusNextStep({ width }: { width: number }) {
  const { progress } = useGuildBonusScreens();
  // Without progress there is no step to name, so the whole block stays away, heading included.
  if (!progress) return null;
  // `label` is present in each case, while the others may be missing. The "checking" case, for
  // example, has a label and no line, button or hint.
  const { label, line, button, hint, guild } = bonusNextStep(progress);
  return (
    <View style={[styles.column, { width }]}>
      <Text accessibilityRole="header" style={[bonusStyles.heading, styles.heading]}>
        {label}
      </Text>
      {line ? <Text style={styles.line}>{line}</Text> : null}
      {button ? (
        <DimPressable
          pressedOpacity={0.85}
          onPress={withHaptic(bonusActions[button.to].open)}
          style={styles.button}
        >
          <Text style={styles.buttonText}>{button.label}</Text>
        </DimPressable>
      ) : null}
      {hint ? <Text style={[bonusStyles.note, styles.hint]}>{hint}</Text> : null}
      {guild ? <YourGuild {...guild} /> : null}
    </View>
  );
}

/**
 * Takes the model's `guild` object spread into props, so `guild` here is the guild itself and
 * `line` is the text beside it, such as "Your guild · Spot #4".
 */
const YourGuild = ({ guild, line }: NonNullable<BonusNextStepModel['guild']>) => (
  <DimPressable
    pressedOpacity={0.85}
    onPress={() => router.push(guildHref(guild.id))}
    style={[bonusStyles.card, styles.guild]}
  >
    <PfpBalloon size={36} uri={guild.avatarUrl} />
    <View style={bonusStyles.fill}>
      <View style={styles.nameLine}>
        <Text numberOfLines={1} style={[bonusStyles.strong, styles.name]}>
          {guild.name}
        </Text>
        {guild.verified ? <VerifiedCheck size={13} /> : null}
      </View>
      <Text style={bonusStyles.line}>{line}</Text>
    </View>
    <Chevron />
  </DimPressable>
);

/**
 * `name` may shrink, so a long guild name is cut to one line inside the row and the verified check
 * keeps its place after it.
 */
const styles = StyleSheet.create({
  column: { gap: 10 },
  heading: { marginTop: 6, paddingHorizontal: 4 },
  line: { ...textStyles.bodySmallStrong, paddingHorizontal: 4, color: colors.slate600 },
  button: {
    minHeight: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primary,
  },
  buttonText: { ...textStyles.subheading, fontFamily: fonts.semibold, color: colors.white },
  hint: { textAlign: 'center' },
  guild: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 10,
    paddingHorizontal: 14,
  },
  nameLine: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  name: { flexShrink: 1 },
});
