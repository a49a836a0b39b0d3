/*
 * Draws one note as a card with its author, text, action row and moderation menu. NoteCard decides
 * whether the card appears and whether it can be pressed as a whole, then passes its props on to
 * NoteText and NoteActions. Nothing is stored here: counts, likes and handlers come from the
 * parent.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { PositionPill } from '../../markets/PositionPill';
import { ActionButton } from '../../people/ActionButton';
import { CardAuthor } from '../../people/CardAuthor';
import { ACTION_SLOP, actionStyles, LikeButton } from '../../people/LikeButton';
import { type ModerationTarget, useModerationSlot } from '../../people/moderationSlot';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import type { LikeFeedbackEvent } from '../../ui/useLikeFeedback';
import { withHaptic } from '../../ui/withHaptic';

type Props = {
  name: string;
  avatarUri?: string;
  tier?: string;
  stats?: string;
  /** The position that the note was written on. */
  positionChip?: string;
  body: string;
  likes: number;
  replies: number;
  liked: boolean;
  likeFeedback?: LikeFeedbackEvent;
  age?: string;
  /**
   * The handlers are optional, and two of them change the layout: without onDelete there is no
   * Delete button, and without onPress the card is a plain view.
   */
  onLike?: () => void;
  onReply?: () => void;
  onShare?: () => void;
  onDelete?: () => void;
  onPress?: () => void;
  moderation: ModerationTarget;
  style?: StyleProp<ViewStyle>;
};

export function NoteCard(props: Props) {
  const { onPress, moderation, style } = props;
  const { Menu, isBlocked } = useModerationSlot();
  // A blocked author's note disappears entirely, menu included. The hook is called before this
  // return, so the order of hooks stays the same when a block is set or lifted.
  if (isBlocked(moderation.authorId)) return null;

  // Built once for both wrappers below. The menu comes last, so it lies above the text it is
  // positioned over.
  const content = (
    <>
      <NoteText {...props} />
      <NoteActions {...props} />
      <Menu target={moderation} style={styles.menu} />
    </>
  );
  if (!onPress) return <View style={[styles.card, style]}>{content}</View>;
  // With accessible off, the pressable doesn't merge its children into one element, so a screen
  // reader can still reach the reply, share and delete buttons one by one.
  return (
    <InteractionPressable
      accessible={false}
      accessibilityRole="none"
      feedback="opacity"
      onPress={withHaptic(onPress)}
      style={[styles.card, style]}
    >
      {content}
    </InteractionPressable>
  );
}

/**
 * The author row leaves room on its right for the menu, which is placed over the card and takes no
 * space in the layout.
 */
function NoteText({ name, avatarUri, tier, stats, positionChip, body }: Props) {
  return (
    <View style={styles.top}>
      <View style={styles.author}>
        <CardAuthor name={name} avatarUri={avatarUri} rank={tier} stats={stats} />
      </View>
      <View style={styles.texts}>
        {positionChip ? <PositionPill label={positionChip} fill="#e8f7ec" /> : null}
        <Text style={styles.body}>{body}</Text>
      </View>
    </View>
  );
}

function NoteActions(props: Props) {
  // The reply label carries its count for screen readers: 1 gives 'Reply, 1 reply', while 0 gives
  // 'Reply, 0 replies'.
  const { likes, replies, liked, likeFeedback, age, onLike, onReply, onShare, onDelete } = props;
  return (
    <View style={styles.actions}>
      <LikeButton likes={likes} liked={liked} likeFeedback={likeFeedback} onLike={onLike} />
      <ActionButton
        icon={murnAssets.ntBubble}
        label={`Reply, ${replies} ${replies === 1 ? 'reply' : 'replies'}`}
        count={replies}
        onPress={onReply}
      />
      <ActionButton icon={murnAssets.ntShare} label="Share" onPress={onShare} />
      {onDelete ? (
        <InteractionPressable
          feedback="opacity"
          hitSlop={ACTION_SLOP}
          accessibilityRole="button"
          accessibilityLabel="Delete note"
          onPress={withHaptic(onDelete)}
          style={actionStyles.button}
        >
          <Text style={styles.delete}>Delete</Text>
        </InteractionPressable>
      ) : null}
      {age ? (
        <Text numberOfLines={1} style={actionStyles.age}>
          {age}
        </Text>
      ) : null}
    </View>
  );
}

/**
 * The menu covers the 44 points next to the card's right edge, 12 of offset and 32 of width. The
 * author row ends 48 points from it, 16 of padding and 32 of its own, so a long name stops 4
 * points short. Change these numbers together.
 */
const styles = StyleSheet.create({
  card: {
    borderRadius: 24,
    backgroundColor: colors.neutral,
    overflow: 'hidden',
    ...CARD_SURFACE,
  },
  top: { paddingTop: 16, paddingHorizontal: 16, gap: 16 },
  author: { paddingRight: 32 },
  texts: { gap: 8 },
  body: { ...textStyles.body, color: colors.textHigh },
  actions: {
    paddingHorizontal: 12,
    paddingTop: 6,
    paddingBottom: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
  },
  delete: { ...textStyles.captionStrong, color: colors.redText },
  menu: { position: 'absolute', top: 12, right: 12, width: 32, height: 32 },
});
