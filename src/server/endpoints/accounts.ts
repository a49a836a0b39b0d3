/*
 * Holds the calls for people and their accounts: profiles, follows, feeds, posts, blocks,
 * referrals, the leaderboard, deletion and push tokens. A typical function builds its address with
 * the path tag, which escapes the values put into it, and hands it to a sender together with the
 * reader for the reply. Following, unfollowing and blocking also pass through tellFollowChange,
 * which tells the subscribed listeners before the caller gets the reply. Calls that make something
 * new take a draft, whose key marks a repeated try as the same one.
 */
import { safely } from '../../lib/listeners';
import { asSent, orEmpty } from '../../lib/reader';
import { create, get, post, put, quietly, remove } from '../calls';
import { type Draft, newDraft } from '../draft';
import { path } from '../path';
import {
  type ContentReport,
  type ProfileFields,
  readBlock,
  readBlocks,
  readDeletion,
  readFeed,
  readFollowersReply,
  readFollowingReply,
  readFollowStats,
  readHandleCheck,
  readLeaderboard,
  readMadeComment,
  readMadePost,
  readMe,
  readNotifications,
  readOwnProfile,
  readPersonName,
  readPostDetail,
  readPublicProfile,
  readReferralCode,
  readReferrals,
  readReport,
  readSavedProfile,
  readSuggestions,
  readTradePostsReply,
  readUsers,
} from '../records/people';
import type { RequestOptions } from '../request';

/**
 * The const assertion keeps the exact words in the type, so a union of topics can be derived from
 * this list.
 */
export const TOPICS = [
  'sports',
  'politics',
  'news',
  'memes',
  'crypto',
  'economy',
  'entertainment',
  'science',
] as const;

export const getMe = (options?: RequestOptions) => get(path`/api/me`, readMe, options);
export const checkHandle = (handle: string) =>
  get(path`/api/handles/${handle}/availability`, readHandleCheck);

export const getProfile = (userId: string) =>
  get(path`/api/users/${userId}/profile`, readOwnProfile);
/**
 * Reads the same profile as getProfile, for callers that need to pass options.
 */
export const getFullProfile = (userId: string, options?: RequestOptions) =>
  get(path`/api/users/${userId}/profile`, readOwnProfile, options);
export const updateProfile = (userId: string, fields: ProfileFields, options?: RequestOptions) =>
  put(path`/api/users/${userId}/profile`, readSavedProfile, fields, options);
/**
 * Uses the same address as updateProfile, with visibility as the one field in the body.
 */
export const setProfileVisibility = (
  userId: string,
  publicVisibility: boolean,
  options?: RequestOptions,
) => put(path`/api/users/${userId}/profile`, readSavedProfile, { publicVisibility }, options);

export const getPublicProfile = (handle: string) =>
  get(path`/api/profiles/${handle}`, readPublicProfile);
export const getPublicProfileById = (userId: string) =>
  get(path`/api/profiles/by-id/${userId}`, readPersonName);
/**
 * A reply without its users list reads as nobody found, not as a failure.
 */
export const searchUsers = (query: string, limit = 20) =>
  get(path`/api/profiles/search${{ q: query, limit }}`, orEmpty('users', readUsers));
/**
 * An empty or missing before becomes null, which leaves it out of the query and so asks for the
 * first page.
 */
export const getProfileActivity = (handle: string, limit = 20, before?: string | null) =>
  get(path`/api/profiles/${handle}/activity${{ limit, before: before || null }}`, readFeed);
export const getProfileFollowers = (handle: string) =>
  get(path`/api/profiles/${handle}/followers`, readFollowersReply);

/**
 * Shared by the whole app. A function subscribed twice is held once, and either of its removers
 * ends it for both.
 */
const followListeners = new Set<() => void>();

export function subscribeFollowChanges(listener: () => void): () => void {
  followListeners.add(listener);
  // The void drops the boolean that delete returns, so the remover gives nothing back.
  return () => void followListeners.delete(listener);
}

/**
 * Takes a change that is already under way. If it fails, the await throws and no listener hears of
 * it.
 */
