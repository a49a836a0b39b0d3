/*
 * Draws a grey card with a picture, a title and a line, for cases where the bonus isn't simply on
 * offer. The same content goes into a plain view or a pressable one, depending on whether the
 * notice leads to the bonus guilds.
 */
import { Text, View } from 'react-native';
import { BONUS_ART } from '../../people/guildBonus/bonusArt';
import { openBonusGuilds } from '../../people/guildBonus/bonusPlaces';
import { bonusStyles } from '../../people/guildBonus/bonusStyles';
import { DimPressable } from '../../ui/DimPressable';
import { Image } from '../../ui/Image';
import { withHaptic } from '../../ui/withHaptic';

export type BonusNotice = {
  /**
   * Picks between the grey versions of two pictures. A value other than 'shield' falls to the
   * star.
   */
  art: 'star' | 'shield';
  title: string;
  line: string;
  /** Pressing it leads to the bonus guilds. */
  opensList?: boolean;
};

type Props = { notice: BonusNotice; width?: number };

export function BonusNoticeCard({ notice: { art, title, line, opensList }, width }: Props) {
  // Without a `width` the card takes its size from its parent and the shared styles.
  const style = [bonusStyles.card, bonusStyles.row, { width }];
  const content = (
    <>
      <Image
        source={art === 'shield' ? BONUS_ART.shieldGrey : BONUS_ART.starGrey}
        contentFit="contain"
        style={bonusStyles.art}
      />
      <View style={bonusStyles.fill}>
        <Text style={bonusStyles.strong}>{title}</Text>
        {line ? <Text style={bonusStyles.line}>{line}</Text> : null}
      </View>
    </>
  );
  // A card that leads nowhere must not be a button, or screen readers would offer a press that
  // does nothing.
  if (!opensList) return <View style={style}>{content}</View>;
  return (
    <DimPressable
      pressedOpacity={0.85}
      accessibilityLabel={`${title}. ${line}`}
      onPress={withHaptic(openBonusGuilds)}
      style={style}
    >
      {content}
    </DimPressable>
  );
}
