/*
 * Checks the plain functions behind a post's page: adding and removing comments, telling failures
 * apart, and putting a post into words. The endpoints are mocked, so each deletion gets the answer
 * that the test sets just before it.
 */
import { ApiError } from '../server/apiError';
import { deletePostComment } from '../server/endpoints/accounts';
import type { PostComment, PostDetail } from '../server/records/people';
import { deleteComment, sendFailure, withComment, withoutComment } from './postPage';
import { commentReplyProps, postShareText, toCard } from './postText';

jest.mock('../server/endpoints/accounts');

const comment = (id: string, more: Partial<PostComment> = {}): PostComment => ({
  id,
  postId: 'post',
  userId: 'me',
  body: id,
  createdAt: '2026-06-01T12:00:00Z',
  author: { handle: 'me' },
  ...more,
});

/**
 * The count follows the comments given, unless `post` overrides it.
 */
const detail = (comments: PostComment[] = [], post: Partial<PostDetail['post']> = {}) => ({
  post: {
    id: 'post',
    userId: 'ann-id',
    body: 'Look at this.',
    likeCount: 3,
    commentCount: comments.length,
    likedByViewer: false,
    createdAt: '2026-06-01T12:00:00Z',
    ...post,
  },
  author: { handle: 'ann' },
  comments,
});

test('comments are counted once, and the answers to one outlive it', () => {
  const [first, second] = [comment('first'), comment('second', { parentCommentId: 'first' })];
  const one = detail([first]);
  const two = withComment(one, second);
  expect(two).toMatchObject({ post: { commentCount: 2 }, comments: [first, second] });
  // The very same object comes back, so a comment added twice is neither listed nor counted again.
  expect(withComment(two, second)).toBe(two);
  const left = withoutComment(two, 'first');
  expect(left).toMatchObject({ post: { commentCount: 1 }, comments: [second] });
  expect(withoutComment(left, 'first')).toBe(left);
  // The answer still names 'first' as its parent, which is no longer among the comments.
  expect(commentReplyProps(second, left.comments, { userId: 'ann-id' })).toEqual({
    replyToUnavailable: true,
  });
});

test('a comment that is gone already counts as deleted; another failure does not', async () => {
  const remove = jest.mocked(deletePostComment);
  remove.mockRejectedValueOnce(new ApiError(404, 'NOT_FOUND', ''));
  await deleteComment('me', 'first');
  // The same status with another code doesn't prove that the comment is gone, so the error is
  // passed on.
  remove.mockRejectedValueOnce(new ApiError(404, 'HTTP_404', ''));
  await expect(deleteComment('me', 'first')).rejects.toThrow();
  // An answer that comes without an error can still be a refusal.
  remove.mockResolvedValueOnce({ deleted: false });
  await expect(deleteComment('me', 'first')).rejects.toThrow();
});

test.each([
  [new ApiError(403, 'CONSENT_REQUIRED', ''), /^Turn on Public profile/],
  [new ApiError(422, 'CONTENT_NOT_ALLOWED', 'Not these words.'), /^Not these words\.$/],
  [new Error(), /^Could not post your comment/],
])('a comment refused with %s says what to do', (error, text) => {
  expect(sendFailure(error)).toMatch(text);
});

test('a post is told and shared in its own words, or in those of its trade', () => {
  // A sale without its shares, so the first card has no size although an amount is there.
  const trade = { side: 'sell', outcome: 'Yes', venue: 'agg', amountAtomic: '150000000' } as const;
  const card = (tradeRef: PostDetail['post']['tradeRef']) =>
    toCard(detail([], { tradeRef }).post, { handle: 'ann' }, jest.fn());
  expect(card(trade)).toMatchObject({ action: 'Sold', stats: 'on Multiple venues', size: '' });
  // 150000000 millionths are 150 dollars; from 100 on, the cents are left out.
  expect(card({ ...trade, sharesAtomic: '1' })).toMatchObject({ size: '$150' });
  expect(card({ ...trade, side: 'buy', amountAtomic: '12500000' })).toMatchObject({
    size: '$12.50',
    note: 'Look at this.',
  });
  // The slash in the id has to be encoded, or it would split the link's path.
  const { post } = detail([], { body: '', id: 'a/b' });
  expect(postShareText(post)).toBe('Shared on Murn\nmurn://post/a%2Fb');
});
