/*
 * Draws the sheet in which a guild is created or edited, the route's id choosing between the two.
 * State and server calls live in useGuildEditor: the inputs hand partial changes to it and are
 * redrawn from the merged form it returns. The footer saves at once, while deletion goes through a
 * confirmation dialog first.
 */
import { useLocalSearchParams } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { showDialog } from '../../platform/dialogs';
import { growingField } from '../../ui/growingField';
import { PillButton } from '../../ui/PillButton';
import { Sheet } from '../../ui/Sheet';
import { Switch } from '../../ui/Switch';
import { TextField } from '../../ui/TextField';
import { colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { DangerLink } from '../DangerLink';
import { GuildButtons } from '../GuildButtons';
import { SheetHead } from '../SheetHead';
import { DESCRIPTION_LIMIT, NAME_LIMIT } from './guildFields';
import { AvatarField, BannerField } from './PictureFields';
import { leaveEditor, useGuildEditor } from './useGuildEditor';

/**
 * Shared by the visible text and the switch's label, so that both carry the same words.
 */
const INVITE_ONLY = 'This group is invite-only';

/**
 * Only the Delete button calls onDelete; Cancel has no handler. The name comes from the form as
 * typed, so a rename not yet saved shows in the title, and a blank name gives "Delete this
 * guild?".
 */
const confirmDelete = (name: string, onDelete: () => void) =>
  showDialog({
    title: `Delete ${name.trim() || 'this guild'}?`,
    message:
      'The guild, its chat and its invite links will be gone for every member. This can’t be undone.',
    buttons: [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Delete', style: 'destructive', onPress: onDelete },
    ],
  });

/** Creates a guild, or edits the one that the route names. */
export function GuildEditor() {
  // A route without an id gives the empty string, which means a new guild both here and in the
  // hook.
  const { id = '' } = useLocalSearchParams<{ id?: string }>();
  const editor = useGuildEditor(id);
  // An error during loading replaces the loading hint and brings up Retry. Since loading stays
  // true until the guild has arrived, the save button remains disabled meanwhile.
  const { form, change, loading, busy, work, error } = editor;
  const isNew = id === '';
  // The policy switch knows two values: on writes 'invite', off writes 'open'. A closed guild
  // therefore shows it off and keeps 'closed' until the switch is used; turned on and off again,
  // it ends at 'open'. Both text fields also cut what they pass on, so typing can't take the form
  // past its limits even if maxLength lets more through.
  return (
    <Sheet
      hasClose
      onClose={leaveEditor}
      avoidKeyboard
      bodyStyle={styles.body}
      footerNote={error}
      footer={
        <GuildButtons
          onCancel={leaveEditor}
          label={work === 'saving' ? 'Saving…' : isNew ? 'Create guild' : 'Save changes'}
          busy={work === 'saving'}
          disabled={busy || loading}
          onConfirm={editor.save}
        />
      }
    >
      <SheetHead title={isNew ? 'Create Guild' : 'Edit Guild'} onClose={leaveEditor} />
      <AvatarField isNew={isNew} uri={form.avatar} onPick={() => void editor.pick('avatar')} />
      <BannerField uri={form.banner} onPick={() => void editor.pick('banner')} />
      {loading && !error ? <Text style={styles.hint}>Loading guild…</Text> : null}
      <TextField
        label="Name"
        placeholder="Guild name"
        value={form.name}
        onChangeText={(name) => change({ name: name.slice(0, NAME_LIMIT) })}
        maxLength={NAME_LIMIT}
      />
      <TextField
        label="Description"
        hint="Up to 250 symbols"
        placeholder="Short description up to 250 symbols ..."
        value={form.description}
        onChangeText={(text) => change({ description: text.slice(0, DESCRIPTION_LIMIT) })}
        maxLength={DESCRIPTION_LIMIT}
        multiline
        {...growingField.props}
        style={[growingField.style, styles.description]}
      />
      <View style={styles.policy}>
        <Text {...unspoken} style={styles.policyText}>
          {INVITE_ONLY}
        </Text>
        <Switch
          label={INVITE_ONLY}
          value={form.joinPolicy === 'invite'}
          onChange={(on) => change({ joinPolicy: on ? 'invite' : 'open' })}
        />
      </View>
      {form.joinPolicy === 'closed' ? (
        <Text style={styles.hint}>
          Membership is closed. It stays closed unless you change this setting.
        </Text>
      ) : null}
      {loading && error ? <PillButton label="Retry" onPress={editor.retry} /> : null}
      {editor.isOwner ? (
        <DangerLink
          label={work === 'deleting' ? 'Deleting…' : 'Delete guild'}
          disabled={busy}
          onPress={() => confirmDelete(form.name, editor.remove)}
        />
      ) : null}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { alignItems: 'stretch', gap: 16 },
  description: { minHeight: 132, textAlignVertical: 'top' },
  policy: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 12 },
  policyText: { flex: 1, ...textStyles.body, color: colors.textHigh },
  hint: { ...textStyles.caption, color: colors.textMid },
});
