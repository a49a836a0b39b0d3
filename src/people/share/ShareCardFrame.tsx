/*
 * Lays out the fixed-size card that shared pictures are built on: the sky at the back, then the
 * caller's children, then the wordmark and the person on top. Without a zIndex of their own,
 * children can't cover those two. SHARE_CARD sizes the card and the sky here, and ShareSheet
 * reckons both its preview scale and the exported image from it, so the three change together.
 */
import type { ReactNode } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { defaultAvatar } from '../../ui/defaultAvatar';
import { murnAssets } from '../../ui/murnAssets';
import { colors } from '../../ui/theme';
import { usePicture } from '../../ui/usePicture';
import { CardText } from './CardText';

// React Native's own pictures: the others may lie in graphics memory, where no capture can read them.

export const SHARE_CARD = { width: 743, height: 493 };

export type SharingPerson = { handle: string; avatarUri?: string };

type Props = {
  person: SharingPerson;
  sky: ImageSourcePropType;
  /** Of the wordmark, to stand out from the sky. */
  ink?: string;
  children: ReactNode;
};

/** What all shared pictures have in common: the sky, whose it is, and where it comes from. */
export function ShareCardFrame({ person, sky, ink = colors.white, children }: Props) {
  return (
    <View style={styles.card}>
      <Image source={sky} resizeMode="cover" style={styles.sky} />
      {children}
      <View style={styles.wordmark}>
        <Wordmark color={ink} />
      </View>
      <View style={styles.person}>
        <Portrait {...person} />
        <CardText
          size={20}
          weight="semibold"
          numberOfLines={1}
          style={styles.handle}
          text={`@${person.handle}`}
        />
      </View>
    </View>
  );
}

/**
 * Draws a backdrop and over it the photo, or the default avatar for the handle when there is none.
 * A photo is cropped to fill the circle, while the default avatar is fitted in whole.
 */
function Portrait({ handle, avatarUri }: SharingPerson) {
  const photo = usePicture(avatarUri);
  return (
    <View style={styles.portrait}>
      <Image source={murnAssets.avatarPkBg} style={styles.fill} />
      <Image
        {...(photo ?? { source: defaultAvatar(handle) })}
        resizeMode={photo ? 'cover' : 'contain'}
        style={styles.fill}
      />
    </View>
  );
}

/**
 * The viewBox of 46 by 15 is drawn about 2.5 times as large (116 / 46), so a stroke of 2.7 comes
 * out about 6.8 wide.
 */
const Wordmark = ({ color }: { color: string }) => (
  <Svg width={116} height={38} viewBox="1 5 46 15" fill="none">
    <Path
      d="M2.5 17.5V7.8M2.5 11A3.3 3.3 0 0 1 9.1 11V17.5M9.1 11A3.3 3.3 0 0 1 15.7 11V17.5M20.6 7.8V14.1A3.5 3.5 0 0 0 27.6 14.1V7.8M27.6 14V17.5M32.5 17.5V7.8M32.5 11.6Q32.5 7.8 35.6 7.8M39.4 17.5V7.8M39.4 11A3.2 3.2 0 0 1 45.8 11V17.5"
      stroke={color}
      strokeWidth={2.7}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Svg>
);

/**
 * The person's box is held at the right and may be 360 wide at most. A long handle grows it
 * leftwards up to there, then shrinks to fit and is cut to one line.
 */
const styles = StyleSheet.create({
  card: { ...SHARE_CARD, overflow: 'hidden', backgroundColor: colors.skyTop },
  fill: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
  sky: { position: 'absolute', ...SHARE_CARD },
  wordmark: { position: 'absolute', left: 36, top: 36 },
  person: {
    position: 'absolute',
    right: 32,
    top: 28,
    maxWidth: 360,
    padding: 6,
    paddingRight: 20,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderRadius: 30,
    backgroundColor: colors.alphaWhite90,
  },
  portrait: { width: 44, height: 44, borderRadius: 22, overflow: 'hidden' },
  handle: { flexShrink: 1, color: colors.textHigh },
});
