/*
 * Draws a podium of three places in the sky hero, with avatars, name plates and optional amounts.
 * All positions come from one fixed table, which is gone through once for each layer: pedestals,
 * their tops, avatars, then names, so that no pedestal covers a person. Pedestals are drawn even
 * for empty places, people only where a slot is filled. Names and their loading bones share one
 * plate, and so stand in the same spot.
 */
import { Fragment, type ReactNode } from 'react';
import { StyleSheet, Text, View, type ViewStyle } from 'react-native';
import type { SkyHold } from '../markets/HeroSky';
import { BalloonAvatar } from '../ui/BalloonAvatar';
import { Icon, type Picture } from '../ui/Icon';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { colors, fonts, textStyles } from '../ui/theme';
import { HeroFrame } from './HeroFrame';

/**
 * Spread whole onto `BalloonAvatar`, so a field added here reaches it as a prop too.
 */
export type PodiumSlot = {
  name: string;
  /**
   * Already formatted text. Guild slots of the leaderboard carry it and trader slots don't;
   * without it nothing hangs below the plate.
   */
  amount?: string;
  art?: Picture;
  photo?: Picture;
  photoUri?: string | null;
};

/** From the lower left corner of the stage. */
const box = (left: number, bottom: number, width: number, height = width) =>
  ({ position: 'absolute', left, bottom, width, height }) as const;

/** Back to front. */
const PLACES = [
  {
    n: 2,
    pedestal: { source: murnAssets.co2Pedestal2, style: box(32.45, 0, 86.8, 138.2) },
    top: { style: box(25, 83.8, 101.7, 58.7), side: 58.7 },
    avatar: { size: 69, style: { position: 'absolute', left: 37, bottom: 116.5 } },
    name: { position: 'absolute', left: 14, width: 120, bottom: 68 },
  },
  {
    n: 3,
    pedestal: { source: murnAssets.co2Pedestal3, style: box(273.45, -27, 86.8, 138.2) },
    top: { style: box(266, 56.8, 101.7, 58.7), side: 58.7 },
    avatar: { size: 57, style: { position: 'absolute', left: 288, bottom: 91.5 } },
    name: { position: 'absolute', left: 258, width: 120, bottom: 43 },
  },
  {
    n: 1,
    pedestal: { source: murnAssets.co2Pedestal1, style: box(137.15, 0.4, 118.3, 188.3) },
    top: { style: box(127, 114.5, 138.6, 80), side: 80 },
    avatar: { size: 89, style: { position: 'absolute', left: 152, bottom: 162.5 } },
    name: { position: 'absolute', left: 0, right: 0, bottom: 114.5 },
  },
] as const;

/** How much larger the system may make texts that stand in a drawn place. */
const MOST_GROWTH = 1.3;

type Props = {
  /** The first place first; null leaves one empty. */
  top: readonly (PodiumSlot | null)[];
  /**
   * Height of what lies over the hero. `HeroFrame` adds it to its own height and the controls
   * start 12 below it, so 150 puts them at 162.
   */
  topOffset: number;
  skyHold?: SkyHold;
  /**
   * Shows bones only while the first place is empty, so they never cover a leader who is already
   * drawn.
   */
  loading?: boolean;
  /** Controls over the podium. */
  children?: ReactNode;
};

export function PodiumHero({ top, topOffset, skyHold, loading = false, children }: Props) {
  // The table is in painting order, 2, 3, 1, so a slot is found by its number and not by its
  // position: place 2 takes `top[1]`. A null and a list that is too short both drop the place.
  // From [A, null, C] come slots for 3 and 1, and the second pedestal stays bare.
  const slots = PLACES.flatMap((place) => {
    const slot = top[place.n - 1];
    return slot ? [{ ...place, slot }] : [];
  });
  // The stage fills the frame but its places are measured from the bottom, so a larger `topOffset`
  // adds sky above and leaves the podium where it was.
  return (
    <HeroFrame topOffset={topOffset} skyHold={skyHold}>
      <View style={styles.stage}>
        {PLACES.map(({ n, pedestal }) => (
          <Image key={n} {...pedestal} contentFit="fill" />
        ))}
        {PLACES.map(({ n, top: { style, side } }) => (
          <View key={n} style={[style, styles.topBox]}>
            <View style={[styles.top, { width: side, height: side, borderRadius: side / 4 }]} />
          </View>
        ))}
        {slots.map(({ n, avatar, slot }) => (
          <BalloonAvatar key={n} {...avatar} {...slot} />
        ))}
        {slots.map(({ n, name, slot }) => (
          <PodiumName key={n} n={n} slot={slot} style={name} />
        ))}
        {loading && !top[0] ? (
          <SkeletonGroup style={styles.fill}>
            {PLACES.map(({ n, avatar: { size, style }, name }) => (
              <Fragment key={n}>
                <Bone
                  width={size}
                  height={size}
                  radius={Math.ceil(size / 2)}
                  style={[style, styles.paleBone]}
                />
                <PodiumNameSkeleton n={n} style={name} />
              </Fragment>
            ))}
          </SkeletonGroup>
        ) : null}
      </View>
      <View style={[styles.controls, { top: topOffset + 12 }]}>{children}</View>
    </HeroFrame>
  );
}

