/*
 * Shows the welcome pictures flying in from afar while they sway gently. `useWelcomeFlight` owns
 * one animated value per picture, 0 for far and 1 for landed, and its result goes to
 * `WelcomeScene` as `flight`; the pictures stay far until the owner calls `flyIn`. The scene adds
 * one shared `bob` value and sizes from the window, and `Flying` joins progress and bob in a
 * single transform. Objects and their values are paired by their index in `WELCOME_OBJECTS`.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import {
  Animated,
  Easing,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { Image } from './Image';
import { murnAssets } from './murnAssets';
import { nativeDriver } from './nativeDriver';
import { DESIGN_WIDTH } from './theme';
import { unspoken } from './unspoken';
import { useLatest } from './useLatest';
import { useReduceMotion } from './useReduceMotion';
import {
  type Flight,
  HERO,
  HERO_FAR_SCALE,
  heroFlight,
  objectFlight,
  WELCOME_FLY_EASING,
  WELCOME_OBJECTS,
  type WelcomeObject,
} from './welcomeFlight';

/**
 * Delay added per object: the one at index 3 sets off 120 ms after the hero, which starts at once.
 */
const STAGGER_MS = 40;
const HERO_MS = 950;
/**
 * Length of one leg of the sway; there and back takes 7600 ms.
 */
const BOB_MS = 3800;
const SKY_FADE_MS = 300;

/** The flight of the welcome pictures: `flyIn` brings them near, once. */
export function useWelcomeFlight() {
  const reduceMotion = useReduceMotion();
  const [near, setNear] = useState(false);
  // The lazy initialiser keeps the same animated value across renders; a new one per render would
  // lose the flight's progress.
  const [hero] = useState(() => new Animated.Value(0));
  const [objects] = useState(() => WELCOME_OBJECTS.map(() => new Animated.Value(0)));
  // A ref rather than state, so that a second call is turned away even before the next render.
  const flown = useRef(false);
  // Read when the flight starts. A setting that is not yet known counts as motion allowed here,
  // whereas `useBob` waits for a definite answer.
  const still = useLatest(reduceMotion === true);

  const flyIn = useCallback(() => {
    if (flown.current) return;
    flown.current = true;
    // Set at take-off, not on landing: the pictures swap their far blur for the near one as the
    // flight begins.
    setNear(true);
    // With reduced motion both times are 0, so the pictures take their places without a visible
    // flight.
    const fly = (value: Animated.Value, duration: number, delay: number) =>
      Animated.timing(value, {
        toValue: 1,
        duration: still.current ? 0 : duration,
        delay: still.current ? 0 : delay,
        easing: WELCOME_FLY_EASING,
        useNativeDriver: nativeDriver,
      });
    Animated.parallel([
      fly(hero, HERO_MS, 0),
      ...WELCOME_OBJECTS.flatMap(({ duration }, index) => {
        const progress = objects[index];
        // An index lookup may be undefined to the type checker; the empty array lets `flatMap`
        // drop such an entry.
        return progress ? [fly(progress, duration, index * STAGGER_MS)] : [];
      }),
    ]).start();
  }, [hero, objects, still]);

  return { near, hero, objects, flyIn };
}

function useBob() {
  const reduceMotion = useReduceMotion();
  const [bob] = useState(() => new Animated.Value(0));
  useEffect(() => {
    // Sways only once reduced motion is known to be off. Until then `bob` rests at 0, which is the
    // first end of each picture's range.
    if (reduceMotion !== false) return;
    // An endless animation that counted as an interaction would hold back work that waits for
    // interactions to finish.
    const leg = (toValue: number) =>
      Animated.timing(bob, {
        toValue,
        duration: BOB_MS,
        easing: Easing.inOut(Easing.sin),
        useNativeDriver: nativeDriver,
        isInteraction: false,
      });
    // The second leg ends at 0, where the next round begins, so the loop has no jump.
    const loop = Animated.loop(Animated.sequence([leg(1), leg(0)]));
    loop.start();
    return () => loop.stop();
  }, [bob, reduceMotion]);
  return bob;
}

/** The widest that a phone is for its height. */
const WIDEST_PHONE = 9 / 16;

/** The scene is drawn for a phone: in a wide window it stays as large as the height allows. */
export function useSceneScale() {
  const { width, height } = useWindowDimensions();
  // A window of 360 by 800 uses its full width of 360, while one of 1000 by 800 is held to 800 * 9
  // / 16 = 450.
  return Math.min(width, height * WIDEST_PHONE) / DESIGN_WIDTH;
}

type SceneProps = {
  flight: ReturnType<typeof useWelcomeFlight>;
  /** Draws the lighter sky that suits a card in front of it. */
  veiled?: boolean;
  /** Moves the layer of the brand picture. */
  heroShift?: Animated.AnimatedInterpolation<number>;
};

