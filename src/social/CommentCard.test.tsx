import { fireEvent, render, screen } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { Text } from 'react-native';
import {
  type ModerationSlot,
  ModerationSlotProvider,
  type ModerationTarget,
} from '../people/moderationSlot';
import { CommentCard } from './CommentCard';

jest.mock('../ui/useReduceMotion', () => ({ useReduceMotion: () => true }));

const Menu = () => <Text>•••</Text>;

const target = (authorId: string): ModerationTarget => ({
  subjectType: 'comment',
  subjectId: '1',
  authorId,
  authorName: authorId,
  label: 'comment',
});
const slot: ModerationSlot = {
  Menu,
  isBlocked: (authorId) => authorId === 'troll',
};
const show = (card: ReactElement) =>
  render(card, {
    wrapper: ({ children }) => (
      <ModerationSlotProvider value={slot}>{children}</ModerationSlotProvider>
    ),
  });

test('nothing of a blocked author', () => {
  show(<CommentCard body="a comment" moderation={target('troll')} />);
  expect(screen.toJSON()).toBeNull();
});

test.each([
  [{ replyTo: 'ana', replyToAuthorId: 'ana' }, 'Replying to ana', 'Delete reply'],
  [{ replyTo: 'ana', replyToPost: true }, 'Replying to ana', 'Delete comment'],
  [
    { replyTo: 'ana', replyToUnavailable: true },
    'Replying to an unavailable comment',
    'Delete reply',
  ],
  [
    { replyTo: 't', replyToAuthorId: 'troll' },
    'Replying to an unavailable comment',
    'Delete reply',
  ],
  [{ replyTo: 't', replyToAuthorId: 'troll', replyToPost: true }, null, 'Delete comment'],
])('%j', (reply, line, deleteLabel) => {
  show(<CommentCard body="me too" {...reply} onDelete={jest.fn()} moderation={target('me')} />);
  expect(screen.queryByText(/^Replying/)?.props.children ?? null).toBe(line);
  expect(screen.getByLabelText(deleteLabel)).toBeTruthy();
  expect(screen.queryByText('•••')).toBeNull();
});

test('a comment that is being deleted takes no more presses', () => {
  const onAct = jest.fn();
  const card = (
    <CommentCard
      body="b"
      onLike={onAct}
      onReply={onAct}
      onDelete={onAct}
      deleting
      moderation={target('me')}
    />
  );
  show(card);
  for (const label of ['Like', '0 comments', 'Delete comment']) {
    fireEvent.press(screen.getByLabelText(label));
  }
  expect(onAct).not.toHaveBeenCalled();
});
