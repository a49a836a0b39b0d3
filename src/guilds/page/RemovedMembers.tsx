/*
 * Lists the people banned from a guild, each with a button that lets them back in. It shows
 * nothing on its own success or failure; the row goes once the page object's bans no longer hold
 * that person.
 */
import { StyleSheet, Text, View } from 'react-native';
import { canManage } from '../../people/guilds/membership';
import { nameOf } from '../../people/personName';
import { PillButton } from '../../ui/PillButton';
import { colors, textStyles } from '../../ui/theme';
import { Section } from './Section';
import type { GuildPart } from './useGuildPage';

export function RemovedMembers({ page: { bans, role, letBackIn } }: GuildPart) {
  // Covers bans that are null as well as an empty list, so the heading doesn't stand over nothing.
  if (!bans?.length || !canManage(role)) return null;
  return (
    <Section title="Removed members">
      {bans.map(({ userId, profile }) => {
        // Needed for the spoken label too: the visible one is the same on each row, so only the
        // name tells the buttons apart.
        const name = nameOf(profile, 'member');
        return (
          <View key={userId} style={styles.row}>
            <Text numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            <PillButton
              label="Let back in"
              spoken={`Let ${name} back in`}
              onPress={() => void letBackIn(userId)}
            />
          </View>
        );
      })}
    </Section>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 12 },
  name: { flex: 1, ...textStyles.body, color: colors.textHigh },
});
