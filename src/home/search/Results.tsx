/*
 * Shows one search as a status line, a filter button and the found people, guilds and markets. The
 * markets pass through live card data, then the sort and status filters, then the chosen category,
 * while people and guilds come straight from the search. What is said depends on three stages
 * worked out on each render: the text is too short, a part is still missing, or the search has
 * finished without an error. The component asks for nothing itself; retrying and loading more go
 * back through the search object it is given.
 */
import { type ReactNode, useMemo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useLiveCards } from '../../live/prices';
import { cardMatchesCategory } from '../../markets/marketLists';
import { GuildRow, PersonRow } from '../../people/ResultRows';
import { AlertText } from '../../ui/AlertText';
import { PillButton } from '../../ui/PillButton';
import { colors, textStyles } from '../../ui/theme';
import { MoreMarkets } from '../lists/MoreMarkets';
import { filterSearchMarkets, type SearchFilters } from './filters';
import { SearchCards } from './SearchCards';
import type { MarketSearch } from './useMarketSearch';

type Props = {
  search: MarketSearch;
  category: string;
  filters: SearchFilters;
  onFilters: () => void;
};

/**
 * One shared empty array, so that the live cards hook gets the same reference on each render
 * before markets arrive.
 */
const NONE: [] = [];

/** What a search has found: people and guilds first, then markets as far as the filters let them. */
export function Results({ search, category, filters, onFilters }: Props) {
  const { text, isShort, error, people, guilds, hasMore, exhausted } = search;
  const live = useLiveCards(search.markets ?? NONE);
  // The count, the cards and the empty messages below all read this narrowed list, so they agree
  // with each other.
  const shown = useMemo(
    () =>
      filterSearchMarkets(live, filters).filter((market) =>
        cardMatchesCategory(market.category, category),
      ),
    [live, filters, category],
  );
  // An empty array counts as arrived, since only undefined is falsy here. A part that found
  // nothing therefore doesn't hold up the rest.
  const isArriving = !isShort && !(search.markets && people && guilds);
  // The messages for an empty result and the control for more markets wait for this, so a failed
  // search is not described as one that matched nothing.
  const isDone = !isShort && !isArriving && error === null;
  // The order matters: an error is named before the waiting text, because failed markets stay
  // undefined and would otherwise read as still searching. With 25 markets shown and another page
  // to come, the line is "25+ results".
  const status = isShort
    ? 'Enter at least 2 characters to search.'
    : error !== null
      ? 'Search incomplete'
      : isArriving
        ? 'Searching…'
        : `${shown.length}${hasMore ? '+' : ''} results`;

  return (
    <>
      <View style={styles.head}>
        <Text accessibilityLiveRegion="polite" style={styles.status}>
          {status}
        </Text>
        <PillButton label={filterLabel(filters)} onPress={onFilters} />
      </View>
      {error === null ? null : (
        <View style={styles.failure}>
          <AlertText text={error} style={styles.note} />
          <PillButton label="Retry" onPress={search.retry} />
        </View>
      )}
      {people?.length ? (
        <Group label="People">
          {people.map((person) => (
            <PersonRow key={person.userId} {...person} />
          ))}
        </Group>
      ) : null}
      {guilds?.length ? (
        <Group label="Guilds">
          {guilds.map((guild) => (
            <GuildRow key={guild.id} {...guild} />
          ))}
        </Group>
      ) : null}
      {shown.length > 0 ? (
        <>
          <Label text="Markets" />
          <SearchCards markets={shown} />
        </>
      ) : null}
      {isDone && shown.length === 0 ? (
        <Text style={styles.note}>
          {hasMore
            ? 'No matching markets yet. Load more to continue.'
            : people?.length || guilds?.length
              ? `No markets match “${text}”.`
              : `Nothing matches “${text}”.`}
        </Text>
      ) : null}
      {exhausted && shown.length > 0 ? (
        <Text style={styles.note}>{`No more markets match “${text}”.`}</Text>
      ) : null}
      {isDone && hasMore ? (
        <MoreMarkets paging={search.paging} failed={search.pagingFailed} onMore={search.loadMore} />
      ) : null}
    </>
  );
}

function filterLabel(filters: SearchFilters): string {
  // Null is the unset value, so a sort of volume with a status of Active gives 2, and two nulls
  // give the plain label.
  const set = Object.values(filters).filter(Boolean).length;
  return set === 0 ? 'Filter by' : `${set} filters applied`;
}

const Label = ({ text }: { text: string }) => (
  <Text accessibilityRole="header" style={styles.label}>
    {text}
  </Text>
);

const Group = ({ label, children }: { label: string; children: ReactNode }) => (
  <View style={styles.group}>
    <Label text={label} />
    {children}
  </View>
);

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
  status: { flexShrink: 1, ...textStyles.bodySmall, color: colors.textMid },
  failure: { alignItems: 'center', gap: 12, paddingVertical: 12 },
  note: {
    paddingVertical: 12,
    ...textStyles.bodySmall,
    textAlign: 'center',
    color: colors.textMid,
  },
  group: { gap: 4 },
  label: { ...textStyles.heading, color: colors.textHigh },
});
