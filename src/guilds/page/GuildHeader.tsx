import { StyleSheet, Text, View } from 'react-native';
import { guildStatTriple } from '../../people/guilds/guildFigures';
import { IconButton } from '../../ui/IconButton';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { PillButton } from '../../ui/PillButton';
import { colors, textStyles } from '../../ui/theme';
import { GuildSafetyMenu } from '../GuildSafetyMenu';
import { GuildStatRow } from '../GuildStatRow';
import { GuildTitle } from '../GuildTitle';
import { Problem } from '../Problem';
import { canManage } from './guildPage';
import { type GuildPart, useGuildTitle, usePageState } from './useGuildPage';

type Props = GuildPart & { onEdit: () => void };

export function GuildHeader({ page, onEdit }: Props) {
  const guild = usePageState(page, 'guild');
  const stats = usePageState(page, 'stats');
  const error = usePageState(page, 'actionError');
  const banner = guild?.bannerUrl;
  return (
    <View style={styles.header}>
      <Image
        source={banner ? { uri: banner } : murnAssets.giBanner}
        contentFit="cover"
        style={styles.banner}
      />
      <View style={styles.line}>
        <GuildTitle
          guildId={page.guildId}
          name={useGuildTitle(page)}
          avatarUrl={guild?.avatarUrl}
          memberCount={guild?.memberCount}
        />
        <View style={styles.actions}>
          <Membership page={page} onEdit={onEdit} />
          <GuildSafetyMenu guild={guild} />
        </View>
      </View>
      <Problem text={error} />
      <GuildStatRow stats={guildStatTriple(stats)} />
      {guild?.description ? <Text style={styles.text}>{guild.description}</Text> : null}
    </View>
  );
}

function Membership({ page, onEdit }: Props) {
  const role = usePageState(page, 'role');
  const busy = usePageState(page, 'busy');
  if (!role) {
    return (
      <PillButton
        label={busy ? '…' : 'Join'}
        spoken="Join"
        dark
        busy={busy}
        onPress={page.toggleMembership}
      />
    );
  }
  return (
    <>
      {canManage(role) ? (
        <IconButton icon={murnAssets.giEdit} accessibilityLabel="Edit guild" onPress={onEdit} />
      ) : null}
      <IconButton
        icon={murnAssets.giLeave}
        accessibilityLabel={role === 'owner' ? 'Transfer and leave guild' : 'Leave guild'}
        onPress={page.leave}
      />
    </>
  );
}

const styles = StyleSheet.create({
  header: { gap: 14 },
  banner: { alignSelf: 'stretch', height: 140, borderRadius: 20 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  actions: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  text: { ...textStyles.bodySmall, color: colors.textHigh },
});
