/*
 * Draws the top of the referral page: a picture, the invitation, the code with its copy and share
 * buttons, and a link to learn more. The code's size is worked out from the page width and the
 * device's font scale, using measures that the styles below share with that calculation. No state
 * is kept here: each press goes back to the caller through a callback wrapped in withHaptic.
 */
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import type { SkyHold } from '../markets/HeroSky';
import { Icon, type Picture } from '../ui/Icon';
import { Image } from '../ui/Image';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { usePageWidth } from '../ui/pageWidth';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import { HeroFrame } from './HeroFrame';
import {
  fitReferralCode,
  REFERRAL_CARD_PAD_H,
  REFERRAL_CODE_MAX_FONT_MULTIPLIER,
  REFERRAL_HERO_PADDING,
  REFERRAL_ROW_GAP,
  REFERRAL_ROW_LEAD,
  referralCodeRoom,
} from './referralCode';

type Props = {
  /**
   * Drawn as it is given, so it may be a placeholder. The buttons go by `isUnknown` and not by
   * this text, so the two props have to agree.
   */
  code: string;
  /** The code isn't known yet: nothing can be done with it. */
  isUnknown: boolean;
  topOffset: number;
  skyHold?: SkyHold;
  onCopy: () => void;
  onShare: () => void;
  onLearnMore: () => void;
};

/** The code fits its row only as long as no text grows further than this. */
const capped = { maxFontSizeMultiplier: REFERRAL_CODE_MAX_FONT_MULTIPLIER };

/**
 * While the code is unknown, Copy and Share are disabled, but "Learn more" still works.
 */
export function ReferralHero(props: Props) {
  const { code, isUnknown, topOffset, skyHold, onCopy, onShare, onLearnMore } = props;
  const width = usePageWidth();
  const { fontScale } = useWindowDimensions();
  // `wrap` only decides the line limit: one line if the code fits, no limit if it has to break.
  // The rest is style, and it comes after `styles.code` in the array so that it wins over the
  // title's own values. The font scale goes in because the system's text setting enlarges the code
  // as well.
  const { wrap, ...fit } = fitReferralCode(code, referralCodeRoom(width), fontScale);
  return (
    <HeroFrame topOffset={topOffset} skyHold={skyHold}>
      <View style={styles.body}>
        <View style={styles.group}>
          <View style={styles.window}>
            <Image source={murnAssets.co2Envelope} contentFit="fill" style={styles.envelope} />
          </View>
          <Text {...capped} accessibilityRole="header" style={styles.title}>
            Invite your friends
          </Text>
          <Text {...capped} style={styles.text}>
            Share Murn with your referral code
          </Text>
        </View>
        <View style={styles.group}>
          <View style={styles.card}>
            <Text {...capped} style={styles.text}>
              Your code
            </Text>
            <View style={styles.row}>
              <Text
                {...capped}
                numberOfLines={wrap ? undefined : 1}
                selectable
                style={[styles.code, fit]}
              >
                {code}
              </Text>
              <CodeButton
                label="Copy code"
                icon={murnAssets.co2Copy18}
                disabled={isUnknown}
                onPress={onCopy}
              />
              <CodeButton
                label="Share code"
                icon={murnAssets.co2Share18}
                disabled={isUnknown}
                onPress={onShare}
              />
            </View>
          </View>
          <InteractionPressable
            accessibilityRole="button"
            hitSlop={12}
            onPress={withHaptic(onLearnMore)}
          >
            <Text {...capped} style={styles.more}>
              Learn more
            </Text>
          </InteractionPressable>
        </View>
      </View>
    </HeroFrame>
  );
}

type ButtonProps = { label: string; icon: Picture; disabled: boolean; onPress: () => void };

/**
 * The button is 32 high, and 6 more above and below make 44 for the finger. The sides get no such
 * extra, since the code and the other button stand right next to it.
 */
const CodeButton = ({ label, icon, disabled, onPress }: ButtonProps) => (
  <InteractionPressable
    accessibilityRole="button"
    accessibilityLabel={label}
    disabled={disabled}
    hitSlop={{ top: 6, bottom: 6 }}
    onPress={withHaptic(onPress)}
    style={styles.button}
  >
    <Icon source={icon} size={18} />
  </InteractionPressable>
);

/**
 * The REFERRAL_ paddings and gaps come from the module that also works out the room for the code;
 * a plain number in their place would let layout and fitting drift apart. In the row only the code
 * may shrink, as the buttons keep their 32. The envelope is larger than its window, which clips
 * it: of 121 by 217, a part of 95 by 96 shows, with 13 cut off on either side, 58 above and 63
 * below.
 */
const styles = StyleSheet.create({
  body: {
    ...StyleSheet.absoluteFill,
    paddingHorizontal: REFERRAL_HERO_PADDING,
    paddingBottom: 28,
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 24,
  },
  group: { maxWidth: '100%', alignItems: 'center', gap: 8 },
  window: { width: 95, height: 96, borderRadius: 12, overflow: 'hidden' },
  envelope: { position: 'absolute', left: -13, top: -58, width: 121, height: 217 },
  title: { ...textStyles.title, textAlign: 'center', color: colors.textHigh },
  text: { ...textStyles.caption, maxWidth: 316, textAlign: 'center', color: colors.textMid },
  card: {
    ...CARD_SURFACE,
    minWidth: 210,
    maxWidth: '100%',
    paddingHorizontal: REFERRAL_CARD_PAD_H,
    paddingVertical: 12,
    borderRadius: 18,
    alignItems: 'center',
    backgroundColor: 'rgba(255,255,255,0.8)',
  },
  row: {
    paddingLeft: REFERRAL_ROW_LEAD,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: REFERRAL_ROW_GAP,
  },
  code: { flexShrink: 1, ...textStyles.title, textAlign: 'center', color: colors.textHigh },
  button: { width: 32, height: 32, flexShrink: 0, alignItems: 'center', justifyContent: 'center' },
  more: { ...textStyles.bodySmallStrong, color: colors.primary },
});
