import { type Animated, StyleSheet, Text, View } from 'react-native';
import { canManage } from '../../people/guilds/membership';
import { nameOf } from '../../people/personName';
import { NearRows } from '../../ui/NearRows';
import { PillButton } from '../../ui/PillButton';
import { colors, textStyles } from '../../ui/theme';
import { SECTION_GAP, Section } from './Section';
import type { GuildPart } from './useGuildPage';

type Props = GuildPart & { scrollY: Animated.Value };

export function RemovedMembers({ page: { bans, role, letBackIn }, scrollY }: Props) {
  if (!bans?.length || !canManage(role)) return null;
  return (
    <Section title="Removed members">
      <NearRows
        items={bans}
        keyOf={({ userId }) => userId}
        renderRow={({ userId, profile }) => {
          const name = nameOf(profile, 'member');
          return (
            <View style={styles.row}>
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
        }}
        gap={SECTION_GAP}
        scrollY={scrollY}
      />
    </Section>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 12 },
  name: { flex: 1, ...textStyles.body, color: colors.textHigh },
});
