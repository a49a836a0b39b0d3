/*
 * Draws one guild in the bonus list, with its spots, its state and at most one action. The row's
 * model has already settled what applies; `button` picks between a passive note and a pill.
 * Opening the guild is handled here by the router, while joining goes up to the caller, which
 * returns its progress as `busy` and `error`.
 */
import { router } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { bonusStyles } from '../../people/guildBonus/bonusStyles';
import { Chevron } from '../../people/guildBonus/Chevron';
import { VerifiedCheck } from '../../people/guilds/GuildVerifiedMark';
import { AlertText } from '../../ui/AlertText';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { PillButton } from '../../ui/PillButton';
import { colors, textStyles } from '../../ui/theme';
import { guildHref } from '../guildHref';
import { PfpBalloon } from '../PfpBalloon';
import { BonusBar } from './BonusBar';
import type { BonusGuildRow as Row } from './bonusPage';

/**
 * `busy` and `error` belong to this row alone; the list works them out by guild id.
 */
type Props = { row: Row; busy: boolean; error?: string; onJoin: (guildId: string) => void };

/** A guild of the bonus, with its spots. */
export function BonusGuildRow({ row, busy, error, onJoin }: Props) {
  // `taken` is the filled share for the bar, and null leaves the bar out. That differs from 0,
  // which still draws a stub.
  const { guild, meta, taken, button, greyed } = row;
  // Shared by the card's main area and the View pill, so both lead to the same page.
  const open = () => router.push(guildHref(guild.id));
  // "Joined" and "Full" sit inside the pressable area, so a tap on them opens the guild. The pills
  // are its siblings, so a tap on Join doesn't open the page too. While busy, Join shows only "…",
  // but its spoken name still says which guild is meant. The error stands outside the card, so a
  // greyed row doesn't fade it.
  return (
    <View style={styles.row}>
      <View style={[bonusStyles.card, styles.card, greyed && styles.greyed]}>
        <InteractionPressable
          accessibilityLabel={`${guild.name}. ${meta}`}
          feedback="opacity"
          onPress={open}
          style={styles.main}
        >
          <PfpBalloon size={40} uri={guild.avatarUrl} />
          <View style={styles.texts}>
            <View style={styles.line}>
              <Text numberOfLines={1} style={[bonusStyles.strong, styles.name]}>
                {guild.name}
              </Text>
              {guild.verified ? <VerifiedCheck /> : null}
            </View>
            <Text numberOfLines={2} style={bonusStyles.line}>
              {meta}
            </Text>
            {taken === null ? null : (
              <BonusBar value={taken} color={colors.blue500} style={styles.bar} />
            )}
          </View>
          {button === 'joined' ? (
            <View style={styles.line}>
              <Text style={bonusStyles.line}>Joined</Text>
              <Chevron color={colors.slate600} />
            </View>
          ) : null}
          {button === 'full' ? <Text style={bonusStyles.line}>Full</Text> : null}
        </InteractionPressable>
        {button === 'view' ? (
          <PillButton label="View" spoken={`View ${guild.name}`} onPress={open} />
        ) : null}
        {button === 'join' ? (
          <PillButton
            label={busy ? '…' : 'Join'}
            spoken={`Join ${guild.name}`}
            dark
            busy={busy}
            onPress={() => onJoin(guild.id)}
          />
        ) : null}
      </View>
      <AlertText text={error} style={styles.error} />
    </View>
  );
}

/**
 * The left and vertical padding belong to `main` and not to `card`, so the touch area reaches the
 * card's edges there. In `line`, the name alone may shrink, which keeps the check visible beside a
 * name cut to one line.
 */
const styles = StyleSheet.create({
  row: { alignSelf: 'stretch', gap: 6 },
  card: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingRight: 14 },
  greyed: { opacity: 0.6 },
  main: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 14,
    paddingLeft: 16,
  },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  name: { flexShrink: 1 },
  bar: { marginTop: 8 },
  error: { ...textStyles.caption, paddingHorizontal: 4, color: colors.redText },
});
