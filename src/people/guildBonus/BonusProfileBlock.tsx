/*
 * Shows the bonus inside the rewards card of the profile: whose guild it is, the $10.00 with its
 * state, the step names while steps are open, and a note on what comes next. All wording and the
 * choice of picture come from bonusProfile, which works on the progress held by the hook. A press
 * anywhere on the block opens the bonus guilds.
 */
import { StyleSheet, Text, View } from 'react-native';
import { DimPressable } from '../../ui/DimPressable';
import { Image } from '../../ui/Image';
import { colors, fonts, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { VerifiedCheck } from '../guilds/GuildVerifiedMark';
import { BONUS_ART } from './bonusArt';
import { bonusProfile } from './bonusCards';
import { openBonusGuilds } from './bonusPlaces';
import { bonusStyles } from './bonusStyles';
import { Chevron } from './Chevron';
import { StepNames } from './StepNames';
import { useGuildBonusScreens } from './useGuildBonus';

/** A part of the rewards card; it brings the divider to what follows. */
export function BonusProfileBlock() {
  const model = bonusProfile(useGuildBonusScreens().progress);
  // Without a spot there is no model. The divider goes away together with the block, so the
  // rewards card never starts with a stray line.
  if (!model) return null;
  // The art is a key of BONUS_ART, not a picture, and 'gift' is also the one that gets tilted. The
  // names are null once the money is credited or claimed, which drops the row of steps.
  const { art, kicker, verified, state, names, note } = model;
  return (
    <>
      <DimPressable
        pressedOpacity={0.7}
        accessibilityLabel={`${kicker}. Open Bonus guilds`}
        onPress={withHaptic(openBonusGuilds)}
        style={styles.block}
      >
        <View style={styles.head}>
          <Image
            source={BONUS_ART[art]}
            contentFit="contain"
            style={[styles.art, art === 'gift' && styles.tilted]}
          />
          <View style={bonusStyles.fill}>
            <View style={styles.line}>
              <Text numberOfLines={1} style={styles.kicker}>
                {kicker}
              </Text>
              {verified ? <VerifiedCheck size={12} /> : null}
            </View>
            <View style={styles.amountLine}>
              <Text style={styles.amount}>$10.00</Text>
              <Text style={[bonusStyles.line, state.green && styles.green]}>{state.text}</Text>
            </View>
          </View>
          <Chevron size="big" color={colors.slate600} />
        </View>
        {names ? <StepNames names={names} /> : null}
        <Text style={bonusStyles.note}>{note}</Text>
      </DimPressable>
      <View style={styles.divider} />
    </>
  );
}

/**
 * The kicker may shrink, so a long guild name is cut with an ellipsis and the check mark beside it
 * keeps its place.
 */
const styles = StyleSheet.create({
  block: { padding: 16, gap: 8 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  art: { width: 40, height: 40 },
  tilted: { transform: [{ rotate: '-12deg' }] },
  line: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  kicker: { flexShrink: 1, ...textStyles.bodySmall, color: colors.slate600 },
  amountLine: { flexDirection: 'row', alignItems: 'baseline', gap: 6 },
  amount: { ...textStyles.title, fontFamily: fonts.medium, color: colors.textHigh },
  green: { color: colors.greenDark },
  divider: { alignSelf: 'stretch', height: 1, backgroundColor: colors.borderLow },
});
