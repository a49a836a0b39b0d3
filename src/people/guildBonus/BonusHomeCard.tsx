/*
 * Turns the model made by bonusHomeCard into a promotion card of fixed height, with a layout for
 * joining, one for progress through the steps, and a calm one shared by the ready and claimed
 * states. Every layout is wrapped in Frame, which owns the press, the spoken label and the
 * scenery, and places its own art and texts absolutely on top. The caller gives the width, from
 * which each layout subtracts the room of its art. Nothing here reads the bonus itself: a card
 * changes when its model does.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DimPressable } from '../../ui/DimPressable';
import { FitText } from '../../ui/FitText';
import type { Picture } from '../../ui/Icon';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { CARD_SURFACE, colors, fonts, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { withHaptic } from '../../ui/withHaptic';
import { BONUS_ART } from './bonusArt';
import type { BonusHomeCardModel, BonusStepsCard } from './bonusCards';
import { openBonusGuilds, openProfile, openTrending } from './bonusPlaces';
import { BONUS_TAGLINE } from './bonusProgress';
import { bonusStyles } from './bonusStyles';
import { Chevron } from './Chevron';
import { ProgressRingStep } from './ProgressRingStep';
import { StepNames } from './StepNames';

type Props = { model: BonusHomeCardModel; width: number };

/** The bonus among the promotions of Home. */
export function BonusHomeCard({ model, width }: Props) {
  // The kind picks the layout, and there is no default, so a new kind in BonusHomeCardModel needs
  // its own case here.
  switch (model.kind) {
    case 'join':
      return <JoinHomeCard width={width} />;
    // This kind comes from the state 'credited': the money waits in Cashback, so the press leads
    // to the profile, not to the guilds.
    case 'ready':
      return (
        <CalmCard
          width={width}
          art={BONUS_ART.dollar10}
          kicker="In your Cashback ✓"
          kickerGreen
          title="Your $10 is ready"
          cta="Claim $10"
          onPress={openProfile}
        />
      );
    case 'claimed':
      return (
        <CalmCard
          width={width}
          art={BONUS_ART.check}
          tilt={10}
          kicker="Bonus claimed ✓"
          kickerGreen
          title="$10 is in your balance"
          cta="Find a market"
          onPress={openTrending}
        />
      );
    // The one kind that carries data of its own, so the whole model is passed on.
    case 'steps':
      return <StepsHomeCard model={model} width={width} />;
  }
}

type FrameProps = { width: number; label: string; onPress: () => void; children: ReactNode };

/**
 * The scenery is rendered before the children, so they paint over it. The label speaks for the
 * whole card because the press covers all of it; a layout that changes its texts has to change its
 * label too.
 */
const Frame = ({ width, label, onPress, children }: FrameProps) => (
  <DimPressable
    pressedOpacity={0.92}
    accessibilityLabel={label}
    onPress={withHaptic(onPress)}
    style={[styles.card, { width }]}
  >
    <GrassSky />
    {children}
  </DimPressable>
);

/**
 * The sky, a white veil at 35% that pales it so dark text stays readable, and the hills stretched
 * along the bottom edge. The order matters: the hills come after the veil and keep their full
 * colour. It fills whatever parent it is put in, and being mere decoration it spreads the unspoken
 * props.
 */
export const GrassSky = () => (
  <View {...unspoken} style={styles.scene}>
    <Image source={murnAssets.welcomeSky} contentFit="cover" style={StyleSheet.absoluteFill} />
    <View style={styles.veil} />
    <Image source={BONUS_ART.hills} contentFit="fill" style={styles.hills} />
  </View>
);

const Call = ({ label, style }: { label: string; style: object }) => (
  <View style={[styles.call, style]}>
    <Text allowFontScaling={false} style={styles.callText}>
      {label}
    </Text>
    <Chevron />
  </View>
);

/**
 * The text column ends 8 points before the art: 16 on the left, 104 of art and 12 on the right
 * make 132, and 140 is taken off. A card 360 wide gives 220 for text, while one 390 wide would
 * give 250 and is held at 236.
 */
export const JoinHomeCard = ({ width }: { width: number }) => (
  <Frame
    width={width}
    label={`Murn-verified guilds. ${BONUS_TAGLINE} Join now`}
    onPress={openBonusGuilds}
  >
    <Image source={BONUS_ART.dollar10} contentFit="contain" style={styles.joinArt} />
    <View style={[styles.joinTexts, { width: Math.min(236, width - 140) }]}>
      <Text allowFontScaling={false} style={styles.joinKicker}>
        Murn-verified guilds
      </Text>
      <Text allowFontScaling={false} style={styles.joinTitle}>
        Claim your
      </Text>
      <View style={styles.joinLine}>
        <View style={styles.marker}>
          <Text allowFontScaling={false} style={[styles.joinTitle, styles.marked]}>
            $10
          </Text>
        </View>
        <Text allowFontScaling={false} style={styles.joinTitle}>
          bonus!
        </Text>
      </View>
      <View style={[styles.call, styles.joinCall]}>
        <Text allowFontScaling={false} style={bonusStyles.heading}>
          Join now
        </Text>
        <Chevron size="big" />
      </View>
    </View>
  </Frame>
);

type CalmProps = {
  width: number;
  art: Picture;
  /** In degrees. */
  tilt?: number;
  kicker: string;
  kickerGreen?: boolean;
  title: string;
  cta: string;
  onPress: () => void;
};

