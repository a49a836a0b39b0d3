import { memo } from 'react';
import { useFirstTime } from '../ui/useFirstTime';
import { ActionError } from './ActionError';
import type { Community } from './createCommunity';
import { Feed, FeedSkeleton } from './Feed';
import { FollowStats } from './FollowStats';
import { FlatPage } from './PageShell';
import { ReadError } from './ReadError';
import { useCommunityState } from './useCommunityState';
import { useFeedTools } from './useFeedTools';

type Props = { community: Community; isCurrent: boolean };

export const FollowingPage = memo(function FollowingPage({ community, isCurrent }: Props) {
  const account = useCommunityState(community, 'account');
  const feed = useCommunityState(community, 'followingFeed');
  const { value: figures } = useCommunityState(community, 'followStats');
  const tools = useFeedTools(community, isCurrent);
  const error = account.error ?? feed.error;
  const loadingSince = useFirstTime(feed.value === null && !error);
  const winRate = figures?.avgWinRatePct ?? null;
  return (
    <FlatPage community={community} page="following">
      <FollowStats
        loading={!figures && !error}
        stats={[
          { label: 'Following', value: String(figures?.following ?? '—') },
          { label: 'Profitable', value: String(figures?.profitable ?? '—'), green: true },
          {
            label: 'Avg. win rate',
            value: winRate === null ? '—' : `${Math.round(winRate)}%`,
          },
        ]}
      />
      <ActionError text={useCommunityState(community, 'actionError')} />
      {error ? (
        <ReadError
          error={error}
          onRetry={account.error ? community.loadAccount : () => community.loadFollowing('anew')}
        />
      ) : feed.value === null ? (
        <FeedSkeleton label="Loading Following feed" />
      ) : (
        <Feed
          community={community}
          rows={feed.value}
          tools={tools}
          loadingSince={loadingSince}
          empty={{
            title: 'Nothing here yet',
            text: 'Follow traders and their posts and trades show up here.',
          }}
        />
      )}
    </FlatPage>
  );
});
