/*
 * Shows a guild's chat: a header, an inverted message list, the composer and room for the
 * keyboard. The newest page is polled and handed to the page's chat object, from which the list
 * and the composer each read through their own subscription. Older pages are asked for when the
 * reader nears the far end of the list. Refusals that mean the guild is gone close the chat.
 */
import { useCallback, useEffect, useMemo, useRef, useSyncExternalStore } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { GuildVerifiedMark } from '../../people/guilds/GuildVerifiedMark';
import { guildGone } from '../../people/guilds/guildErrors';
import { memberText } from '../../people/guilds/guildFigures';
import { expireGuild } from '../../people/guilds/membership';
import { rewardTierBadge } from '../../people/rewardTier';
import { IconButton } from '../../ui/IconButton';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { KeyboardRoom } from '../../ui/KeyboardRoom';
import { murnAssets } from '../../ui/murnAssets';
import { Spinner } from '../../ui/Spinner';
import { colors, textStyles } from '../../ui/theme';
import { useReading } from '../../ui/useReading';
import { GuildSafetyMenu } from '../GuildSafetyMenu';
import { PfpBalloon } from '../PfpBalloon';
import type { GuildPart } from '../page/useGuildPage';
import { newestMessages } from '../readings';
import { ChatBubble } from './ChatBubble';
import { ChatRow } from './ChatRow';
import { Composer } from './Composer';
import { canDeleteMessage, chatRows, type GuildChatRow } from './chatRows';
import { chatTime } from './chatTime';
import { useSpokenMessages } from './useSpokenMessages';

const CHAT_POLL_MS = 5_000;
/**
 * How long after a send the list's growth may still cause a scroll. A send at 10,000 ms covers
 * growth up to 11,999 ms; from 12,000 ms on, the list is left where it is.
 */
const FOLLOW_OWN_SEND_MS = 2_000;
/**
 * The start of an inverted list is its newest end. A reader within 80 of it is scrolled along to
 * new messages, while one further up keeps their place.
 */
const KEEPS_PLACE = { minIndexForVisible: 1, autoscrollToTopThreshold: 80 };

/** Brings the viewer's own message into view, once it has made the list grow. */
function useFollowOwnSend() {
  const list = useRef<FlatList<GuildChatRow>>(null);
  // Zero means there is nothing to follow, as the clock is past it at any time. A ref serves here
  // because no drawing depends on it.
  const until = useRef(0);
  return {
    list,
    follow: useCallback(() => {
      until.current = Date.now() + FOLLOW_OWN_SEND_MS;
    }, []),
    onGrown: useCallback(() => {
      if (Date.now() >= until.current) return;
      // Cleared before scrolling, so one send causes one scroll and somebody else's message right
      // after it doesn't pull the list again.
      until.current = 0;
      list.current?.scrollToOffset({ offset: 0, animated: true });
    }, []),
  };
}

/** Keeps the chat with what is being said, for as long as the viewer may read it. */
function useNewestMessages({ guildId, chat, members }: GuildPart['page']) {
  const { value, error, busy } = useReading(newestMessages, guildId, { everyMs: CHAT_POLL_MS });
  useEffect(() => {
    if (value) chat.take(value);
  }, [chat, value]);
  // Effects of one component run in the order they are written, so the chat has taken in the value
  // before it is searched for a writer missing from members. Swapped, the check would run on the
  // messages from the poll before.
  useEffect(() => {
    if (value && members && chat.noticeNewcomer(members)) expireGuild(guildId);
  }, [chat, value, members, guildId]);
  // While busy, the refusal is one from before the viewer came back.
  const refusal = !busy && guildGone(error) ? error : null;
  useEffect(() => {
    if (refusal) chat.close(refusal);
  }, [chat, refusal]);
}

export function GuildChatView({ page }: GuildPart) {
  const { bottom } = useSafeAreaInsets();
  const { chat, members, viewerId } = page;
  // Undefined until the members are there, or when the viewer isn't among them. The own pending
  // row then has no photo, and chat.send gets no profile.
  const me = members?.find(({ userId }) => userId === viewerId)?.profile;
  useNewestMessages(page);
  const { list, follow, onGrown } = useFollowOwnSend();
  const send = () => {
    // Armed before sending, since the pending row can make the list grow long before the server
    // answers.
    follow();
    void chat.send(me);
  };
  return (
    <View style={styles.fill}>
      <ChatHeader page={page} />
      <Messages page={page} ownPhoto={me?.avatarUrl} listRef={list} onGrown={onGrown} />
      <Composer chat={chat} onSend={send} />
      <KeyboardRoom atRest={Math.max(bottom, 12)} />
    </View>
  );
}

/**
 * In this row the name may shrink and the member count may not, so a long name is cut first.
 */
