/*
 * Draws the head of a profile: picture, name, summary, follow button and a row of three figures.
 * It holds no follow state of its own; the caller passes that in and handles the presses. The same
 * props go on to the figures, where the follower count becomes a button if there is a list to
 * open.
 */
import { StyleSheet, Text, View } from 'react-native';
import { nameOf } from '../people/personName';
import type { PublicProfile } from '../server/records/people';
import { OnBalloon } from '../ui/BalloonAvatar';
import { DimPressable } from '../ui/DimPressable';
import { FitText } from '../ui/FitText';
import { Image } from '../ui/Image';
import { PillButton } from '../ui/PillButton';
import { CARD_BORDER, CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { UserAvatar } from '../ui/UserAvatar';
import { usePicture } from '../ui/usePicture';
import { withHaptic } from '../ui/withHaptic';
import { countText, percentText, profileSummary } from './profileText';
import { publicProfileAssets } from './publicProfileAssets';

/**
 * Both the balloon and the fallback avatar take this size, so the two must change together.
 */
const AVATAR = 89;

type Props = {
  profile: PublicProfile;
  /** Null hides the follow button. */
  follows: boolean | null;
  /**
   * While true the button reads "Updating…" in place of "Follow" or "Unfollow".
   */
  busy: boolean;
  /**
   * True on the viewer's own profile, which hides the follow button whatever follows says.
   */
  own: boolean;
  onFollow: () => void;
  onOpenFollowers?: () => void;
};

/** Who a trader is, and how active. */
export function PublicProfileHero(props: Props) {
  const { profile, follows, busy, own, onFollow } = props;
  // Without a picture the balloon is drawn plain and holds an avatar seeded by the user id, so the
  // same person keeps the same seed when the name or handle changes.
  const photo = usePicture(profile.avatarUrl);
  // Null would also give "Follow" here, but in that case no button is drawn.
  const label = follows ? 'Unfollow' : 'Follow';
  return (
    <View style={styles.hero}>
      <OnBalloon size={AVATAR} balloon={publicProfileAssets.avatarShell} plain={!photo}>
        {photo ? (
          <Image {...photo} contentFit="cover" style={StyleSheet.absoluteFill} />
        ) : (
          <UserAvatar size={AVATAR} seed={profile.userId} />
        )}
      </OnBalloon>
      <View style={styles.identity}>
        <FitText accessibilityRole="header" minimumFontScale={0.65} style={styles.name}>
          {nameOf(profile, 'Trader')}
        </FitText>
        <Text style={styles.summary}>{profileSummary(profile)}</Text>
      </View>
      <View style={styles.action}>
        {own || follows === null ? null : (
          <PillButton
            label={busy ? 'Updating…' : label}
            icon={follows ? publicProfileAssets.unfollow : publicProfileAssets.follow}
            dark={!follows}
            busy={busy}
            onPress={onFollow}
            style={follows && CARD_BORDER}
          />
        )}
      </View>
      <Figures {...props} />
    </View>
  );
}

/**
 * The three cells share the row evenly. Only the first can be pressed, and only when
 * onOpenFollowers is given.
 */
function Figures({ profile, onOpenFollowers }: Pick<Props, 'profile' | 'onOpenFollowers'>) {
  const followers = countText(profile.followers);
  // A profile may come without stats; the empty object then leaves both numbers undefined, and the
  // text helpers decide what to show for them.
  const { tradeCount, winRatePct } = profile.stats ?? {};
  // Built once and placed in either the pressable or the plain cell, so the number looks the same
  // in both. The pressable adds a spoken label that also says what a press does.
  const figure = <Figure value={followers} label="Followers" />;
  return (
    <View style={styles.figures}>
      {onOpenFollowers ? (
        <DimPressable
          accessibilityRole="button"
          accessibilityLabel={`${followers} followers. Open followers list`}
          pressedOpacity={0.5}
          onPress={withHaptic(onOpenFollowers)}
          style={styles.cell}
        >
          {figure}
        </DimPressable>
      ) : (
        <View style={styles.cell}>{figure}</View>
      )}
      <View style={styles.cell}>
        <Figure value={countText(tradeCount)} label="Trades" />
      </View>
      <View style={styles.cell}>
        <Figure value={percentText(winRatePct)} label="Win rate" />
      </View>
    </View>
  );
}

/**
 * Returns a fragment, so the value and the label become direct children of the cell and are
 * centred by its styles.
 */
function Figure({ value, label }: { value: string; label: string }) {
  return (
    <>
      <Text style={styles.value}>{value}</Text>
      <Text style={styles.label}>{label}</Text>
    </>
  );
}

/**
 * The action row keeps a height of at least 32 even with no button in it, so the figures do not
 * move up all the way when the button is hidden. Tabular numerals give the digits of a value equal
 * widths.
 */
const styles = StyleSheet.create({
  hero: { paddingHorizontal: 12, paddingTop: 16, alignItems: 'center', gap: 24 },
  identity: { alignSelf: 'stretch', alignItems: 'center', gap: 4 },
  name: {
    maxWidth: '100%',
    ...textStyles.display,
    textAlign: 'center',
    color: colors.textHigh,
  },
  summary: { ...textStyles.bodySmall, textAlign: 'center', color: colors.slate600 },
  action: { minHeight: 32, justifyContent: 'center' },
  figures: {
    alignSelf: 'stretch',
    minHeight: 80,
    borderRadius: 32,
    flexDirection: 'row',
    backgroundColor: colors.white,
    ...CARD_SURFACE,
  },
  cell: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  value: { ...textStyles.title, fontVariant: ['tabular-nums'], color: colors.textHigh },
  label: { ...textStyles.footnote, color: colors.textMid },
});
