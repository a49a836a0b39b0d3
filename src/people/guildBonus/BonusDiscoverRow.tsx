/*
 * Draws the bonus as one pressable row that leads to the bonus guilds. The progress held by the
 * hook goes through bonusDiscoverLine, and the sentence that comes back decides both whether the
 * row appears and what it says under the tagline.
 */
import { Text, View } from 'react-native';
import { DimPressable } from '../../ui/DimPressable';
import { Image } from '../../ui/Image';
import { colors } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { BONUS_ART } from './bonusArt';
import { bonusDiscoverLine } from './bonusCards';
import { openBonusGuilds } from './bonusPlaces';
import { BONUS_TAGLINE } from './bonusProgress';
import { bonusStyles } from './bonusStyles';
import { Chevron } from './Chevron';
import { useGuildBonusScreens } from './useGuildBonus';

export function BonusDiscoverRow() {
  const line = bonusDiscoverLine(useGuildBonusScreens().progress);
  // No sentence comes back while there is no progress to show or once the bonus is claimed, and
  // the row then takes no space.
  if (!line) return null;
  return (
    <DimPressable
      pressedOpacity={0.85}
      accessibilityLabel={`${BONUS_TAGLINE} ${line}`}
      onPress={withHaptic(openBonusGuilds)}
      style={[bonusStyles.card, bonusStyles.row]}
    >
      <Image source={BONUS_ART.dollar10} contentFit="contain" style={bonusStyles.art} />
      <View style={bonusStyles.fill}>
        <Text style={bonusStyles.strong}>{BONUS_TAGLINE}</Text>
        <Text style={bonusStyles.line}>{line}</Text>
      </View>
      <Chevron size="big" color={colors.slate600} />
    </DimPressable>
  );
}