/**
 * The kicker, title and call are also joined into the spoken label. Taking 136 off the width
 * leaves 8 points between texts and art, after 16 on the left, 96 of art and 16 on the right.
 */
export function CalmCard(props: CalmProps) {
  const { width, art, tilt, kicker, kickerGreen = false, title, cta, onPress } = props;
  // Compared with undefined, so a tilt of 0 would still count as given. Without a tilt the value
  // is false, which a style array ignores.
  const turned = tilt !== undefined && { transform: [{ rotate: `${tilt}deg` }] };
  return (
    <Frame width={width} label={`${kicker}. ${title}. ${cta}`} onPress={onPress}>
      <Image source={art} contentFit="contain" style={[styles.calmArt, turned]} />
      <View style={[styles.texts, { width: width - 136 }]}>
        <Text allowFontScaling={false} style={[styles.kicker, kickerGreen && styles.green]}>
          {kicker}
        </Text>
        <Text allowFontScaling={false} style={bonusStyles.cardTitle}>
          {title}
        </Text>
      </View>
      <Call label={cta} style={styles.calmCall} />
    </Frame>
  );
}

/**
 * The text column gives up 144: 16 on the left, 100 for the ring, 12 on the right, and 16 between
 * them, of which the glow of the ring may use 12. The title may take two lines, and the line under
 * it shrinks to 80% at the least before it is cut.
 */
const StepsHomeCard = ({ model, width }: { model: BonusStepsCard; width: number }) => {
  // Foot and call share the bottom left corner, so a model should bring one of them, as the copies
  // of bonusProgress do. With 'Deposit' as call and '3 spots left in A.' as sub the card is full:
  // the texts start at 12 rather than 16, and the call moves down from 24 to 22.
  const { ring, names, title, sub, foot, cta, done } = model;
  // Two lines of title, one under them and the call: they fit when they stand closer.
  const isFull = sub !== undefined && (cta ?? foot) !== undefined;
  return (
    <Frame width={width} label={`${title}. ${done} of 4 steps done`} onPress={openBonusGuilds}>
      <ProgressRingStep fraction={ring} />
      <View style={[styles.texts, isFull && styles.fullTexts, { width: width - 144 }]}>
        <StepNames names={names} />
        <Text
          allowFontScaling={false}
          numberOfLines={2}
          style={[bonusStyles.cardTitle, isFull && styles.fullTitle]}
        >
          {title}
        </Text>
        {sub ? (
          <FitText
            allowFontScaling={false}
            minimumFontScale={0.8}
            style={[styles.sub, sub.green && styles.green]}
          >
            {sub.text}
          </FitText>
        ) : null}
      </View>
      {foot ? (
        <Text allowFontScaling={false} style={styles.foot}>
          {foot}
        </Text>
      ) : null}
      {cta ? <Call label={cta} style={sub ? styles.callUnderSub : styles.stepsCall} /> : null}
    </Frame>
  );
};

/**
 * Spread into the styles of the foot and the calls, which differ in their distance from the
 * bottom; 16 matches the left edge of the texts.
 */
const atFoot = { position: 'absolute', left: 16 } as const;

/**
 * The height of 151 is fixed and overflow is hidden, so anything taller is clipped. This is why
 * the texts turn font scaling off, and why the offsets below have to be changed together with the
 * height.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    height: 151,
    borderRadius: 24,
    overflow: 'hidden',
    backgroundColor: colors.white,
  },
  scene: StyleSheet.absoluteFill,
  veil: { ...StyleSheet.absoluteFill, backgroundColor: colors.white, opacity: 0.35 },
  hills: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 23 },
  texts: { position: 'absolute', left: 16, top: 16, gap: 4 },
  fullTexts: { top: 12, gap: 2 },
  fullTitle: { lineHeight: 24 },
  kicker: { ...textStyles.captionStrong, fontFamily: fonts.semibold, color: colors.slate600 },
  green: { fontFamily: fonts.semibold, color: colors.greenDark },
  sub: { ...textStyles.bodySmallStrong, color: colors.slate600 },
  foot: {
    ...atFoot,
    bottom: 24,
    ...textStyles.bodySmallStrong,
    fontFamily: fonts.semibold,
    color: colors.textHigh,
  },
  call: { flexDirection: 'row', alignItems: 'center' },
  callText: { ...textStyles.subheading, fontFamily: fonts.bold, color: colors.textHigh },
  calmCall: { ...atFoot, bottom: 26 },
  stepsCall: { ...atFoot, bottom: 24 },
  callUnderSub: { ...atFoot, bottom: 22 },
  calmArt: { position: 'absolute', right: 16, top: 27, width: 96, height: 96 },
  joinArt: { position: 'absolute', right: 12, top: 22, width: 104, height: 104 },
  joinTexts: { position: 'absolute', left: 16, top: 15, bottom: 15 },
  joinKicker: {
    ...textStyles.bodySmallStrong,
    fontFamily: fonts.semibold,
    marginBottom: 5,
    color: colors.slate600,
  },
  joinTitle: {
    ...textStyles.display,
    lineHeight: 31,
    letterSpacing: -1.1,
    color: colors.textHigh,
  },
  joinLine: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  marker: {
    paddingHorizontal: 8,
    backgroundColor: '#c4f542',
    borderTopLeftRadius: 8,
    borderTopRightRadius: 10,
    borderBottomRightRadius: 11,
    borderBottomLeftRadius: 7,
    transform: [{ rotate: '-4deg' }],
  },
  marked: { color: '#0b1f05' },
  joinCall: { marginTop: 'auto' },
});
