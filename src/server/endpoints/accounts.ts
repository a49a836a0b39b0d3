import { get, post, put, remove } from '../calls';
import { path } from '../path';
import type {
  ContentReport,
  FeedItem,
  FollowStats,
  LeaderboardEntry,
  MeAccount,
  NotificationRow,
  OwnProfile,
  Person,
  PostComment,
  PostDetail,
  ProfileFields,
  PublicProfile,
  Referral,
  SuggestedFollow,
  TradePost,
  TradePostSummary,
} from '../records/people';
import type { RequestOptions } from '../request';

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

export const getMe = (options?: RequestOptions) => get<MeAccount>(path`/api/me`, options);
export const checkHandle = (handle: string) =>
  get<{ available: boolean; reason?: string }>(path`/api/handles/${handle}/availability`);

export const getProfile = (userId: string) => get<OwnProfile>(path`/api/users/${userId}/profile`);
export const getFullProfile = (userId: string, options?: RequestOptions) =>
  get<OwnProfile>(path`/api/users/${userId}/profile`, options);
export const updateProfile = (userId: string, fields: ProfileFields, options?: RequestOptions) =>
  put<OwnProfile>(path`/api/users/${userId}/profile`, fields, options);
export const setProfileVisibility = (
  userId: string,
  publicVisibility: boolean,
  options?: RequestOptions,
) => put<OwnProfile>(path`/api/users/${userId}/profile`, { publicVisibility }, options);

export const getPublicProfile = (handle: string) =>
  get<PublicProfile>(path`/api/profiles/${handle}`);
export const getPublicProfileById = (userId: string) =>
  get<PublicProfile>(path`/api/profiles/by-id/${userId}`);
export const searchUsers = (query: string, limit = 20) =>
  get<{ users: Person[] }>(path`/api/profiles/search${{ q: query, limit }}`);
export const getProfileActivity = (handle: string, limit = 20, before?: string | null) =>
  get<{ items: FeedItem[] }>(path`/api/profiles/${handle}/activity${{ limit, before }}`);
export const getProfileFollowers = (handle: string) =>
  get<{ followers: Person[]; hasMore: boolean }>(path`/api/profiles/${handle}/followers`);

const followListeners = new Set<() => void>();

export function subscribeFollowChanges(listener: () => void): () => void {
  followListeners.add(listener);
  return () => void followListeners.delete(listener);
}

async function tellFollowChange(change: Promise<unknown>): Promise<unknown> {
  const reply = await change;
  for (const listener of [...followListeners]) {
    try {
      listener();
    } catch {
      // The follow is made, whatever a listener makes of it.
    }
  }
  return reply;
}

export const followUser = (userId: string, targetUserId: string) =>
  tellFollowChange(put(path`/api/users/${userId}/following/${targetUserId}`));
export const unfollowUser = (userId: string, targetUserId: string) =>
  tellFollowChange(remove(path`/api/users/${userId}/following/${targetUserId}`));
export const getFollowing = (userId: string) =>
  get<{ following: Person[] }>(path`/api/users/${userId}/following`);
export const getFollowStats = (userId: string, window = '30d') =>
  get<FollowStats>(path`/api/users/${userId}/follow-stats${{ window }}`);
export const getSuggestedFollows = (userId: string, limit = 10) =>
  get<{ suggestions: SuggestedFollow[] }>(path`/api/users/${userId}/suggested-follows${{ limit }}`);

export const getFeed = (userId: string, limit = 20, before?: string | null) =>
  get<{ items: FeedItem[] }>(path`/api/users/${userId}/feed${{ limit, before }}`);
export const getGlobalFeed = (limit = 20) =>
  get<{ items: FeedItem[] }>(path`/api/feed/global${{ limit }}`);

export const getPostDetail = (postId: string) => get<PostDetail>(path`/api/posts/${postId}`);
export const addPostComment = (
  userId: string,
  postId: string,
  body: string,
  parentCommentId?: string | null,
) =>
  post<{ comment: PostComment }>(path`/api/users/${userId}/posts/${postId}/comments`, {
    body,
    parentCommentId: parentCommentId || undefined,
  });
export const deletePostComment = (userId: string, commentId: string) =>
  remove<{ deleted: boolean }>(path`/api/users/${userId}/comments/${commentId}`);