/** The sky with its six objects and the brand picture. Takes no touches. */
export function WelcomeScene({ flight, veiled = false, heroShift }: SceneProps) {
  // The full width centres the scene: at 1000 by 800 it is drawn 450 wide and begins at 275. The
  // hero's top is a share of the window's height, unlike the objects, whose tops follow the scale.
  const { width, height } = useWindowDimensions();
  const scale = useSceneScale();
  const bob = useBob();
  const side = HERO.near * scale;
  return (
    <View {...unspoken} style={styles.scene}>
      <Image source={murnAssets.sky} contentFit="cover" style={styles.layer} />
      <Image
        source={veiled ? murnAssets.skyOverlay2 : murnAssets.skyOverlay}
        contentFit="cover"
        transition={SKY_FADE_MS}
        style={styles.layer}
      />
      {WELCOME_OBJECTS.map((object, index) => (
        <FlyingObject
          key={object.key}
          object={object}
          index={index}
          progress={flight.objects[index]}
          near={flight.near}
          scale={scale}
          left={(width - DESIGN_WIDTH * scale) / 2}
          bob={bob}
        />
      ))}
      <Animated.View
        style={[styles.layer, heroShift && { transform: [{ translateY: heroShift }] }]}
      >
        <Flying
          flight={heroFlight(scale)}
          progress={flight.hero}
          bob={bob}
          range={[-3.5, 3.5]}
          turn={-7.38}
          style={[styles.hero, { top: height * HERO.top, width: side, height: side }]}
        >
          <Image
            source={murnAssets.murn}
            contentFit="cover"
            blurRadius={flight.near ? 0 : 2 / HERO_FAR_SCALE}
            style={styles.picture}
          />
        </Flying>
      </Animated.View>
    </View>
  );
}

type ObjectProps = {
  object: WelcomeObject;
  index: number;
  progress?: Animated.Value;
  near: boolean;
  scale: number;
  /** Where the scene begins. */
  left: number;
  bob: Animated.Value;
};

function FlyingObject({ object, index, progress, near, scale, left, bob }: ObjectProps) {
  if (!progress) return null;
  const { picture, turn, near: place, blur } = object;
  // The flight's scale also matters for the blur, which is enlarged along with the view: a far
  // blur of 6 at a scale of 3 is set as 2.
  const flight = objectFlight(object, scale);
  // Only a change of blur loads the picture again, so one that stays the same grows along.
  const farBlur = blur.far === blur.near ? blur.far : blur.far / flight.scale;
  // The index varies the sway so that the objects do not move in step: index 0 gets -3 to 3, index
  // 5 gets -5 to 4.
  return (
    <Flying
      flight={flight}
      progress={progress}
      bob={bob}
      range={[-3 - (index % 3), 3 + (index % 2)]}
      turn={turn}
      style={{
        position: 'absolute',
        left: left + place.x * scale,
        top: place.y * scale,
        width: place.side * scale,
        height: place.side * scale,
      }}
    >
      <Image
        source={murnAssets[picture]}
        contentFit="contain"
        blurRadius={near ? blur.near : farBlur}
        style={styles.picture}
      />
    </Flying>
  );
}

type FlyingProps = {
  flight: Flight;
  progress: Animated.Value;
  bob: Animated.Value;
  /**
   * Vertical offsets in points when `bob` is 0 and 1.
   */
  range: [number, number];
  /**
   * Fixed tilt in degrees; it is not animated.
   */
  turn: number;
  style: StyleProp<ViewStyle>;
  children: React.ReactNode;
};

/** Laid out once, where it lands: a picture that changes its size would be decoded anew each time. */
function Flying({ flight, progress, bob, range, turn, style, children }: FlyingProps) {
  const from = (far: number, near: number) =>
    progress.interpolate({ inputRange: [0, 1], outputRange: [far, near] });
  const sway = bob.interpolate({ inputRange: [0, 1], outputRange: range });
  // The moves come before the rotation and scale in the list, so they are measured in the parent's
  // own points. Placed after them, the travel would be tilted and multiplied.
  return (
    <Animated.View
      style={[
        style,
        {
          transform: [
            { translateX: from(flight.x, 0) },
            { translateY: from(flight.y, 0) },
            { translateY: sway },
            { rotate: `${turn}deg` },
            { scale: from(flight.scale, 1) },
          ],
        },
      ]}
    >
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  scene: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  layer: StyleSheet.absoluteFill,
  hero: { alignSelf: 'center' },
  // A blur spreads beyond the picture's own edges.
  picture: { width: '100%', height: '100%', overflow: 'visible' },
});