async function tellFollowChange<T>(change: Promise<T>): Promise<T> {
  const reply = await change;
  // Goes through a copy, since a listener may subscribe or leave while it is told; one removed
  // midway is still told this time. The wrapper keeps a listener that throws from stopping the
  // others or failing a change that was made.
  for (const listener of [...followListeners]) safely(listener)();
  return reply;
}

export const followUser = (userId: string, targetUserId: string) =>
  tellFollowChange(put(path`/api/users/${userId}/following/${targetUserId}`, asSent));
export const unfollowUser = (userId: string, targetUserId: string) =>
  tellFollowChange(remove(path`/api/users/${userId}/following/${targetUserId}`, asSent));
export const getFollowing = (userId: string) =>
  get(path`/api/users/${userId}/following`, readFollowingReply);
export const getFollowStats = (userId: string, window = '30d') =>
  get(path`/api/users/${userId}/follow-stats${{ window }}`, readFollowStats);
export const getSuggestedFollows = (userId: string, limit = 10) =>
  get(path`/api/users/${userId}/suggested-follows${{ limit }}`, readSuggestions);

/**
 * Pages backwards in time: pass a time as before to get what is older, such as
 * '2026-01-01T00:00:00Z', which is sent escaped.
 */
export const getFeed = (userId: string, limit = 20, before?: string | null) =>
  get(path`/api/users/${userId}/feed${{ limit, before: before || null }}`, readFeed);
export const getGlobalFeed = (limit = 20) => get(path`/api/feed/global${{ limit }}`, readFeed);

export const getPostDetail = (postId: string) => get(path`/api/posts/${postId}`, readPostDetail);
/**
 * The default draft is made anew on each call. To try a failed comment again without making it
 * twice, the caller must keep the draft and pass it both times. An empty parentCommentId becomes
 * undefined, which JSON leaves out of the body.
 */
export const addPostComment = (
  userId: string,
  postId: string,
  body: string,
  parentCommentId?: string | null,
  draft: Draft = newDraft(),
) =>
  create(
    path`/api/users/${userId}/posts/${postId}/comments`,
    readMadeComment,
    { body, parentCommentId: parentCommentId || undefined },
    draft,
  );
export const deletePostComment = (userId: string, commentId: string) =>
  remove(path`/api/users/${userId}/comments/${commentId}`, readDeletion);
/**
 * A like has an address of its own, so PUT sets it and DELETE takes it away, without a body and
 * without a draft.
 */
export const likePost = (userId: string, postId: string) =>
  quietly.put(path`/api/users/${userId}/likes/${postId}`, asSent);
export const unlikePost = (userId: string, postId: string) =>
  quietly.remove(path`/api/users/${userId}/likes/${postId}`, asSent);
export const likeComment = (userId: string, commentId: string) =>
  quietly.put(path`/api/users/${userId}/comments/${commentId}/like`, asSent);
export const unlikeComment = (userId: string, commentId: string) =>
  quietly.remove(path`/api/users/${userId}/comments/${commentId}/like`, asSent);

/**
 * The ids travel in one value: ['a/b', 'c'] is sent as orders=a%2Fb,c.
 */
export const getTradePosts = (userId: string, orderIds: readonly string[]) =>
  get(path`/api/users/${userId}/trade-posts${{ orders: orderIds }}`, readTradePostsReply);
/**
 * Empty text sends no body at all, not a body with empty text in it.
 */
export const ensureTradePost = (userId: string, orderId: string, body?: string) =>
  put(
    path`/api/users/${userId}/orders/${orderId}/trade-post`,
    readMadePost,
    body ? { body } : undefined,
  );
/**
 * The address starts from the trader whose order it is and doesn't name the person asking.
 */
export const ensureFeedTradePost = (traderUserId: string, orderId: string) =>
  quietly.put(path`/api/trades/${traderUserId}/${orderId}/post`, readMadePost);
export const editMarketNote = (userId: string, postId: string, body: string) =>
  put(path`/api/users/${userId}/posts/${postId}/note`, asSent, { body });