export const likePost = (userId: string, postId: string) =>
  put(path`/api/users/${userId}/likes/${postId}`);
export const unlikePost = (userId: string, postId: string) =>
  remove(path`/api/users/${userId}/likes/${postId}`);
export const likeComment = (userId: string, commentId: string) =>
  put(path`/api/users/${userId}/comments/${commentId}/like`);
export const unlikeComment = (userId: string, commentId: string) =>
  remove(path`/api/users/${userId}/comments/${commentId}/like`);

export const getTradePosts = (userId: string, orderIds: readonly string[]) =>
  get<{ posts: Record<string, TradePostSummary> }>(
    path`/api/users/${userId}/trade-posts${{ orders: orderIds }}`,
  );
export const ensureTradePost = (userId: string, orderId: string, body?: string) =>
  put<{ post: TradePost }>(
    path`/api/users/${userId}/orders/${orderId}/trade-post`,
    body ? { body } : undefined,
  );
export const ensureFeedTradePost = (traderUserId: string, orderId: string) =>
  put<{ post: TradePost }>(path`/api/trades/${traderUserId}/${orderId}/post`);
export const editMarketNote = (userId: string, postId: string, body: string) =>
  put(path`/api/users/${userId}/posts/${postId}/note`, { body });
export const deleteMarketNote = (userId: string, postId: string) =>
  remove(path`/api/users/${userId}/posts/${postId}/note`);

export const getBlockedUsers = (userId: string) =>
  get<{ blocks: unknown }>(path`/api/users/${userId}/blocks`);
export const blockUser = (userId: string, targetUserId: string) =>
  put<{ blocked: boolean }>(path`/api/users/${userId}/blocks/${targetUserId}`);
export const unblockUser = (userId: string, targetUserId: string) =>
  remove<{ blocked: boolean }>(path`/api/users/${userId}/blocks/${targetUserId}`);
export const reportContent = (userId: string, report: ContentReport) =>
  post<{ reportId: string; status: string }>(path`/api/users/${userId}/reports`, report);

export const getNotifications = (userId: string, limit = 50) =>
  get<{ notifications: NotificationRow[] }>(path`/api/users/${userId}/notifications${{ limit }}`);

export const applyReferral = (userId: string, code: string) =>
  post(path`/api/users/${userId}/referral/apply`, { code });
export const getReferralCode = (userId: string) =>
  get<{ code: string }>(path`/api/users/${userId}/referral-code`);
export const setReferralCode = (userId: string, code: string) =>
  put<{ code: string }>(path`/api/users/${userId}/referral-code`, { code });
export const getReferrals = (userId: string) =>
  get<{ referrals: Referral[] }>(path`/api/users/${userId}/referrals`);
export const getReferralStatus = (userId: string) =>
  get(path`/api/users/${userId}/referral/status`);

export const getLeaderboard = (window = '7d', { preview = false }: { preview?: boolean } = {}) =>
  get<{
    entries: LeaderboardEntry[];
    viewer?: LeaderboardEntry | null;
    viewerJoined: boolean;
    timeframe?: string;
    total?: number;
  }>(path`/api/leaderboard${{ window, preview: preview ? 1 : undefined }}`);
export const joinLeaderboard = (options?: RequestOptions) =>
  put<{ joined: boolean }>(path`/api/leaderboard/membership`, undefined, options);
export const leaveLeaderboard = (options?: RequestOptions) =>
  remove<{ joined: boolean }>(path`/api/leaderboard/membership`, undefined, options);

export const getAccountDeletion = (userId: string) =>
  get(path`/api/users/${userId}/account-deletion`, { timeoutMs: 30_000 });
export const deleteAccount = (
  userId: string,
  forfeitAtomic: string,
  appleAuthorizationCode?: string | null,
) =>
  post(
    path`/api/users/${userId}/account-deletion`,
    {
      confirm: 'DELETE',
      forfeitAtomic,
      appleAuthorizationCode: appleAuthorizationCode || undefined,
    },
    { timeoutMs: 45_000 },
  );

export const registerPushToken = (userId: string, token: string, platform: string) =>
  post(path`/api/users/${userId}/push-tokens`, { token, platform });
export const unregisterPushToken = (userId: string, token: string) =>
  remove(path`/api/users/${userId}/push-tokens`, { token });
