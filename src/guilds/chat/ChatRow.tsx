/*
 * Turns one held message into the values ChatBubble draws, and settles what this viewer may do
 * with it. Whether deleting is allowed is decided by the caller; here it adds the delete button
 * and also changes how a blocked author's message is shown.
 */
import { router } from 'expo-router';
import { memo } from 'react';
import { sameValue } from '../../lib/sameValue';
import { profileOpener } from '../../people/feed/profileOpener';
import { type ModerationTarget, useModerationSlot } from '../../people/moderationSlot';
import { nameOf } from '../../people/personName';
import { showDialog } from '../../platform/dialogs';
import { ChatBubble } from './ChatBubble';
import type { GuildChatMessage } from './chatMerge';
import { chatTime } from './chatTime';
import type { GuildChat } from './guildChat';

type Props = {
  guildId: string;
  chat: GuildChat;
  message: GuildChatMessage;
  viewerId: string | null;
  tier?: string;
  canDelete: boolean;
};

/**
 * Made once out here, so each render hands over the same array.
 */
const BLOCKED = [{ label: 'Blocked', side: 'no' }] as const;

/**
 * Nothing is removed before the second button is pressed. The dialog doesn't wait for the removal
 * to finish.
 */
const confirmDelete = (chat: GuildChat, messageId: number) =>
  showDialog({
    title: 'Delete message?',
    message: 'It disappears from the chat for everyone.',
    buttons: [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Delete', style: 'destructive', onPress: () => void chat.remove(messageId) },
    ],
  });

/** Drawn again only when its own message changes. */
export const ChatRow = memo(function ChatRow(props: Props) {
  const { guildId, chat, message, viewerId, tier, canDelete } = props;
  const { id, userId, author, createdAt, body } = message;
  const own = userId === viewerId;
  // Whoever has to moderate it still reads it after blocking its author.
  const { isBlocked } = useModerationSlot();
  // Without a moderation target the bubble has no menu and passes no author id to
  // ModeratedContent; the Blocked chip marks the message instead. A viewer who blocked the author
  // but can't delete gets the target as usual.
  const isKept = canDelete && isBlocked(userId);
  const moderation: ModerationTarget = {
    subjectType: 'chat',
    subjectId: String(id),
    authorId: userId,
    authorName: nameOf(author, 'this account'),
    label: 'message',
    context: `Guild ${guildId}`,
  };
  return (
    <ChatBubble
      message={{
        moderation: isKept ? undefined : moderation,
        chips: isKept ? BLOCKED : undefined,
        author: own ? 'You' : nameOf(author, 'member'),
        time: chatTime(createdAt),
        body,
        own,
        avatarUri: author.avatarUrl,
        tier,
        onAuthorPress: profileOpener(router, { userId, handle: author.handle }, viewerId),
        onDelete: canDelete ? () => confirmDelete(chat, id) : undefined,
      }}
    />
  );
}, sameValue);
