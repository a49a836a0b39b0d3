import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { PositionPill } from '../markets/PositionPill';
import { ActionRow } from '../people/ActionRow';
import { CardAuthor } from '../people/CardAuthor';
import {
  type ModerationSlot,
  type ModerationTarget,
  useModerationSlot,
} from '../people/moderationSlot';
import { InteractionPressable } from '../ui/InteractionPressable';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import type { LikeFeedbackEvent } from '../ui/useLikeFeedback';
import { withHaptic } from '../ui/withHaptic';
import { ReplyLine } from './ReplyLine';

type ReplyTarget = {
  /** Name of the author replied to. */
  replyTo?: string;
  replyToAuthorId?: string;
  /** The comment answers the post itself. */
  replyToPost?: boolean;
  /** What it answers is gone. */
  replyToUnavailable?: boolean;
};

type Props = ReplyTarget & {
  handle?: string;
  avatarUri?: string;
  badge?: string;
  stats?: string;
  position?: string;
  body: string;
  likes?: number;
  replies?: number;
  age?: string;
  liked?: boolean;
  likeFeedback?: LikeFeedbackEvent;
  onLike?: () => void;
  onReply?: () => void;
  onShare?: () => void;
  onOpenAuthor?: () => void;
  /** Offered to the author, in the place of the safety menu. */
  onDelete?: () => void;
  deleting?: boolean;
  moderation: ModerationTarget;
  style?: StyleProp<ViewStyle>;
};

const UNAVAILABLE = 'Replying to an unavailable comment';

function replyText(target: ReplyTarget, isBlocked: ModerationSlot['isBlocked']): string | null {
  const { replyTo, replyToAuthorId, replyToPost, replyToUnavailable } = target;
  if (replyToUnavailable) return UNAVAILABLE;
  if (!replyTo) return null;
  if (replyToAuthorId && isBlocked(replyToAuthorId)) return replyToPost ? null : UNAVAILABLE;
  return `Replying to ${replyTo}`;
}

export function CommentCard({
  handle = 'trader',
  avatarUri,
  badge,
  stats,
  position,
  body,
  likes = 0,
  replies = 0,
  age,
  liked,
  likeFeedback,
  onLike,
  onReply,
  onShare,
  onOpenAuthor,
  onDelete,
  deleting = false,
  moderation,
  style,
  ...target
}: Props) {
  const { Menu, isBlocked } = useModerationSlot();
  if (isBlocked(moderation.authorId)) return null;
  const reply = replyText(target, isBlocked);
  const isReply = target.replyToUnavailable || (target.replyTo && !target.replyToPost);

  return (
    <View style={[styles.card, style]}>
      <View style={styles.top}>
        <View style={onDelete ? styles.besideDelete : styles.besideMenu}>
          <CardAuthor
            name={handle}
            avatarUri={avatarUri}
            rank={badge}
            stats={stats}
            onOpen={onOpenAuthor}
          />
        </View>
        <View style={styles.texts}>
          {position ? <PositionPill label={position} fill="#eaf8ee" /> : null}
          {reply ? <ReplyLine text={reply} /> : null}
          <Text style={styles.body}>{body}</Text>
        </View>
      </View>
      <ActionRow
        likes={likes}
        replies={replies}
        age={age}
        liked={liked}
        likeFeedback={likeFeedback}
        onLike={deleting ? undefined : onLike}
        onReply={deleting ? undefined : onReply}
        onShare={deleting ? undefined : onShare}
        onMenu={null}
      />
      {onDelete ? (
        <DeleteButton
          label={isReply ? 'Delete reply' : 'Delete comment'}
          deleting={deleting}
          onPress={onDelete}
        />
      ) : (
        <Menu target={moderation} style={styles.menu} />
      )}
    </View>
  );
}

type DeleteButtonProps = { label: string; deleting: boolean; onPress: () => void };

function DeleteButton({ label, deleting, onPress }: DeleteButtonProps) {
  return (
    <InteractionPressable
      feedback="opacity"
      hitSlop={{ top: 4, bottom: 4 }}
      disabled={deleting}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ busy: deleting, disabled: deleting }}
      onPress={withHaptic(onPress)}
      style={[styles.delete, deleting && styles.deleting]}
    >
      <Text style={styles.deleteText}>{deleting ? 'Deleting…' : 'Delete'}</Text>
    </InteractionPressable>
  );
}

const corner = { position: 'absolute', top: 12, right: 12 } as const;

const styles = StyleSheet.create({
  card: {
    borderRadius: 24,
    backgroundColor: colors.white,
    overflow: 'hidden',
    ...CARD_SURFACE,
  },
  top: { paddingTop: 16, paddingHorizontal: 16, gap: 16 },
  besideDelete: { paddingRight: 64 },
  besideMenu: { paddingRight: 32 },
  texts: { gap: 8 },
  body: { ...textStyles.body, color: colors.textHigh },
  menu: { ...corner, width: 32, height: 32 },
  delete: {
    ...corner,
    minWidth: 56,
    minHeight: 36,
    alignItems: 'center',
    justifyContent: 'center',
  },
  deleting: { opacity: 0.5 },
  deleteText: { ...textStyles.captionStrong, color: colors.redText },
});
