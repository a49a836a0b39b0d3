import { StyleSheet, View } from 'react-native';
import { relAge } from '../markets/relAge';
import { ActivityCardSkeleton } from '../people/feed/ActivityCard';
import { feedAuthorId, feedMarketId, withoutHidden } from '../people/feed/feedItems';
import type { FeedItem } from '../server/records/people';
import { FadeInOver } from '../ui/FadeInOver';
import { Notice } from '../ui/Notice';
import { isFollowed, viewerOf } from './communityState';
import type { Community } from './createCommunity';
import { FeedRow } from './FeedRow';
import { feedKey, feedSocialKey } from './feedModel';
import { Loading } from './Loading';
import { useCommunityState } from './useCommunityState';
import type { FeedTools } from './useFeedTools';

type Props = {
  community: Community;
  rows: readonly FeedItem[];
  tools: FeedTools;
  empty: { title: string; text: string };
  /** When its skeleton was first shown. */
  loadingSince: number | null;
};

export function Feed({ community, rows, tools, empty, loadingSince }: Props) {
  const { actions, events, embeds } = tools;
  const social = useCommunityState(community, 'social');
  const liking = useCommunityState(community, 'liking');
  const followed = useCommunityState(community, 'followed');
  const follows = useCommunityState(community, 'follows');
  const viewerId = viewerOf({ account: useCommunityState(community, 'account') });
  const isFollowable = (userId: string) =>
    viewerId !== null &&
    userId !== viewerId &&
    followed.value !== null &&
    !isFollowed({ followed, follows }, userId);
  const shown = withoutHidden(rows);
  return (
    <FadeInOver fill={false} loadingSince={loadingSince} renderUnder={() => <FeedBones />}>
      <View style={styles.rows}>
        {shown.length === 0 ? <Notice {...empty} /> : null}
        {shown.map((item) => {
          const key = feedSocialKey(item);
          return (
            <FeedRow
              key={feedKey(item)}
              item={item}
              market={embeds.get(feedMarketId(item) ?? '')}
              social={social.get(key)}
              likeBusy={liking.has(key)}
              likeEvent={events[key]}
              age={relAge(item.at)}
              viewerId={viewerId}
              followable={isFollowable(feedAuthorId(item))}
              actions={actions}
            />
          );
        })}
      </View>
    </FadeInOver>
  );
}

const FeedBones = () => (
  <View style={styles.rows}>
    <ActivityCardSkeleton />
    <ActivityCardSkeleton />
  </View>
);

export const FeedSkeleton = ({ label }: { label: string }) => (
  <Loading label={label}>
    <FeedBones />
  </Loading>
);

const styles = StyleSheet.create({ rows: { gap: 12 } });
