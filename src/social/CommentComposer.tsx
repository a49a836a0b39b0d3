import { router } from 'expo-router';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AlertText } from '../ui/AlertText';
import { growingField } from '../ui/growingField';
import { InteractionPressable } from '../ui/InteractionPressable';
import { KeyboardRoom } from '../ui/KeyboardRoom';
import { PillButton } from '../ui/PillButton';
import { CONTROL_BORDER, colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import { CONSENT_HINT } from './postPage';
import { authorName } from './postText';
import type { Comments } from './useComments';

const LONGEST_COMMENT = 1000;
const GAP = 8;
const ROOM_BELOW = 12;

type Props = { comments: Comments; onSent: () => void };

export function CommentComposer({ comments, onSent }: Props) {
  const { field, text, write, replyTo, sending, sendError, deleting, beginReply } = comments;
  const { bottom } = useSafeAreaInsets();
  const target = replyTo && authorName(replyTo.author);
  const isDisabled = sending || !text.trim() || (replyTo !== null && deleting.has(replyTo.id));
  const send = async () => {
    if (await comments.send()) onSent();
  };
  return (
    <View style={styles.bar}>
      {target === null ? null : (
        <View style={styles.target}>
          <Text numberOfLines={1} style={styles.replying}>
            Replying to @{target}
          </Text>
          <InteractionPressable
            accessibilityRole="button"
            accessibilityLabel="Cancel reply"
            disabled={sending}
            feedback="opacity"
            hitSlop={13}
            onPress={withHaptic(() => beginReply(null))}
          >
            <Text style={styles.cancel}>Cancel reply</Text>
          </InteractionPressable>
        </View>
      )}
      <AlertText text={sendError} style={styles.error} />
      {sendError === CONSENT_HINT ? (
        <PillButton
          label="Account settings"
          onPress={() => router.push('/settings')}
          style={styles.settings}
        />
      ) : null}
      <View style={styles.row}>
        <TextInput
          ref={field}
          multiline
          {...growingField.props}
          editable={!sending}
          maxLength={LONGEST_COMMENT}
          placeholder={target === null ? 'Add a comment…' : `Reply to @${target}…`}
          placeholderTextColor={colors.textLow}
          value={text}
          onChangeText={write}
          style={styles.field}
        />
        <InteractionPressable
          accessibilityRole="button"
          disabled={isDisabled}
          onPress={withHaptic(send)}
          style={[styles.send, isDisabled && styles.disabled]}
        >
          <Text style={styles.sendText}>{sending ? '…' : 'Reply'}</Text>
        </InteractionPressable>
      </View>
      <KeyboardRoom atRest={Math.max(0, bottom - ROOM_BELOW)} />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    paddingTop: 10,
    paddingHorizontal: 12,
    gap: GAP,
    borderTopWidth: 1,
    borderTopColor: colors.borderLow,
    backgroundColor: colors.white,
  },
  target: {
    paddingHorizontal: 4,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
  },
  replying: { flexShrink: 1, ...textStyles.captionStrong, color: colors.textMid },
  cancel: { ...textStyles.captionStrong, color: colors.textHigh },
  error: { paddingHorizontal: 4, ...textStyles.caption, color: colors.redText },
  settings: { alignSelf: 'flex-start' },
  row: { marginBottom: ROOM_BELOW - GAP, flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  field: {
    flex: 1,
    minHeight: 44,
    maxHeight: 120,
    paddingHorizontal: 14,
    paddingVertical: 9,
    borderRadius: 22,
    ...textStyles.body,
    color: colors.textHigh,
    ...CONTROL_BORDER,
    ...growingField.style,
  },
  send: {
    minHeight: 44,
    paddingHorizontal: 18,
    borderRadius: 22,
    justifyContent: 'center',
    backgroundColor: colors.primary,
  },
  disabled: { opacity: 0.4 },
  sendText: { ...textStyles.label, color: colors.white },
});
