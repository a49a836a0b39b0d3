/*
 * Draws the top of a guild's page: banner, title, actions, the error of a failed action, figures
 * and description. GuildHeader lays these out from the page object, and Membership picks the
 * buttons by the viewer's role in it. Neither keeps state of its own: presses go to the page's
 * handlers, and busy and actionError come back from the page.
 */
import { StyleSheet, Text, View } from 'react-native';
import { guildStatTriple } from '../../people/guilds/guildFigures';
import { canManage } from '../../people/guilds/membership';
import { IconButton } from '../../ui/IconButton';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { PillButton } from '../../ui/PillButton';
import { colors, textStyles } from '../../ui/theme';
import { usePicture } from '../../ui/usePicture';
import { GuildSafetyMenu } from '../GuildSafetyMenu';
import { GuildStatRow } from '../GuildStatRow';
import { GuildTitle } from '../GuildTitle';
import { Problem } from '../Problem';
import type { GuildPart } from './useGuildPage';

export function GuildHeader({ page }: GuildPart) {
  const { guildId, guild, stats, actionError } = page;
  // The built-in picture is wrapped as a source, so that either result can be spread into Image
  // alike.
  const banner = usePicture(guild.bannerUrl) ?? { source: murnAssets.giBanner };
  return (
    <View style={styles.header}>
      <Image {...banner} contentFit="cover" style={styles.banner} />
      <View style={styles.line}>
        <GuildTitle
          guildId={guildId}
          name={guild.name}
          avatarUrl={guild.avatarUrl}
          memberCount={guild.memberCount}
        />
        <View style={styles.actions}>
          <Membership page={page} />
          <GuildSafetyMenu guild={guild} />
        </View>
      </View>
      <Problem text={actionError} />
      <GuildStatRow stats={guildStatTriple(stats)} />
      {guild.description ? <Text style={styles.text}>{guild.description}</Text> : null}
    </View>
  );
}

function Membership({ page: { role, busy, toggleMembership, edit, leave } }: GuildPart) {
  // Without a role the viewer is offered Join alone. Its label turns to "…" while busy, so the
  // spoken word is given separately and stays the same.
  if (!role) {
    return (
      <PillButton
        label={busy ? '…' : 'Join'}
        spoken="Join"
        dark
        busy={busy}
        onPress={toggleMembership}
      />
    );
  }
  // Whoever has a role gets the leave button, and those whom canManage accepts get Edit as well.
  // The owner's button is announced as a transfer but calls the same leave handler.
  return (
    <>
      {canManage(role) ? (
        <IconButton icon={murnAssets.giEdit} accessibilityLabel="Edit guild" onPress={edit} />
      ) : null}
      <IconButton
        icon={murnAssets.giLeave}
        accessibilityLabel={role === 'owner' ? 'Transfer and leave guild' : 'Leave guild'}
        busy={busy}
        onPress={leave}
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
