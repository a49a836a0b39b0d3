/*
 * Shows a member the guild's invitation link with ways to copy, share or replace it. The link is
 * built from the invite code on each render, so a new code reaches the text and both buttons
 * together. Replacing asks for confirmation first and leaves the work to the page object, whose
 * replacingInvite flag comes back to block the controls meanwhile.
 */
import { StyleSheet, Text, View } from 'react-native';
import { copyText } from '../../platform/clipboard';
import { showDialog } from '../../platform/dialogs';
import { shareText } from '../../platform/share';
import { guildInviteUrl } from '../../session/linkRules';
import { IconButton } from '../../ui/IconButton';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { Section } from './Section';
import type { GuildPart } from './useGuildPage';

/** The way to bring others in; only members see it. */
export function InviteLink({ page }: GuildPart) {
  const { guild, role, inviteCode, replacingInvite, replaceInvite } = page;
  // Both are needed: the code may still be missing for a member, and a visitor gets nothing even
  // if a code is present.
  if (!inviteCode || !role) return null;
  const link = guildInviteUrl(inviteCode);
  // Only the Replace button runs the action. People who already hold the old link lose their way
  // in, which is why a single tap isn't enough.
  const confirmReplace = () =>
    showDialog({
      title: 'Replace the invitation link?',
      message:
        'The current link stops working right away. Share the new one with the people you want to invite.',
      buttons: [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Replace', style: 'destructive', onPress: replaceInvite },
      ],
    });
  // All three controls are off during a replacement, since the link on screen is about to stop
  // working and shouldn't be passed on. Copying and sharing swallow their failures, which keeps a
  // rejected promise from going unhandled but also means the member isn't told.
  return (
    <Section title="Invitation link">
      <View style={styles.box}>
        <Text numberOfLines={1} style={styles.link}>
          {link}
        </Text>
        <IconButton
          icon={murnAssets.giCopy}
          accessibilityLabel="Copy invitation link"
          disabled={replacingInvite}
          onPress={() => void copyText(link).catch(() => {})}
        />
        <IconButton
          icon={murnAssets.giShare}
          accessibilityLabel="Share invitation link"
          disabled={replacingInvite}
          onPress={() => void shareText(`Join ${guild.name} on Murn\n${link}`).catch(() => {})}
        />
      </View>
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel="Replace invitation link"
        accessibilityState={{ busy: replacingInvite }}
        disabled={replacingInvite}
        feedback="opacity"
        hitSlop={12}
        onPress={confirmReplace}
        style={styles.replace}
      >
        <Text style={styles.replaceText}>{replacingInvite ? 'Replacing…' : 'Replace link'}</Text>
      </InteractionPressable>
    </Section>
  );
}

const styles = StyleSheet.create({
  box: {
    ...CARD_SURFACE,
    minHeight: 52,
    paddingLeft: 16,
    paddingRight: 8,
    borderRadius: 16,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    backgroundColor: colors.white,
  },
  link: { flex: 1, ...textStyles.bodySmall, color: colors.textHigh },
  replace: { alignSelf: 'flex-start', paddingHorizontal: 4 },
  replaceText: { ...textStyles.captionStrong, color: colors.textMid },
});
