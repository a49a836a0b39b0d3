/*
 * Draws the message field with its send button, and the chat's error above them. The text lives in
 * the chat store: each change goes to chat.write and comes back as draft through the subscription.
 * The keyboard's send key and the button both call onSend without any text, since the chat already
 * holds it.
 */
import { useSyncExternalStore } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { AlertText } from '../../ui/AlertText';
import { IconButton } from '../../ui/IconButton';
import { murnAssets } from '../../ui/murnAssets';
import { CONTROL_BORDER, colors, textStyles } from '../../ui/theme';
import type { GuildChat } from './guildChat';

type Props = { chat: GuildChat; onSend: () => void };

export function Composer({ chat, onSend }: Props) {
  // The store's functions are passed bare, so they have to work without their object as this. get
  // must return the same object until something changes, or React would keep rendering. The third
  // argument is the snapshot for server rendering.
  const { draft, error } = useSyncExternalStore(chat.subscribe, chat.get, chat.get);
  return (
    <View style={styles.composer}>
      <AlertText text={error} style={styles.error} />
      <View style={styles.field}>
        <TextInput
          value={draft}
          onChangeText={chat.write}
          onSubmitEditing={onSend}
          submitBehavior="submit"
          // The same for browsers.
          blurOnSubmit={false}
          returnKeyType="send"
          placeholder="Your message ..."
          placeholderTextColor={colors.textLow}
          selectionColor={colors.blue500}
          accessibilityLabel="Your message"
          style={styles.input}
        />
        <IconButton
          icon={murnAssets.loSend}
          size={40}
          iconSize={32}
          accessibilityLabel="Send message"
          onPress={onSend}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  composer: { paddingHorizontal: 12, paddingTop: 8, gap: 8 },
  error: { ...textStyles.caption, paddingHorizontal: 4, color: colors.redText },
  field: {
    ...CONTROL_BORDER,
    minHeight: 52,
    paddingLeft: 16,
    paddingRight: 5,
    borderRadius: 26,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    backgroundColor: colors.white,
  },
  input: {
    flex: 1,
    minWidth: 0,
    minHeight: 48,
    padding: 0,
    ...textStyles.body,
    color: colors.textHigh,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
