/*
 * Announces chat messages that arrive after the first loaded state, using a ref to remember the
 * highest id already handled.
 */
import { useEffect, useRef } from 'react';
import { useModerationSlot } from '../../people/moderationSlot';
import { nameOf } from '../../people/personName';
import { announce } from '../../platform/announce';
import type { GuildChatState } from './chatMerge';

/** Reads out what others write while the chat is open. */
export function useSpokenMessages(held: GuildChatState | null, viewerId: string | null): void {
  const { isBlocked } = useModerationSlot();
  const lastHeard = useRef<number | null>(null);
  useEffect(() => {
    if (!held) return;
    const last = lastHeard.current;
    // The mark moves before anything is filtered, and never falls when the newest message is
    // deleted, so older ones are not read out again.
    lastHeard.current = Math.max(last ?? 0, held.messages[0]?.id ?? 0);
    if (last === null) return;
    const news = held.messages
      .filter(({ id, userId }) => id > last && userId !== viewerId && !isBlocked(userId))
      .map(({ author, body }) => `${nameOf(author, 'member')}: ${body}`);
    // Messages are held newest first; reversing reads them in the order they were written.
    if (news.length > 0) announce(news.reverse().join('. '));
  }, [held, viewerId, isBlocked]);
}