/**
 * `n` is the number printed in the crown, and 1 also gets the wider plate. `style` brings the
 * position on the stage.
 */
type PlaceProps = { n: number; style?: ViewStyle };

/**
 * A long name is cut to one line. The plate's limit of 112 less 12 of padding on either side
 * leaves 88 for the text, or 126 for the first place.
 */
export const PodiumName = ({ slot, ...place }: PlaceProps & { slot: PodiumSlot }) => (
  <NamePlate {...place} amount={slot.amount}>
    <Text numberOfLines={1} maxFontSizeMultiplier={MOST_GROWTH} style={styles.plateName}>
      {slot.name}
    </Text>
  </NamePlate>
);

/**
 * Passes no amount, so nothing hangs below the plate while loading. The bone of 56 and the padding
 * make a plate 80 wide.
 */
export const PodiumNameSkeleton = (place: PlaceProps) => (
  <NamePlate {...place}>
    <Bone width={56} height={10} />
  </NamePlate>
);

type PlateProps = PlaceProps & { amount?: string; children: ReactNode };

/**
 * The place number doesn't follow the system's text size, because its crown has a fixed height of
 * 20. The amount may grow, as nothing encloses it.
 */
const NamePlate = ({ n, style, amount, children }: PlateProps) => (
  <View style={[styles.name, style]}>
    <View style={styles.crown}>
      <Icon source={murnAssets.co2Crown} size={12} />
      <Text allowFontScaling={false} style={styles.place}>
        {n}
      </Text>
    </View>
    <View style={[styles.plate, n === 1 && styles.firstPlate]}>{children}</View>
    {amount ? (
      <Text maxFontSizeMultiplier={MOST_GROWTH} style={styles.amount}>
        {amount}
      </Text>
    ) : null}
  </View>
);

/**
 * The sizes in `topBox` and `top` belong to those in the table. A square of side 80 turned by 45
 * degrees is 113.1 across; stretched by √1.5 it becomes 138.6 wide, and pressed by √0.5 it becomes
 * 80 high, which is the box of the first place. Changing a side without its box, or one scale
 * alone, moves the tops off their pedestals.
 */
const styles = StyleSheet.create({
  fill: StyleSheet.absoluteFill,
  stage: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: '50%',
    width: 393,
    marginLeft: -196.5,
  },
  // A square lying flat, seen at an angle. Android draws no skewed view, but one that is turned
  // inside one that is stretched.
  topBox: {
    alignItems: 'center',
    justifyContent: 'center',
    transform: [{ scaleX: Math.sqrt(1.5) }, { scaleY: Math.sqrt(0.5) }],
  },
  top: { backgroundColor: colors.white, transform: [{ rotate: '45deg' }] },
  paleBone: { backgroundColor: colors.alphaWhite70 },
  controls: { position: 'absolute', left: 0, right: 0, alignItems: 'center' },
  name: { alignItems: 'center', gap: 4 },
  crown: {
    height: 20,
    paddingHorizontal: 6,
    borderRadius: 10,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    backgroundColor: colors.neonGreen100,
  },
  place: { ...textStyles.badge, color: colors.neonGreen700 },
  plate: {
    height: 30,
    maxWidth: 112,
    paddingHorizontal: 12,
    borderRadius: 15,
    justifyContent: 'center',
    backgroundColor: colors.white,
    boxShadow: '0px 4px 10px rgba(29,41,61,0.10)',
  },
  firstPlate: { maxWidth: 150 },
  plateName: { ...textStyles.bodySmall, color: colors.textHigh },
  // Hangs below its place, so that the plate stays where it is with or without it.
  amount: {
    position: 'absolute',
    top: '100%',
    marginTop: 4,
    ...textStyles.bodySmallStrong,
    fontFamily: fonts.semibold,
    color: colors.textHigh,
  },
});