export const deleteMarketNote = (userId: string, postId: string) =>
  remove(path`/api/users/${userId}/posts/${postId}/note`, asSent);

export const getBlockedUsers = (userId: string) =>
  get(path`/api/users/${userId}/blocks`, readBlocks);
/** Ends what follows there were between the two. */
export const blockUser = (userId: string, targetUserId: string) =>
  tellFollowChange(put(path`/api/users/${userId}/blocks/${targetUserId}`, readBlock));
/**
 * Tells no follow listeners, unlike blocking: lifting a block doesn't bring back the follows that
 * it ended.
 */
export const unblockUser = (userId: string, targetUserId: string) =>
  remove(path`/api/users/${userId}/blocks/${targetUserId}`, readBlock);
/**
 * As with comments, a second try of the same report needs the first one's draft.
 */
export const reportContent = (userId: string, report: ContentReport, draft: Draft = newDraft()) =>
  quietly.create(path`/api/users/${userId}/reports`, readReport, report, draft);

export const getNotifications = (userId: string, limit = 50) =>
  get(path`/api/users/${userId}/notifications${{ limit }}`, readNotifications);

/**
 * The draft's key is what ties a repeated try to the first; without one passed in, each call
 * counts as new.
 */
export const applyReferral = (userId: string, code: string, draft: Draft = newDraft()) =>
  create(path`/api/users/${userId}/referral/apply`, asSent, { code }, draft);
export const getReferralCode = (userId: string) =>
  get(path`/api/users/${userId}/referral-code`, readReferralCode);
/**
 * The reply is read as in getReferralCode, so the caller gets the code from the server's answer
 * and not from its own input.
 */
export const setReferralCode = (userId: string, code: string) =>
  put(path`/api/users/${userId}/referral-code`, readReferralCode, { code });
export const getReferrals = (userId: string) =>
  get(path`/api/users/${userId}/referrals`, readReferrals);
export const getReferralStatus = (userId: string) =>
  get(path`/api/users/${userId}/referral/status`, asSent);

/**
 * Preview is sent as preview=1 or left out, so false, null and no settings all give the same
 * address.
 */
export const getLeaderboard = (window = '7d', settings?: { preview?: boolean } | null) =>
  get(
    path`/api/leaderboard${{ window, preview: settings?.preview ? 1 : undefined }}`,
    readLeaderboard,
  );
/**
 * The undefined fills the place of the body, so that options aren't sent as one.
 */
export const joinLeaderboard = (options?: RequestOptions) =>
  put(path`/api/leaderboard/membership`, asSent, undefined, options);
export const leaveLeaderboard = (options?: RequestOptions) =>
  remove(path`/api/leaderboard/membership`, asSent, undefined, options);

/**
 * Sets its own limit of 30 seconds; the deletion itself is given 45.
 */
export const getAccountDeletion = (userId: string) =>
  get(path`/api/users/${userId}/account-deletion`, asSent, { timeoutMs: 30_000 });
/**
 * The word of confirmation is added here, so calling this function is the confirmation: ask the
 * person first. The forfeited amount stays a string and is passed on as it came, without rounding.
 * An empty Apple code is left out of the body.
 */
export const deleteAccount = (
  userId: string,
  forfeitAtomic: string,
  appleAuthorizationCode?: string | null,
) =>
  post(
    path`/api/users/${userId}/account-deletion`,
    asSent,
    {
      confirm: 'DELETE',
      forfeitAtomic,
      appleAuthorizationCode: appleAuthorizationCode || undefined,
    },
    { timeoutMs: 45_000 },
  );

export const registerPushToken = (userId: string, token: string, platform: string) =>
  post(path`/api/users/${userId}/push-tokens`, asSent, { token, platform });
/**
 * The token goes in the body of the DELETE and not in the address, as it does when it is
 * registered.
 */
export const unregisterPushToken = (userId: string, token: string) =>
  quietly.remove(path`/api/users/${userId}/push-tokens`, asSent, { token });