function ChatHeader({ page }: GuildPart) {
  const { guild, guildId } = page;
  return (
    <View style={styles.header}>
      <PfpBalloon size={32} uri={guild.avatarUrl} />
      <Text numberOfLines={1} style={styles.title}>
        {guild.name}
      </Text>
      <GuildVerifiedMark guildId={guildId} size={13} />
      <Text numberOfLines={1} style={styles.members}>
        {memberText(guild.memberCount)}
      </Text>
      <GuildSafetyMenu guild={guild} />
      <IconButton
        icon={murnAssets.mIconChevronRight}
        accessibilityLabel="About this guild"
        hitSlop={8}
        onPress={() => page.show('info')}
      />
    </View>
  );
}

type MessagesProps = GuildPart & {
  ownPhoto?: string | null;
  listRef: React.RefObject<FlatList<GuildChatRow> | null>;
  onGrown: () => void;
};

function Messages({ page, ownPhoto, listRef, onGrown }: MessagesProps) {
  const { guildId, chat, viewerId, role, members, leaderboard } = page;
  // A null held draws no empty text, so a chat that hasn't been read yet isn't mistaken for one
  // without messages.
  const { held, pending, older } = useSyncExternalStore(chat.subscribe, chat.get, chat.get);
  useSpokenMessages(held, viewerId);
  const rows = useMemo(() => chatRows(held, pending, viewerId), [held, pending, viewerId]);
  // One lookup by user id spares a search through the leaderboard for each row. Without a
  // leaderboard the map is empty and no row gets a tier.
  const tiers = useMemo(
    () => new Map(leaderboard?.map((entry) => [entry.userId, rewardTierBadge(entry)])),
    [leaderboard],
  );
  // A new function makes the list render its rows again, so it changes only with the values used
  // inside. ChatRow then compares its props and skips the rows that stayed the same.
  const renderItem = useCallback(
    ({ item }: { item: GuildChatRow }) =>
      'pending' in item ? (
        <ChatBubble
          message={{
            author: 'You',
            own: true,
            avatarUri: ownPhoto,
            time: chatTime(item.pending.sentAtMs),
            body: item.pending.body,
          }}
        />
      ) : (
        <ChatRow
          guildId={guildId}
          chat={chat}
          message={item.message}
          viewerId={viewerId}
          tier={tiers.get(item.message.userId)}
          canDelete={canDeleteMessage(item.message.userId, item.message.userId === viewerId, {
            role,
            members,
          })}
        />
      ),
    [guildId, chat, viewerId, role, members, tiers, ownPhoto],
  );
  return (
    <FlatList
      ref={listRef}
      inverted
      data={rows}
      keyExtractor={({ key }) => key}
      renderItem={renderItem}
      maintainVisibleContentPosition={KEEPS_PLACE}
      onContentSizeChange={onGrown}
      onEndReached={() => {
        // After a failure, scrolling to the end doesn't ask again by itself; the retry text does,
        // by calling loadOlder directly.
        if (older !== 'failed') void chat.loadOlder();
      }}
      onEndReachedThreshold={1}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="none"
      showsVerticalScrollIndicator={false}
      style={styles.fill}
      contentContainerStyle={styles.messages}
      ListEmptyComponent={held ? <Text style={styles.empty}>No messages yet — say hi.</Text> : null}
      ListFooterComponent={<OldestEnd older={older} onRetry={chat.loadOlder} />}
    />
  );
}

type OldestEndProps = { older: 'idle' | 'loading' | 'failed'; onRetry: () => void };

/**
 * As the footer of an inverted list this stands at the top, above the oldest message.
 */
function OldestEnd({ older, onRetry }: OldestEndProps) {
  if (older === 'idle') return null;
  if (older === 'loading') return <Spinner color={colors.textMid} style={styles.spinner} />;
  return (
    <InteractionPressable accessibilityRole="button" onPress={onRetry} style={styles.retry}>
      <Text style={styles.retryText}>Couldn’t load older messages, tap to retry</Text>
    </InteractionPressable>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: {
    minHeight: 57,
    paddingLeft: 16,
    paddingRight: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    borderBottomWidth: 1,
    borderBottomColor: colors.borderLow,
  },
  title: {
    marginLeft: 4,
    flexShrink: 1,
    ...textStyles.bodyStrong,
    color: colors.textHigh,
  },
  members: { flexGrow: 1, flexShrink: 0, ...textStyles.caption, color: colors.textMid },
  messages: { paddingHorizontal: 12, paddingTop: 4, paddingBottom: 12 },
  empty: { ...textStyles.bodySmall, padding: 24, textAlign: 'center', color: colors.textMid },
  spinner: { alignSelf: 'center', marginTop: 16 },
  retry: { minHeight: 44, justifyContent: 'center' },
  retryText: { ...textStyles.captionStrong, textAlign: 'center', color: colors.textHigh },
});
