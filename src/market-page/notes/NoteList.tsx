/*
 * Renders the discussion of a market: an order switch, progress and failure notices, and one card
 * for each note whose author the viewer has not blocked. The list, its order and its read time
 * come from the notes context, while likes are overlaid for each row from their own store.
 * Deleting goes through a dialog and the server before the note is dropped from the shared
 * reading, and a failure is reported through onHint. Rows are memoized, so the callbacks handed to
 * them have to keep their identity.
 */
import { type ComponentProps, memo, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { dateText } from '../../lib/dateText';
import { relAge } from '../../markets/relAge';
import { useModerationSlot } from '../../people/moderationSlot';
import { nameOf } from '../../people/personName';
import { rewardTierBadge } from '../../people/rewardTier';
import { likes, useLikes } from '../../people/useLikes';
import { showDialog } from '../../platform/dialogs';
import { shareText } from '../../platform/share';
import { isGone } from '../../server/apiError';
import { deleteMarketNote } from '../../server/endpoints/accounts';
import type { MarketNote } from '../../server/records/markets';
import { Icon } from '../../ui/Icon';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { NearRows } from '../../ui/NearRows';
import { Notice } from '../../ui/Notice';
import { colors, textStyles } from '../../ui/theme';
import { useLatest } from '../../ui/useLatest';
import { withHaptic } from '../../ui/withHaptic';
import { BusyLine } from '../BusyLine';
import { usePage } from '../page';
import { NoteCard } from './NoteCard';
import { removeNote, useNotes } from './notes';

type Props = Pick<ComponentProps<typeof NearRows>, 'gap' | 'scrollY'> & {
  onHint: (hint: string) => void;
};

export const NoteList = memo(function NoteList({ onHint, ...rows }: Props) {
  const { isBlocked } = useModerationSlot();
  const { list, sort, readAt, loading, failed, again } = useNotes();
  const confirmDelete = useNoteDeletion(onHint);
  // Stands in for a list that is still null. The empty notice below tests list itself, since a
  // failed first read also leaves notes empty and must not be shown as a market without notes. The
  // sort in the rows' key remounts them when the order changes.
  const notes = list ?? [];
  return (
    <>
      {notes.length > 1 ? <SortSwitch /> : null}
      {loading ? <BusyLine text="Loading notes" /> : null}
      <NearRows
        {...rows}
        key={sort}
        items={notes.filter(({ post }) => !isBlocked(post.userId))}
        keyOf={({ post }) => post.id}
        renderRow={(note) => <Note note={note} readAt={readAt} onDelete={confirmDelete} />}
      />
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

/**
 * Labels for the order that is in force, not for the one a tap would switch to.
 */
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

/**
 * Returns a function that is created once, by the state initializer, and so stays the same over
 * renders; a new one each time would defeat the memo on every Note. It therefore must not close
 * over props directly, and reads the viewer and onHint through latest.
 */
function useNoteDeletion(onHint: (hint: string) => void) {
  const { viewer } = usePage();
  const latest = useLatest({ userId: viewer.userId, onHint });
  const [confirmDelete] = useState(() => (postId: string) => {
    // Taken when the dialog opens, so the request uses the account that asked, even if the viewer
    // changes before the confirmation. Without a viewer no dialog appears.
    const { userId } = latest.current;
    if (!userId) return;
    const remove = async () => {
      try {
        // A note that is already gone on the server counts as deleted, so it still leaves the
        // list. Any other error is thrown on, which skips removeNote and ends in the hint.
        await deleteMarketNote(userId, postId).catch((error) => {
          if (!isGone(error)) throw error;
        });
        removeNote(postId);
      } catch {
        // Read again here because the request may have outlasted the render that supplied the
        // earlier onHint.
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
    // The id is encoded so that characters such as a slash or question mark cannot break the path
    // of the link.
    await shareText(`${body}\nmurn://post/${encodeURIComponent(id)}`);
  } catch {
    showDialog({ title: 'Could not share', message: 'Please try again.' });
  }
}

/** The trade that a note rides on. */
function positionChip({ tradeRef, createdAt }: MarketNote['post']): string | undefined {
  // A note without a trade, or whose trade names no outcome, gets no chip. With outcome Yes and
  // day Mar 4, a buy reads "Yes · Mar 4" and a sell "Sold Yes · Mar 4"; an empty day drops the
  // separator too.
  const { side, outcome } = tradeRef ?? {};
  if (!outcome) return undefined;
  const day = dateText(createdAt, 'Mar 4');
  return `${side === 'buy' ? '' : 'Sold '}${outcome}${day && ` · ${day}`}`;
}

type NoteProps = {
  note: MarketNote;
  readAt: number;
  onDelete: (postId: string) => void;
};

/**
 * Counts and the heart come from useLikes and not from the post. The same note and readAt go to
 * likes.toggle, so both work from one reading. A handler left undefined marks what the viewer may
 * not do: liking needs a signed-in viewer, and deleting needs the viewer to be the author.
 */
const Note = memo(function Note({ note, readAt, onDelete }: NoteProps) {
  const { viewer, openPost } = usePage();
  const shown = useLikes(note, readAt);
  const viewerId = viewer.userId;
  const { post, author } = note;
  const { id, userId, body, createdAt } = post;
  const open = () => openPost(id);
  return (
    <NoteCard
      name={nameOf(author, 'trader')}
      avatarUri={author?.avatarUrl ?? undefined}
      tier={rewardTierBadge(author)}
      positionChip={positionChip(post)}
      body={body}
      likes={shown.likes}
      replies={shown.replies}
      liked={shown.liked}
      likeFeedback={shown.feedback}
      age={relAge(createdAt)}
      onLike={
        viewerId ? () => void likes.toggle(viewerId, note, readAt, { queue: true }) : undefined
      }
      onReply={open}
      onPress={open}
      onShare={() => void shareNote(post)}
      onDelete={viewerId === userId ? () => onDelete(id) : undefined}
      moderation={{
        subjectType: 'post',
        subjectId: id,
        authorId: userId,
        authorName: nameOf(author, 'this account'),
        label: 'post',
      }}
    />
  );
});

const styles = StyleSheet.create({
  sort: { alignSelf: 'flex-start', flexDirection: 'row', alignItems: 'center', gap: 4 },
  sortText: { ...textStyles.captionStrong, color: colors.textMid },
});
