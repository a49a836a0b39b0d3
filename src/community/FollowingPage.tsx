/*
 * Shows the viewer's follow figures above the feed of the people they follow. Figures and feed are
 * separate readings, so either can fail or arrive without the other. The count of follows starts
 * from the served figure and its read time.
 */
import { memo } from 'react';
import { following } from '../people/following';
import { useFollowingCount } from '../people/useFollows';
import type { Community } from './communityState';
import { Feed } from './Feed';
import { FollowStats } from './FollowStats';
import { FlatPage } from './PageShell';
import { couldNotLoad, followingFeed, followStats, useOwnReading } from './readings';

type Props = { community: Community; isCurrent: boolean };

export const FollowingPage = memo(function FollowingPage({ community, isCurrent }: Props) {
  const feed = useOwnReading(followingFeed);
  const { value: figures, readAt, error, busy } = useOwnReading(followStats);
  // null means not read and shows a dash; a served 0 goes through to the count.
  const served = figures?.following ?? null;
  // A hook must run on every render, so it gets 0 before the read; the dash hides that result.
  const count = useFollowingCount(served ?? 0, readAt);
  // After a failure dashes replace the bones; a retry brings the bones back if there are still no
  // figures.
  const isUnread = error !== undefined && !busy;
  const winRate = figures?.avgWinRatePct ?? null;
  const refresh = () => {
    feed.again();
    void followStats.expire();
    void following.expire();
  };
  return (
    <FlatPage refreshing={feed.refreshing} onRefresh={refresh}>
      <FollowStats
        loading={!figures && !isUnread}
        stats={[
          { label: 'Following', value: served === null ? '—' : String(count) },
          { label: 'Profitable', value: String(figures?.profitable ?? '—'), green: true },
          {
            label: 'Avg. win rate',
            value: winRate === null ? '—' : `${Math.round(winRate)}%`,
          },
        ]}
      />
      <Feed
        community={community}
        feed={feed}
        loading="Loading Following feed"
        failure={couldNotLoad(feed.viewerId ? 'your Following feed' : 'your account')}
        isCurrent={isCurrent}
        empty={{
          title: 'Nothing here yet',
          text: 'Follow traders and their posts and trades show up here.',
        }}
      />
    </FlatPage>
  );
});
