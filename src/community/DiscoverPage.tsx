/*
 * Shows the public feed below a search field, category pills and rows of people and stories. The
 * query and category live in the community state, so a change there draws this page again and
 * reaches Feed as a filter. The feed is read once under the key 'all' and narrowed on the device,
 * which is why typing does not change what is read. Pulling down refreshes the feed together with
 * the suggestions and the story row.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { BonusDiscoverRow } from '../people/guildBonus/BonusDiscoverRow';
import { murnAssets } from '../ui/murnAssets';
import { SearchField } from '../ui/SearchField';
import { TabPills } from '../ui/TabPills';
import { useReading } from '../ui/useReading';
import type { Community } from './communityState';
import { Feed } from './Feed';
import { isFiltering } from './feedModel';
import { NestedRowScrollView } from './NestedRowScrollView';
import { FlatPage, pageInset, pageWide } from './PageShell';
import { PeopleFound } from './PeopleFound';
import { PublicPromptCard } from './PublicPromptCard';
import { couldNotLoad, publicFeed, storyRow, suggestions } from './readings';
import { Stories } from './Stories';
import { TradersToFollow } from './TradersToFollow';
import { useCommunityState } from './useCommunityState';

/**
 * The key is what goes into the community state and from there into the filter.
 */
const CATEGORIES = [
  { key: 'All', label: 'All', icon: murnAssets.co2CatAll },
  { key: 'Sports', label: 'Sports', icon: murnAssets.co2CatSports },
  { key: 'Politics', label: 'Politics', icon: murnAssets.co2CatPolitics },
  { key: 'Crypto', label: 'Crypto', icon: murnAssets.co2CatCrypto },
  { key: 'Culture', label: 'Culture', icon: murnAssets.co2CatCulture },
];

type Props = { community: Community; isCurrent: boolean };

/**
 * With memo, a redraw of the parent passes this page by unless community or isCurrent changes;
 * state changes still arrive through the hooks.
 */
export const DiscoverPage = memo(function DiscoverPage({ community, isCurrent }: Props) {
  const query = useCommunityState(community, 'query');
  const category = useCommunityState(community, 'category');
  const feed = useReading(publicFeed, 'all');
  // Holds the query as typed, while the sections below test it trimmed: a query of two spaces
  // still shows the bonus row and the traders to follow.
  const filter = { category, query };
  // The spinner follows the feed alone; the other two are expired without waiting for them.
  const refresh = () => {
    feed.again();
    void suggestions.expire();
    void storyRow.expire();
  };
  return (
    <FlatPage refreshing={feed.refreshing} onRefresh={refresh}>
      <View style={styles.controls}>
        <SearchField
          value={query}
          onChange={(next) => community.set({ query: next })}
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
      <PublicPromptCard community={community} />
      <PeopleFound query={query.trim()} />
      {query.trim() === '' ? <BonusDiscoverRow /> : null}
      <Stories />
      {query.trim() === '' ? <TradersToFollow community={community} /> : null}
      <Feed
        community={community}
        feed={feed}
        loading="Loading public feed"
        failure={couldNotLoad('the public feed')}
        filter={filter}
        isCurrent={isCurrent}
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
    </FlatPage>
  );
});

const styles = StyleSheet.create({ controls: { gap: 12 } });
