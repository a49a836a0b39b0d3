import { router } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { profileOpener } from '../people/feed/profileOpener';
import { nameOf } from '../people/personName';
import type { SuggestedFollow } from '../server/records/people';
import { FadeInOver } from '../ui/FadeInOver';
import { InteractionPressable } from '../ui/InteractionPressable';
import { PillButton } from '../ui/PillButton';
import { SectionHeader } from '../ui/SectionHeader';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { UserAvatar } from '../ui/UserAvatar';
import { useFirstTime } from '../ui/useFirstTime';
import { withHaptic } from '../ui/withHaptic';
import { isFollowed, viewerOf } from './communityState';
import type { Community } from './createCommunity';
import type { Held } from './held';
import { Loading } from './Loading';
import { NestedRowScrollView } from './NestedRowScrollView';
import { pageInset, pageWide } from './PageShell';
import { useCommunityState } from './useCommunityState';

const wasRead = ({ value, error }: Held<unknown>) => value !== null || error !== null;

/** People whom the viewer may like to follow. */
export function TradersToFollow({ community }: { community: Community }) {
  const account = useCommunityState(community, 'account');
  const suggestions = useCommunityState(community, 'suggestions');
  const followed = useCommunityState(community, 'followed');
  const follows = useCommunityState(community, 'follows');
  const viewerId = viewerOf({ account });
  const isLoading = !(viewerId && wasRead(suggestions) && wasRead(followed));
  const loadingSince = useFirstTime(isLoading && !account.error);
  if (account.error) return null;
  if (isLoading) {
    return (
      <Loading label="Loading traders to follow">
        <SuggestionBones />
      </Loading>
    );
  }
  const traders = (suggestions.value ?? []).filter(
    ({ userId }) => userId !== viewerId && !isFollowed({ followed, follows }, userId),
  );
  if (traders.length === 0) return null;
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
              onFollow={() => void community.follow(trader.userId)}
            />
          ))}
        </NestedRowScrollView>
      </View>
    </FadeInOver>
  );
}

function traderRecord({ marketsTraded, winRatePct }: SuggestedFollow): string {
  if (!marketsTraded) return 'New on Murn';
  const markets = `${marketsTraded} market${marketsTraded === 1 ? '' : 's'}`;
  return typeof winRatePct === 'number' ? `${markets} · ${Math.round(winRatePct)}% win` : markets;
}

type Props = { trader: SuggestedFollow; onOpen?: () => void; onFollow: () => void };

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
      <Text numberOfLines={1} style={styles.record}>
        {traderRecord(trader)}
      </Text>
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
          <PillButton label="Follow" dark style={styles.follow} />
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
  record: { ...textStyles.tiny, color: colors.textMid },
  follow: { alignSelf: 'stretch', marginTop: 10 },
  boneName: { marginVertical: 4.5 },
  boneRecord: { marginVertical: 3 },
});
