/*
 * Shows whose story is playing and how old it is, next to the controls for it. It keeps no
 * playback state: pausing, deleting and closing are passed up through callbacks, and `isPaused`
 * comes back down as a prop. Whether the author is the viewer decides the wording and which
 * control is offered, deleting or the moderation menu.
 */
import { router } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { relAge } from '../../markets/relAge';
import { profileOpener } from '../../people/feed/profileOpener';
import { useModerationSlot } from '../../people/moderationSlot';
import { nameOf } from '../../people/personName';
import type { Story, StoryAuthor } from '../../server/records/people';
import { serverNow } from '../../server/serverClock';
import { DimPressable } from '../../ui/DimPressable';
import { Icon } from '../../ui/Icon';
import { IconButton } from '../../ui/IconButton';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { colors, textStyles } from '../../ui/theme';
import { usePicture } from '../../ui/usePicture';
import { withHaptic } from '../../ui/withHaptic';

type Props = {
  author: StoryAuthor;
  story: Story;
  /**
   * Null matches no author, so the story is then treated as someone else's and gets the moderation
   * menu.
   */
  viewerId: string | null;
  isPaused: boolean;
  onPause: (isPaused: boolean) => void;
  onDelete: () => void;
  onClose: () => void;
};

export function StoryHeader({
  author,
  story,
  viewerId,
  isPaused,
  onPause,
  onDelete,
  onClose,
}: Props) {
  const { Menu } = useModerationSlot();
  const { userId, profile } = author;
  // Without a usable picture the stock avatar stands in. Either result is spread into `Image` as
  // its props.
  const face = usePicture(profile?.avatarUrl) ?? { source: murnAssets.avatarPkMurn };
  const isOwn = userId === viewerId;
  const name = nameOf(profile, 'trader');
  // The handle may be missing along with the profile, while the user id is there for each author.
  const open = profileOpener(router, { userId, handle: profile?.handle }, viewerId);
  // The age is measured against the server's clock, so a wrong device clock doesn't distort it,
  // and is left out when the story has no creation time. It is worked out on render and doesn't
  // tick by itself.
  return (
    <View style={styles.row}>
      <DimPressable
        pressedOpacity={0.6}
        accessibilityLabel={isOwn ? 'Open your profile' : `Open ${name}'s profile`}
        onPress={withHaptic(open)}
        style={styles.author}
      >
        <Image {...face} contentFit="cover" style={styles.face} />
        <View style={styles.names}>
          <Text numberOfLines={1} style={styles.name}>
            {isOwn ? 'Your story' : name}
          </Text>
          {story.createdAt ? (
            <Text style={styles.age}>{relAge(story.createdAt, serverNow())}</Text>
          ) : null}
        </View>
      </DimPressable>
      <DimPressable
        pressedOpacity={0.6}
        accessibilityRole="button"
        accessibilityLabel={isPaused ? 'Play' : 'Pause'}
        hitSlop={2}
        onPress={withHaptic(() => onPause(!isPaused))}
        style={styles.button}
      >
        {isPaused ? <PlayGlyph /> : <Icon source={murnAssets.studioPause} size={20} />}
      </DimPressable>
      {isOwn ? (
        <IconButton
          icon={murnAssets.studioMore}
          accessibilityLabel="Delete story"
          size={40}
          iconSize={22}
          onPress={onDelete}
        />
      ) : (
        <Menu
          light
          style={styles.button}
          target={{
            subjectType: 'user',
            subjectId: userId,
            authorId: userId,
            authorName: name,
            label: 'story',
            context: `Story ${story.id}`,
          }}
        />
      )}
      <IconButton
        icon={murnAssets.studioClose}
        accessibilityLabel="Close stories"
        size={40}
        iconSize={24}
        onPress={onClose}
      />
    </View>
  );
}

/**
 * Drawn in a 24-unit box at 20 points, so the stroke of 2 comes out about 1.7 points wide.
 */
const PlayGlyph = () => (
  <Svg width={20} height={20} viewBox="0 0 24 24">
    <Path
      d="M7 4.5v15l12-7.5z"
      fill="none"
      stroke={colors.white}
      strokeWidth={2}
      strokeLinejoin="round"
    />
  </Svg>
);

/**
 * The close button is 40 wide around a 24 icon, which leaves (40 - 24) / 2 = 8 on each side; the
 * row's margin of -8 lines the icon itself up with the edge. `button` is 40 as well, and the
 * `hitSlop` of 2 brings the pause button to 44. `names` may shrink, so a long name is cut off
 * instead of pushing the buttons out.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', marginRight: -8 },
  author: { flex: 1, minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 10 },
  face: {
    width: 36,
    height: 36,
    borderRadius: 18,
    borderWidth: 1.5,
    borderColor: colors.alphaWhite90,
    overflow: 'hidden',
    backgroundColor: colors.sky100,
  },
  names: { flexShrink: 1 },
  name: { ...textStyles.bodySmallStrong, lineHeight: 18, color: colors.white },
  age: { ...textStyles.tiny, color: colors.alphaWhite83 },
  button: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
});
