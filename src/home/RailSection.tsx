/*
 * Draws one rail of Home under a header that opens the full list, and picks what fills it. Cards
 * win whenever there are some, so they stay in view during a reload or after an error; an empty
 * rail shows a skeleton while it loads and a notice otherwise.
 */
import { router } from 'expo-router';
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { loadDiscover } from '../markets/discoverStore';
import type { CommentActivity } from '../markets/MarketCardFooter';
import { type MarketCategoryKey, marketListDestination } from '../markets/marketLists';
import type { LiveMarket } from '../markets/types';
import { Notice } from '../ui/Notice';
import { SectionHeader } from '../ui/SectionHeader';
import { useFirstTime } from '../ui/useFirstTime';
import { MarketRail, MarketRailSkeleton, type RailWindow } from './MarketRail';
import type { Rail, RailSection as Section } from './useHomeRails';

const TITLES: Record<Section, string> = { trending: 'Trending', popular: 'Popular' };

/**
 * The empty catch keeps a failed read from ending as an unhandled rejection.
 */
const readAgain = () => {
  // The rail itself says how it went.
  loadDiscover({ force: true }).catch(() => {});
};

/**
 * Everything a rail has, except that its markets are replaced by ones with live prices.
 */
type Props = Omit<Rail, 'markets'> & {
  category: MarketCategoryKey;
  markets: readonly LiveMarket[];
  comments: ReadonlyMap<string, CommentActivity>;
  onWindow: (window: RailWindow) => void;
};

export const RailSection = memo(function RailSection({
  section,
  category,
  markets,
  status,
  comments,
  onWindow,
}: Props) {
  const title = TITLES[section];
  const isLoading = markets.length === 0 && status === 'loading';
  // Asked for here and not inside MarketRail, because the skeleton has been shown and is gone by
  // the time the rail mounts.
  const loadingSince = useFirstTime(isLoading);
  // The category is the key of MarketRail, so another category mounts a new rail that starts at
  // its first card and does not keep the old scroll position.
  return (
    <View>
      <SectionHeader
        title={title}
        onPress={() => router.push(marketListDestination(section, category))}
        style={styles.title}
      />
      {markets.length > 0 ? (
        <MarketRail
          key={category}
          title={title}
          markets={markets}
          comments={comments}
          loadingSince={loadingSince}
          onWindow={onWindow}
        />
      ) : isLoading ? (
        <MarketRailSkeleton title={title} />
      ) : (
        <EmptyRail status={status} isAll={category === 'all'} />
      )}
    </View>
  );
});

/**
 * Only the all category offers a button on an error, since readAgain reads nothing but the
 * discover lists; the others point to the full list. Without an error, the status more invites the
 * viewer to browse there, and any remaining status says that no markets are open.
 */
function EmptyRail({ status, isAll }: Pick<Rail, 'status'> & { isAll: boolean }) {
  const notice =
    status === 'error'
      ? isAll
        ? {
            title: 'Markets could not be loaded.',
            action: { label: 'Try again', onPress: readAgain },
          }
        : { title: 'Markets could not be loaded. Open the list to try again.' }
      : {
          title:
            status === 'more'
              ? 'Open the list to browse more markets.'
              : 'No open markets right now.',
        };
  return (
    <Notice {...notice} urgent={status === 'error'} style={[styles.notice, isAll && styles.tall]} />
  );
}

/**
 * The minimum height is used for the all category alone; elsewhere the notice is as high as its
 * content.
 */
const styles = StyleSheet.create({
  title: { paddingHorizontal: 12 },
  notice: { marginHorizontal: 12, marginTop: 12, marginBottom: 16 },
  tall: { minHeight: 272 },
});
