/*
 * Shows a row of promotion cards that snaps from card to card, with dots below it. The scroll hook
 * reports the nearest card as the page, which lights a dot and also decides whether the bonus card
 * may come or go. Pages, snap offsets and dots are all made from the same list of cards, so they
 * stay in step when a bonus joins it.
 */
import { router } from 'expo-router';
import { memo, type ReactNode, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { BonusHomeCard } from '../people/guildBonus/BonusHomeCard';
import { useBonusHomeCard } from '../people/guildBonus/useGuildBonus';
import { usePageWidth } from '../ui/pageWidth';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { useHeldWhile } from '../ui/useHeldWhile';
import { snapItem, useSnapScroll } from '../ui/useSnapScroll';
import { HomeInviteArtwork } from './HomeInviteArtwork';
import { PROMO_HEIGHT, PROMO_RADIUS } from './promoCard';
import { SportsBanner } from './SportsBanner';

/**
 * These two feed the styles as well as the page width and the snap offsets, so a change here keeps
 * the layout and the snapping together.
 */
const SIDE = 12;
const GAP = 8;
/**
 * Turned into a number because the size of the invitation picture is worked out from it.
 */
const BORDER = Number(CARD_SURFACE.borderWidth);

/**
 * Both league banners lead here, and the league itself is not passed on.
 */
const openSports = () => router.push({ pathname: '/search', params: { cat: 'sports' } });

/** What Murn would like to tell today, one card at a time. */
export const Promotions = memo(function Promotions() {
  // A page 390 wide gives cards of 366, with 12 left free on each side.
  const width = usePageWidth() - 2 * SIDE;
  const [page, setPage] = useState(0);
  // It comes and goes in first place, and never moves the card that somebody is looking at.
  const bonus = useHeldWhile(page > 0, useBonusHomeCard());
  // Three cards without a bonus, four with one. The bonus pushes the invitation from place 0 to
  // place 1.
  const cards = [
    ...(bonus ? [{ key: 'bonus', card: <BonusHomeCard model={bonus} width={width} /> }] : []),
    { key: 'invite', card: <InviteCard width={width} /> },
    { key: 'nba', card: <SportsBanner league="nba" onPress={openSports} /> },
    { key: 'nfl', card: <SportsBanner league="nfl" onPress={openSports} /> },
  ];
  // Each step is a card and a gap: cards of 366 snap at 0, 374 and 748, and at 1122 when there is
  // a bonus.
  const { stripProps } = useSnapScroll({
    offsets: cards.map((_, at) => at * (width + GAP)),
    onNearest: setPage,
  });
  return (
    <View style={styles.section}>
      <Animated.ScrollView
        // A card that comes first is seen first: a browser would stay with the one it showed.
        key={bonus ? 'with bonus' : 'plain'}
        {...stripProps}
        disableIntervalMomentum
        scrollEventThrottle={32}
        contentContainerStyle={styles.strip}
      >
        {cards.map(({ key, card }) => (
          <Page key={key} width={width}>
            {card}
          </Page>
        ))}
      </Animated.ScrollView>
      <View {...unspoken} style={styles.dots}>
        {cards.map(({ key }, at) => (
          <View key={key} style={[styles.dot, at === page && styles.current]} />
        ))}
      </View>
    </View>
  );
});

/**
 * Fixes the width that the snap offsets count on, whatever the card inside would take.
 */
const Page = ({ width, children }: { width: number; children: ReactNode }) => (
  <View style={[snapItem, { width }]}>{children}</View>
);

/**
 * The picture is drawn first and placed absolutely, so it lies behind the words and takes no room
 * from them. It sits inside the card's border, which is why the border comes off twice in each
 * direction: a border of 1 makes it 2 narrower and 2 lower than the card.
 */
function InviteCard({ width }: { width: number }) {
  return (
    <View style={styles.invite}>
      <View style={styles.artwork}>
        <HomeInviteArtwork width={width - 2 * BORDER} height={PROMO_HEIGHT - 2 * BORDER} />
      </View>
      <Text allowFontScaling={false} style={styles.title}>
        {'Invite your\nfriends'}
      </Text>
      <Text allowFontScaling={false} style={styles.text}>
        {'Find your referral code\nin Profile'}
      </Text>
    </View>
  );
}

/**
 * space-between sends the invitation's title to the top and its text to the bottom. The current
 * dot changes only width and colour, so the circle of 6 becomes a pill 18 wide and 6 high.
 */
const styles = StyleSheet.create({
  section: { gap: 4 },
  // The room below keeps the cards' shadows whole.
  strip: { paddingHorizontal: SIDE, paddingBottom: 8, gap: GAP },
  invite: {
    ...CARD_SURFACE,
    height: PROMO_HEIGHT,
    padding: 16,
    borderRadius: PROMO_RADIUS,
    backgroundColor: colors.white,
    justifyContent: 'space-between',
  },
  artwork: { position: 'absolute', top: 0, left: 0 },
  title: { ...textStyles.display, color: colors.textHigh },
  text: { ...textStyles.captionStrong, color: colors.textHigh },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: 4 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: colors.slate300 },
  current: { width: 18, backgroundColor: colors.textHigh },
});
