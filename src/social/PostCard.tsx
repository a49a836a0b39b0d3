import { router } from 'expo-router';
import { profileOpener } from '../people/feed/profileOpener';
import { TradePost } from '../people/feed/TradePost';
import type { PostComment, PostDetail } from '../server/records/people';
import type { LikeFeedbackEvents } from '../ui/useLikeFeedback';
import type { PostPage } from './postPage';
import type { LikeCue, PostPageState } from './postState';
import { authorName, toCard } from './postText';
import { usePostMarket } from './usePostMarket';

/** What the cards of a post's page share. */
export type PostCardProps = {
  page: PostPage;
  state: PostPageState;
  detail: PostDetail;
  events: LikeFeedbackEvents;
  cue: LikeCue;
  reply: (comment: PostComment | null) => void;
};

const openMarket = (id: string) => router.push({ pathname: '/market/[id]', params: { id } });

export function PostCard({ page, state, detail, events, cue, reply }: PostCardProps) {
  const { viewerId, following } = state;
  const { post, author } = detail;
  const { id, userId, tradeRef } = post;
  const market = usePostMarket(tradeRef?.venueMarketId);
  return (
    <TradePost
      post={{
        ...toCard(post, author, openMarket, market),
        liked: post.likedByViewer,
        likeFeedback: events[`post:${id}`],
        onLike: () => page.toggleLike(cue),
        onReply: () => reply(null),
        onShare: () => page.share(),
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
