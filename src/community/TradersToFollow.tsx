/*
 * Offers traders to follow as a row of cards. The suggestions are filtered on the device: the
 * viewer, blocked people and those already followed are left out. Until the account, the
 * suggestions and the viewer's follows are known, grey shapes of the same layout stand in, and the
 * cards then fade in over them. If nobody is left, the whole section goes, title included.
 */
import { router } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { profileOpener } from '../people/feed/profileOpener';
import { useModerationSlot } from '../people/moderationSlot';
import { viewer } from '../people/ownAccount';
import { nameOf } from '../people/personName';
import { follows } from '../people/useFollows';
import type { SuggestedFollow } from '../server/records/people';
import { ErrorText } from '../ui/ErrorText';
import { FadeInOver } from '../ui/FadeInOver';
import { InteractionPressable } from '../ui/InteractionPressable';
import { PillButton } from '../ui/PillButton';
import { SectionHeader } from '../ui/SectionHeader';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { UserAvatar } from '../ui/UserAvatar';
import { useFirstTime } from '../ui/useFirstTime';
import { useReading } from '../ui/useReading';
import { useShown } from '../ui/useShown';
import { withHaptic } from '../ui/withHaptic';
import type { Community } from './communityState';
import { Loading } from './Loading';
import { NestedRowScrollView } from './NestedRowScrollView';
import { pageInset, pageWide } from './PageShell';
import { suggestions } from './readings';
import { useCommunityState } from './useCommunityState';
import { useFollowing } from './useFollowing';

/** People whom the viewer may like to follow. */
export function TradersToFollow({ community }: { community: Community }) {
  const failure = useCommunityState(community, 'failure');
  // Read here only for its error, which tells a failed account from one that is still loading.
  const account = useReading(viewer, 'me');
  const { viewerId, waiting, servedOf, follow } = useFollowing(community);
  const suggested = useReading(suggestions, viewerId);
  const { isBlocked } = useModerationSlot();
  // Worked out anew when `follows` reports a change, and not only when the suggestions are read
  // again. So a card goes once `follows` says that the viewer follows that person, even though the
  // suggestions still hold them. `servedOf` adds what the server last said about the same person.
  const traders = useShown(follows.subscribe, () =>
    (suggested.value ?? []).filter(
      ({ userId }) =>
        userId !== viewerId && !isBlocked(userId) && !follows.of(userId, servedOf(userId)).follows,
    ),
  );
  // A null id alone means that the account is still on its way. Together with an error it means
  // that none is coming, and without this check the loading shapes would stay for as long as the
  // id is null.
  const isUnknown = viewerId === null && account.error !== undefined;
  const isLoading = !isUnknown && (viewerId === null || suggested.waiting || waiting);
  // Has to stand above the early returns, because hooks must run in the same order on each render.
  const loadingSince = useFirstTime(isLoading);
  if (isLoading) {
    return (
      <Loading label="Loading traders to follow">
        <SuggestionBones />
      </Loading>
    );
  }
  if (traders.length === 0) return null;
  // Only a failure without a `card` is told under the row. `profileOpener` may give no handler,
  // and the person's part of the card is then disabled.
  return (
    <FadeInOver fill={false} loadingSince={loadingSince} renderUnder={() => <SuggestionBones />}>
      <View style={styles.section}>
        <SectionHeader title="Traders to follow" />
        <NestedRowScrollView style={pageWide} contentContainerStyle={[pageInset, styles.cards]}>
          {traders.map((trader) => (
            <Suggestion
              key={trader.userId}
              trader={trader}
              onOpen={profileOpener(router, trader, viewerId)}
              onFollow={() => void follow(trader.userId)}
            />
          ))}
        </NestedRowScrollView>
        <ErrorText text={failure && !failure.card ? failure.text : null} />
      </View>
    </FadeInOver>
  );
}

/**
 * Examples: 1 market at 61.6 gives "1 market · 62% win", and 12 markets without a rate give "12
 * markets". No markets, or an unknown number, gives "New on Murn", whatever the rate says.
 */
function traderRecord({ marketsTraded, winRatePct }: SuggestedFollow): string {
  if (!marketsTraded) return 'New on Murn';
  const markets = `${marketsTraded} market${marketsTraded === 1 ? '' : 's'}`;
  return typeof winRatePct === 'number' ? `${markets} · ${Math.round(winRatePct)}% win` : markets;
}

type Props = { trader: SuggestedFollow; onOpen?: () => void; onFollow: () => void };

/**
 * The card holds two separate press areas: the avatar with the name opens the profile, and the
 * button follows. The button's spoken text includes the name, since a row of plain "Follow"
 * buttons would all sound alike.
 */
function Suggestion({ trader, onOpen, onFollow }: Props) {
  const name = nameOf(trader, 'trader');
  return (
    <View style={styles.card}>
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel={`Open ${name}'s profile`}
        disabled={!onOpen}
        onPress={withHaptic(onOpen)}
        style={styles.person}
      >
        <UserAvatar size={48} uri={trader.avatarUrl} seed={trader.userId} />
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
      </InteractionPressable>
      <Text style={styles.record}>{traderRecord(trader)}</Text>
      <PillButton
        label="Follow"
        spoken={`Follow ${name}`}
        dark
        onPress={onFollow}
        style={styles.follow}
      />
    </View>
  );
}

/**
 * Uses the same card, person and follow styles as the real cards, so that little moves when those
 * fade in. The margins bring the bars up to the height of a text line: 13 and twice 4.5 make 22
 * for the name, 10 and twice 3 make 16 for the record. The widths also serve as keys, so they must
 * differ.
 */
const SuggestionBones = () => (
  <View style={styles.section}>
    <SectionHeader title="Traders to follow" />
    <SkeletonGroup fill={false} style={styles.clipped} contentStyle={styles.cards}>
      {[72, 56, 84].map((width) => (
        <View key={width} style={styles.card}>
          <View style={styles.person}>
            <Bone width={48} height={48} radius={24} />
            <Bone width={width} height={13} style={styles.boneName} />
          </View>
          <Bone width={92} height={10} style={styles.boneRecord} />
          <View style={[styles.follow, styles.boneFollow]}>
            <Text style={styles.boneLabel}>Follow</Text>
          </View>
        </View>
      ))}
    </SkeletonGroup>
  </View>
);

const styles = StyleSheet.create({
  section: { gap: 12 },
  clipped: { overflow: 'hidden' },
  // The room below keeps the cards' shadows whole.
  cards: { flexDirection: 'row', gap: 8, paddingBottom: 8 },
  card: {
    ...CARD_SURFACE,
    width: 140,
    paddingVertical: 12,
    paddingHorizontal: 8,
    borderRadius: 20,
    alignItems: 'center',
    backgroundColor: colors.white,
  },
  person: { alignSelf: 'stretch', alignItems: 'center', gap: 8 },
  name: { ...textStyles.bodyStrong, color: colors.textHigh },
  record: { ...textStyles.tiny, textAlign: 'center', color: colors.textMid },
  follow: { alignSelf: 'stretch', marginTop: 10 },
  boneName: { marginVertical: 4.5 },
  boneRecord: { marginVertical: 3 },
  boneFollow: {
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  boneLabel: { ...textStyles.button, color: colors.textLow },
});
