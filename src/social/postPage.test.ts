import { publishFollow, subscribeFollow } from '../people/feed/followChannel';
import { subscribePostCounts } from '../people/feed/postCounts';
import { ApiError } from '../server/apiError';
import type { PostComment, PostDetail } from '../server/records/people';
import { createPostPage } from './postPage';
import { commentReplyProps, postShareText, toCard } from './postText';

const comment = (id: string, more: Partial<PostComment> = {}): PostComment => ({
  id,
  postId: 'post',
  userId: 'me',
  body: id,
  createdAt: '2026-06-01T12:00:00Z',
  author: { handle: 'me' },
  ...more,
});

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

const settled = () => new Promise(setImmediate);
const cue = jest.fn();

async function open(comments: PostComment[] = []) {
  const calls = {
    getMe: jest.fn(async () => ({ userId: 'me' })),
    getPostDetail: jest.fn(async () => detail(comments)),
    getFollowing: jest.fn(async () => ({ following: [] })),
    followUser: jest.fn(async () => {}),
    unfollowUser: jest.fn(async () => {}),
    likePost: jest.fn(async () => {}),
    unlikePost: jest.fn(async () => {}),
    likeComment: jest.fn(async () => {}),
    unlikeComment: jest.fn(async () => {}),
    addPostComment: jest.fn(async () => ({ comment: comment('new') })),
    deletePostComment: jest.fn(async () => ({ deleted: true })),
    shareText: jest.fn(async () => {}),
  };
  const page = createPostPage(calls, 'post');
  const close = page.open();
  await settled();
  return { calls, page, close };
}

test('a like shows at once and tells the feeds; a reading begun before it does not undo it', async () => {
  const { calls, page, close } = await open();
  const told = jest.fn();
  const stop = subscribePostCounts(told);
  const refresh = page.refresh();
  const like = page.toggleLike(cue);
  void page.toggleLike(cue);
  expect(page.state().detail?.post).toMatchObject({ likedByViewer: true, likeCount: 4 });
  await Promise.all([refresh, like]);
  expect(page.state().detail?.post).toMatchObject({ likedByViewer: true, likeCount: 4 });
  expect(calls.likePost).toHaveBeenCalledTimes(1);
  const counts = { viewerId: 'me', postId: 'post', likes: 4, replies: 0, liked: true };
  expect(told.mock.calls).toEqual([[counts]]);
  stop();

  calls.unlikePost.mockRejectedValue(new Error());
  await page.toggleLike(cue);
  expect(page.state().detail?.post).toMatchObject({ likedByViewer: true, likeCount: 4 });
  expect(page.state().error).toBe('Could not update your like. Try again.');
  close();
});

test('a follow made on another screen holds against an older reading', async () => {
  const { calls, page, close } = await open();
  expect(page.state().following).toBe(false);
  const heard = jest.fn();
  const stop = subscribeFollow(heard);
  await page.toggleFollow();
  expect(heard).toHaveBeenCalledWith({ viewerId: 'me', targetId: 'ann-id', following: true });
  stop();

  let answer = (_: { following: [] }) => {};
  calls.getFollowing.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  publishFollow({ viewerId: 'me', targetId: 'ann-id', following: false });
  const refresh = page.refresh();
  await settled();
  publishFollow({ viewerId: 'me', targetId: 'ann-id', following: true });
  publishFollow({ viewerId: 'somebody', targetId: 'ann-id', following: false });
  answer({ following: [] });
  await refresh;
  expect(page.state().following).toBe(true);

  calls.unfollowUser.mockRejectedValue(new Error());
  await page.toggleFollow();
  expect(page.state()).toMatchObject({
    following: true,
    error: 'Could not update your follow. Try again.',
  });
  close();
});

test('a comment answers its target, and a failure says what to do', async () => {
  const first = comment('first');
  const { calls, page, close } = await open([first]);
  page.beginReply(first);
  for (const [error, text] of [
    [new ApiError(403, 'CONSENT_REQUIRED', ''), /^Turn on Public profile/],
    [new ApiError(422, 'CONTENT_NOT_ALLOWED', 'Not these words.'), /^Not these words\.$/],
    [new Error(), /^Could not post your comment/],
  ] as const) {
    calls.addPostComment.mockRejectedValueOnce(error);
    expect(await page.send(' Hi ')).toBe(false);
    expect(page.state().sendError).toMatch(text);
  }
  const sending = page.send(' Hi ');
  expect(page.canDelete(first)).toBe(false);
  expect(await sending).toBe(true);
  expect(calls.addPostComment).toHaveBeenLastCalledWith('me', 'post', 'Hi', 'first');
  expect(page.state()).toMatchObject({ replyTo: null, detail: { post: { commentCount: 2 } } });
  close();
});

test('a comment tried again stands once, though a refresh has brought it already', async () => {
  const { calls, page, close } = await open([comment('new')]);
  const before = page.state().detail?.post.commentCount;
  expect(await page.send('Hi')).toBe(true);
  expect(calls.addPostComment).toHaveBeenCalledTimes(1);
  expect(page.state().detail).toMatchObject({
    post: { commentCount: before },
    comments: [{ id: 'new' }],
  });
  close();
});

test('a comment that is gone already counts as deleted; another failure keeps it', async () => {
  const [first, second] = [comment('first'), comment('second', { parentCommentId: 'first' })];
  const { calls, page, close } = await open([first, second]);
  calls.deletePostComment.mockRejectedValueOnce(new ApiError(404, 'HTTP_404', ''));
  await page.removeComment(first);
  expect(page.state().detail?.comments).toHaveLength(2);
  expect(page.state().error).toBe('Could not delete your comment. Try again.');

  page.beginReply(first);
  calls.deletePostComment.mockRejectedValueOnce(new ApiError(404, 'NOT_FOUND', ''));
  await page.removeComment(first);
  expect(page.state()).toMatchObject({ replyTo: null, error: null, deleting: new Set() });
  expect(page.state().detail?.comments).toEqual([second]);
  expect(commentReplyProps(second, [second], { userId: 'ann-id' })).toEqual({
    replyToUnavailable: true,
  });
  close();
});

test('a post is told and shared in its own words, or in those of its trade', () => {
  const trade = { side: 'sell', outcome: 'Yes', venue: 'agg', amountAtomic: '150000000' } as const;
  const card = (tradeRef: PostDetail['post']['tradeRef']) =>
    toCard(detail([], { tradeRef }).post, { handle: 'ann' }, jest.fn());
  expect(card(trade)).toMatchObject({ action: 'Sold', stats: 'on Multiple venues', size: '' });
  expect(card({ ...trade, sharesAtomic: '1' })).toMatchObject({ size: '$150' });
  expect(card({ ...trade, side: 'buy', amountAtomic: '12500000' })).toMatchObject({
    size: '$12.50',
    note: 'Look at this.',
  });
  const { post } = detail([], { body: '', id: 'a/b' });
  expect(postShareText(post)).toBe('Shared on Murn\nmurn://post/a%2Fb');
});
