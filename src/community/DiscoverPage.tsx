import { memo, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { BonusDiscoverRow } from '../people/guildBonus/BonusDiscoverRow';
import { murnAssets } from '../ui/murnAssets';
import { SearchField } from '../ui/SearchField';
import { TabPills } from '../ui/TabPills';
import { useFirstTime } from '../ui/useFirstTime';
import { ActionError } from './ActionError';
import type { Community } from './createCommunity';
import { Feed, FeedSkeleton } from './Feed';
import { type FeedFilter, filterFeed, isFiltering } from './feedModel';
import { NestedRowScrollView } from './NestedRowScrollView';
import { FlatPage, pageInset, pageWide } from './PageShell';
import { PeopleFound } from './PeopleFound';
import { PublicPrompt } from './PublicPrompt';
import type { PeopleSearch } from './peopleSearch';
import { ReadError } from './ReadError';
import { Stories } from './Stories';
import { TradersToFollow } from './TradersToFollow';
import { useCommunityState } from './useCommunityState';
import { useFeedTools } from './useFeedTools';

const CATEGORIES = [
  { key: 'All', label: 'All', icon: murnAssets.co2CatAll },
  { key: 'Sports', label: 'Sports', icon: murnAssets.co2CatSports },
  { key: 'Politics', label: 'Politics', icon: murnAssets.co2CatPolitics },
  { key: 'Crypto', label: 'Crypto', icon: murnAssets.co2CatCrypto },
  { key: 'Culture', label: 'Culture', icon: murnAssets.co2CatCulture },
];

type Props = { community: Community; people: PeopleSearch; isCurrent: boolean };

export const DiscoverPage = memo(function DiscoverPage({ community, people, isCurrent }: Props) {
  const { query } = useSyncExternalStore(people.subscribe, people.get, people.get);
  const category = useCommunityState(community, 'category');
  return (
    <FlatPage community={community} page="discover">
      <View style={styles.controls}>
        <SearchField
          value={query}
          onChange={people.search}
          placeholder="Search posts, traders, markets..."
          clearable
        />
        <NestedRowScrollView style={pageWide} contentContainerStyle={pageInset}>
          <TabPills
            items={CATEGORIES}
            value={category}
            onChange={(key) => community.set({ category: key })}
          />
        </NestedRowScrollView>
      </View>
      <PublicPrompt community={community} />
      <PeopleFound search={people} />
      {query.trim() === '' ? <BonusDiscoverRow /> : null}
      <Stories community={community} />
      {query.trim() === '' ? <TradersToFollow community={community} /> : null}
      <ActionError text={useCommunityState(community, 'actionError')} />
      <PublicFeed community={community} filter={{ category, query }} isCurrent={isCurrent} />
    </FlatPage>
  );
});

type FeedProps = { community: Community; filter: FeedFilter; isCurrent: boolean };

function PublicFeed({ community, filter, isCurrent }: FeedProps) {
  const { value, error } = useCommunityState(community, 'feed');
  const tools = useFeedTools(community, isCurrent);
  const loadingSince = useFirstTime(value === null && !error);
  if (error) return <ReadError error={error} onRetry={() => community.loadDiscover('anew')} />;
  if (value === null) return <FeedSkeleton label="Loading public feed" />;
  return (
    <Feed
      community={community}
      rows={filterFeed(value, tools.embeds, filter)}
      tools={tools}
      loadingSince={loadingSince}
      empty={
        isFiltering(filter)
          ? {
              title: 'No posts or trades match these filters.',
              text: 'Try another search or choose All categories.',
            }
          : {
              title: 'Nothing here yet',
              text: 'Public posts and trades from across Murn show up here.',
            }
      }
    />
  );
}

const styles = StyleSheet.create({ controls: { gap: 12 } });
