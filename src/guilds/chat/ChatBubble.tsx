/*
 * Draws one chat message as an avatar beside a card, from plain values and callbacks. Optional
 * fields decide which parts appear: the rank chip, the menu, the delete button and the attachment
 * are each left out when their value is missing. The avatar and the name share one set of press
 * props, so both open the same profile.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ModeratedContent } from '../../people/ModeratedContent';
import { type ModerationTarget, useModerationSlot } from '../../people/moderationSlot';
import { RankChip } from '../../people/RankChip';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { UserAvatar } from '../../ui/UserAvatar';
import { openProfileLabel } from '../people';

/**
 * Only author, time and body are required, so a message that has no id yet can be drawn by the
 * same bubble.
 */
export type ChatBubbleMessage = {
  author: string;
  /**
   * Turns the row around, so that the avatar changes sides, and goes into the label of the profile
   * press.
   */
  own?: boolean;
  avatarUri?: string | null;
  onAuthorPress?: () => void;
  /** The author's reward rank. */
  tier?: string;
  /**
   * The label is also the React key, so the chips of one message need different labels. Side 'no'
   * is drawn red; 'yes' keeps the green of the base style.
   */
  chips?: readonly { label: string; side: 'yes' | 'no' }[];
  time: string;
  /**
   * An empty body draws no text, which suits a message with only an attachment.
   */
  body: string;
  attachment?: ReactNode;
  onDelete?: () => void;
  /** Missing while the viewer's own message is on its way. */
  moderation?: ModerationTarget;
};

export function ChatBubble({ message }: { message: ChatBubbleMessage }) {
  const { author, own = false, avatarUri, onAuthorPress, tier, time, body } = message;
  // The default also covers an explicit undefined, which ChatRow passes for a message without
  // chips.
  const { chips = [], attachment, onDelete, moderation } = message;
  // Called even without a moderation target, because hooks must run in the same order at each
  // render; only drawing the Menu depends on the target.
  const { Menu } = useModerationSlot();
  const opensAuthor = {
    accessibilityLabel: onAuthorPress && openProfileLabel(own, author),
    feedback: 'opacity',
    onPress: onAuthorPress,
  } as const;
  return (
    <ModeratedContent authorId={moderation?.authorId}>
      <View style={[styles.row, own && styles.own]}>
        <InteractionPressable {...opensAuthor}>
          <UserAvatar size={48} uri={avatarUri} />
        </InteractionPressable>
        <View style={styles.card}>
          <View style={styles.head}>
            <View style={[styles.who, chips.length > 0 && styles.wrap]}>
              <InteractionPressable {...opensAuthor} hitSlop={8} style={styles.author}>
                <Text numberOfLines={1} style={styles.name}>
                  {author}
                </Text>
              </InteractionPressable>
              {tier ? <RankChip label={tier} /> : null}
              {chips.map(({ label, side }) => (
                <Text key={label} style={[styles.chip, side === 'no' && styles.no]}>
                  {label}
                </Text>
              ))}
            </View>
            <Text style={styles.time}>{time}</Text>
            {moderation ? <Menu target={moderation} /> : null}
          </View>
          <View style={styles.foot}>
            {body ? <Text style={styles.body}>{body}</Text> : null}
            {onDelete ? (
              <InteractionPressable
                accessibilityRole="button"
                accessibilityLabel="Delete message"
                feedback="opacity"
                hitSlop={12}
                onPress={onDelete}
              >
                <Text style={styles.delete}>Delete</Text>
              </InteractionPressable>
            ) : null}
          </View>
          {attachment}
        </View>
      </View>
    </ModeratedContent>
  );
}

/**
 * In a style array the later entry wins, so own, wrap and no hold just what differs from row, who
 * and chip. The shrinking author style lets a long name be cut to one line.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 10, paddingTop: 16 },
  own: { flexDirection: 'row-reverse' },
  card: {
    ...CARD_SURFACE,
    flex: 1,
    padding: 12,
    borderRadius: 20,
    gap: 4,
    backgroundColor: colors.white,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  who: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8 },
  wrap: { flexWrap: 'wrap' },
  author: { flexShrink: 1 },
  name: { ...textStyles.bodyStrong, color: colors.textHigh },
  chip: {
    ...textStyles.footnote,
    paddingHorizontal: 8,
    borderRadius: 10,
    overflow: 'hidden',
    backgroundColor: colors.green100,
    color: colors.success,
  },
  no: { backgroundColor: colors.red100, color: colors.redText },
  time: { ...textStyles.footnote, color: colors.textMid },
  delete: { ...textStyles.captionStrong, color: colors.redText },
  // Beside the words, where the name keeps its room.
  foot: { flexDirection: 'row', justifyContent: 'flex-end', alignItems: 'flex-end', gap: 8 },
  body: { flex: 1, ...textStyles.bodySmall, color: colors.textHigh },
});
