/*
 * Shows a market's notes or comments under two tabs. Each list reads its own data by condition id
 * and turns the records into cards; while there is nothing to list, both hand their reading to one
 * shared placeholder, which tells loading, failure and emptiness apart. The name and rank helpers
 * settle what is shown for people with incomplete records.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CommentCard } from '../markets/CommentCard';
import { activityDate } from '../markets/marketText';
import { NoteCard } from '../markets/NoteCard';
import { getMarketChat, getMarketNotes } from '../server/endpoints/markets';
import type { PersonName, RankedPerson } from '../server/records/people';
import { murnAssets } from '../ui/murnAssets';
import { PillButton } from '../ui/PillButton';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { TabPills } from '../ui/TabPills';
import { colors, fonts } from '../ui/theme';
import { useReading } from './useReading';

const TABS = [
  { key: 'notes', label: 'Notes', icon: murnAssets.mIconRules },
  { key: 'comments', label: 'Comments', icon: murnAssets.mIconBubble },
];

/**
 * Uses || and not ??, so an empty handle also falls through to the display name, and an empty
 * display name to the last word.
 */
const nameOf = (person: PersonName | null | undefined) =>
  person?.handle || person?.displayName || 'trader';

/**
 * The tier is shown just when it is marked as verified and is text; a null or missing person gives
 * undefined.
 */
const rankOf = (person: RankedPerson | null | undefined) =>
  person?.tierVerified === true && typeof person.tier === 'string' ? person.tier : undefined;

/** What people say about a market. */
export function MarketTalk({ conditionId }: { conditionId: string }) {
  const [tab, setTab] = useState('notes');
  // The capital letter lets JSX treat the variable as a component. As the two lists are different
  // components, changing tabs unmounts one along with its state and mounts the other.
  const List = tab === 'notes' ? Notes : Comments;
  return (
    <View style={styles.section}>
      <TabPills fill items={TABS} value={tab} onChange={setTab} />
      <List conditionId={conditionId} />
    </View>
  );
}

function Notes({ conditionId }: { conditionId: string }) {
  const reading = useReading(conditionId, () => getMarketNotes(conditionId));
  const notes = reading.value?.notes;
  // Covers a missing answer as well as an empty one. With notes at hand a later error isn't shown,
  // and the list stays.
  if (!notes?.length) return <Nothing {...reading} title="No notes yet" />;
  // A buy of "Yes" reads "Yes" and then the date; any other side reads "Sold Yes" and the date.
  // Without a trade the falsy tradeRef itself is passed on as the chip.
  return notes.map(({ post, author }) => (
    <NoteCard
      key={post.id}
      name={nameOf(author)}
      avatarUri={author?.avatarUrl ?? undefined}
      tier={rankOf(author)}
      positionChip={
        post.tradeRef &&
        `${post.tradeRef.side === 'buy' ? '' : 'Sold '}${post.tradeRef.outcome} · ${activityDate(post.createdAt)}`
      }
      body={post.body}
      likes={post.likeCount}
      replies={post.commentCount}
      liked={post.likedByViewer}
      age={activityDate(post.createdAt)}
      onPress={() => router.push({ pathname: '/post/[id]', params: { id: post.id } })}
      moderation={{
        subjectType: 'post',
        subjectId: post.id,
        authorId: post.userId,
        authorName: nameOf(author),
        label: 'note',
      }}
    />
  ));
}

function Comments({ conditionId }: { conditionId: string }) {
  const reading = useReading(conditionId, () => getMarketChat(conditionId));
  const messages = reading.value?.messages;
  if (!messages?.length) return <Nothing {...reading} title="No comments yet" />;
  // The key joins time and name, and moderation gets the same two: the time as subjectId, the name
  // as author.
  return messages.map(({ author, body, createdAt }) => (
    <CommentCard
      key={`${createdAt}:${nameOf(author)}`}
      handle={nameOf(author)}
      avatarUri={author.avatarUrl ?? undefined}
      body={body}
      age={activityDate(createdAt)}
      moderation={{
        subjectType: 'chat',
        subjectId: createdAt,
        authorId: nameOf(author),
        authorName: nameOf(author),
        label: 'comment',
      }}
    />
  ));
}

/**
 * The first three besides the title come from spreading a whole reading, so a change to what
 * useReading returns must keep these names.
 */
type NothingProps = { title: string; waiting: boolean; error?: unknown; again: () => void };

function Nothing({ title, waiting, error, again }: NothingProps) {
  // Comes before the error check, so the bones show while waiting even if an error is still held.
  if (waiting) {
    return (
      <SkeletonGroup label="Loading notes" fill={false} contentStyle={styles.bones}>
        <Bone width="100%" height={132} radius={24} soft />
        <Bone width="100%" height={132} radius={24} soft />
      </SkeletonGroup>
    );
  }
  // An error changes both parts: the title says that reading failed, and the retry button takes
  // the place of the invitation to post.
  return (
    <View style={styles.nothing}>
      <Text style={styles.title}>{error ? 'Couldn’t load what people say.' : title}</Text>
      {error ? (
        <PillButton label="Try again" onPress={again} dark />
      ) : (
        <Text style={styles.text}>Take a position and tell everyone why.</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: 12 },
  bones: { gap: 12 },
  nothing: {
    padding: 24,
    gap: 8,
    alignItems: 'center',
    borderRadius: 24,
    backgroundColor: colors.neutral,
  },
  title: {
    fontFamily: fonts.medium,
    fontSize: 16,
    lineHeight: 22,
    textAlign: 'center',
    color: colors.textHigh,
  },
  text: {
    fontFamily: fonts.regular,
    fontSize: 14,
    lineHeight: 20,
    textAlign: 'center',
    color: colors.textMid,
  },
});
