/*
 * Draws one post as a card by merging its text, its market and its like state into the single
 * object the card takes. Presses go back out by three ways: likes, sharing and following to the
 * page object, replies to the caller, and the author or the market to the router.
 */
import { router } from 'expo-router';
import { profileOpener } from '../people/feed/profileOpener';
import { TradePost } from '../people/feed/TradePost';
import { useLikes } from '../people/useLikes';
import type { PostDetail } from '../server/records/people';
import { authorName, toCard } from './postText';
import { usePostMarket } from './usePostMarket';
import type { PostPage } from './usePostPage';

type Props = { page: PostPage; detail: PostDetail; onReply: (comment: null) => void };

const openMarket = (id: string) => router.push({ pathname: '/market/[id]', params: { id } });

export function PostCard({ page, detail, onReply }: Props) {
  // A strict false in following is what gives the card its follow press, so null and true both
  // leave it out.
  const { viewerId, following, readAt } = page;
  const { post, author } = detail;
  const { id, userId, tradeRef } = post;
  // A post without a trade passes undefined here, because a hook has to run on each render and
  // cannot be skipped.
  const market = usePostMarket(tradeRef?.venueMarketId);
  const { liked, likes, replies, feedback } = useLikes({ post }, readAt);
  return (
    <TradePost
      post={{
        ...toCard(post, author, openMarket, market),
        liked,
        likes,
        replies,
        likeFeedback: feedback,
        onLike: () => page.toggleLike({ post }),
        // Null means the reply is to the post itself and not to one of its comments.
        onReply: () => onReply(null),
        onShare: () => page.sharePost(),
        onFollow: following === false ? page.toggleFollow : undefined,
        onOpenAuthor: profileOpener(router, { userId, handle: author?.handle }, viewerId),
      }}
      moderation={{
        subjectType: 'post',
        subjectId: id,
        authorId: userId,
        authorName: authorName(author),
        label: 'post',
      }}
    />
  );
}
