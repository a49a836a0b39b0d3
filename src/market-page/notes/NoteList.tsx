import { memo, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { relAge } from '../../markets/relAge';
import { rewardTierBadge } from '../../people/rewardTier';
import { showDialog } from '../../platform/dialogs';
import { shareText } from '../../platform/share';
import { deleteMarketNote, likePost, unlikePost } from '../../server/endpoints/accounts';
import type { MarketNote } from '../../server/records/markets';
import { Icon } from '../../ui/Icon';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { Notice } from '../../ui/Notice';
import { colors, textStyles } from '../../ui/theme';
import { useLatest } from '../../ui/useLatest';
import { type LikeFeedbackEvent, useLikeFeedback } from '../../ui/useLikeFeedback';
import { withHaptic } from '../../ui/withHaptic';
import { BusyLine } from '../BusyLine';
import { usePage } from '../page';
import { NoteCard } from './NoteCard';
import { createNoteLikes, withLike } from './noteLikes';
import { useNotes } from './notes';

type Props = { onHint: (hint: string) => void };

export const NoteList = memo(function NoteList({ onHint }: Props) {
  const { list, loading, failed, again } = useNotes();
  const { events, toggleLike } = useNoteLikes();
  const confirmDelete = useNoteDeletion(onHint);
  const notes = list ?? [];
  return (
    <>
      {notes.length > 1 ? <SortSwitch /> : null}
      {loading ? <BusyLine text="Loading notes" /> : null}
      {notes.map((note) => (
        <Note
          key={note.post.id}
          note={note}
          likeFeedback={events[note.post.id]}
          onLike={toggleLike}
          onDelete={confirmDelete}
        />
      ))}
      {failed && !list ? (
        <Notice
          urgent
          title="Couldn’t load what people say."
          action={{ label: 'Try again', onPress: again }}
        />
      ) : null}
      {list?.length === 0 && !loading ? (
        <Notice title="No notes yet" text="Take a position and tell everyone why." />
      ) : null}
    </>
  );
});

const SORTS = { liked: 'Most liked', newest: 'Newest' };

function SortSwitch() {
  const { sort, setSort } = useNotes();
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityHint="Changes the order"
      hitSlop={12}
      onPress={withHaptic(() => setSort(sort === 'liked' ? 'newest' : 'liked'))}
      style={styles.sort}
    >
      <Icon source={murnAssets.mIconArrowUp} size={14} color={colors.textMid} />
      <Text style={styles.sortText}>{SORTS[sort]}</Text>
    </InteractionPressable>
  );
}

function useNoteLikes() {
  const { id, viewer } = usePage();
  const { userId } = viewer;
  const { list, change } = useNotes();
  const { events, emit } = useLikeFeedback(`${userId}:${id}`);
  const latest = useLatest({ userId, list, change, emit });
  const [actions] = useState(() => {
    const likes = createNoteLikes({
      async send(postId, liked) {
        const { userId: liker } = latest.current;
        if (!liker) throw new Error('Nobody is signed in.');
        await (liked ? likePost : unlikePost)(liker, postId);
      },
      undo(postId, liked) {
        latest.current.emit(postId, 'rollback');
        latest.current.change((notes) => withLike(notes, postId, liked));
      },
    });
    return {
      toggleLike(postId: string) {
        const now = latest.current;
        const note = now.list?.find(({ post }) => post.id === postId);
        if (!now.userId || !note) return;
        const liked = !note.post.likedByViewer;
        now.emit(postId, liked ? 'like' : 'unlike');
        now.change((notes) => withLike(notes, postId, liked));
        likes.like(postId, liked);
      },
    };
  });
  return { events, ...actions };
}

function useNoteDeletion(onHint: (hint: string) => void) {
  const { viewer } = usePage();
  const { change } = useNotes();
  const latest = useLatest({ userId: viewer.userId, change, onHint });
  const [confirmDelete] = useState(() => (postId: string) => {
    const { userId } = latest.current;
    if (!userId) return;
    const remove = async () => {
      try {
        await deleteMarketNote(userId, postId);
        latest.current.change((notes) => notes.filter(({ post }) => post.id !== postId));
      } catch {
        latest.current.onHint('Could not delete your note. Try again.');
      }
    };
    showDialog({
      title: 'Delete your note?',
      message: 'It is removed from this market. Likes and replies on your position stay.',
      buttons: [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Delete', style: 'destructive', onPress: () => void remove() },
      ],
    });
  });
  return confirmDelete;
}

async function shareNote({ id, body }: MarketNote['post']) {
  try {
    await shareText(`${body}\nmurn://post/${encodeURIComponent(id)}`);
  } catch {
    showDialog({ title: 'Could not share', message: 'Please try again.' });
  }
}

/** The trade that a note rides on. */
function positionChip({ tradeRef, createdAt }: MarketNote['post']): string | undefined {
  const { side, outcome } = tradeRef ?? {};
  if (!outcome) return undefined;
  const at = new Date(createdAt);
  const day = Number.isNaN(at.getTime())
    ? ''
    : ` · ${at.toLocaleDateString(undefined, { month: 'short', day: 'numeric' })}`;
  return `${side === 'buy' ? '' : 'Sold '}${outcome}${day}`;
}

type NoteProps = {
  note: MarketNote;
  likeFeedback?: LikeFeedbackEvent;
  onLike: (postId: string) => void;
  onDelete: (postId: string) => void;
};

const Note = memo(function Note({ note, likeFeedback, onLike, onDelete }: NoteProps) {
  const { viewer, openPost } = usePage();
  const { post, author } = note;
  const { id, userId, body, likeCount, commentCount, likedByViewer, createdAt } = post;
  const name = author?.handle || author?.displayName;
  const open = () => openPost(id);
  return (
    <NoteCard
      name={name || 'trader'}
      avatarUri={author?.avatarUrl ?? undefined}
      tier={rewardTierBadge(author)}
      positionChip={positionChip(post)}
      body={body}
      likes={likeCount}
      replies={commentCount}
      liked={likedByViewer}
      likeFeedback={likeFeedback}
      age={relAge(createdAt)}
      onLike={viewer.userId ? () => onLike(id) : undefined}
      onReply={open}
      onPress={open}
      onShare={() => void shareNote(post)}
      onDelete={viewer.userId === userId ? () => onDelete(id) : undefined}
      moderation={{
        subjectType: 'post',
        subjectId: id,
        authorId: userId,
        authorName: name || 'this account',
        label: 'post',
      }}
    />
  );
});

const styles = StyleSheet.create({
  sort: { alignSelf: 'flex-start', flexDirection: 'row', alignItems: 'center', gap: 4 },
  sortText: { ...textStyles.captionStrong, color: colors.textMid },
});
