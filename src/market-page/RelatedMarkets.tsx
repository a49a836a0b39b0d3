/*
 * Shows the related markets as a sideways rail of cards, or nothing at all when there are none.
 * Each item's key serves both the list and the route: a press opens the market page with it as the
 * id.
 */
import { router } from 'expo-router';
import { memo } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { MarketCard } from '../markets/MarketCard';
import { SectionHeader } from '../ui/SectionHeader';
import { usePage } from './page';

/**
 * Used twice with opposite signs: the rail is widened by it on both sides and its content padded
 * by it, so the first card still lines up with the page.
 */
const MARGIN = 16;

const open = (id: string) => router.push({ pathname: '/market/[id]', params: { id } });

export const RelatedMarkets = memo(function RelatedMarkets() {
  const { related } = usePage().view;
  if (related.length === 0) return null;
  return (
    <View style={styles.section}>
      <SectionHeader title="Related markets" />
      <FlatList
        horizontal
        data={related}
        keyExtractor={({ key }) => key}
        renderItem={({ item: { key, ...card } }) => (
          <MarketCard {...card} onPress={() => open(key)} />
        )}
        showsHorizontalScrollIndicator={false}
        style={styles.rail}
        contentContainerStyle={styles.cards}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  section: { gap: 4 },
  // Up to the edges of the screen, with room for the shadows of the cards.
  rail: { marginHorizontal: -MARGIN },
  cards: { paddingHorizontal: MARGIN, paddingTop: 12, paddingBottom: 16, gap: 12 },
});
