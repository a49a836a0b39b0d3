/*
 * Draws overlapping faces and one sentence about the holders. With a known total it reads like
 * "mira & 6 others holding this market"; otherwise it says "Top holders include mira" and gives no
 * number. The avatars and their seeds are parallel lists, matched by index, and a missing seed is
 * made up from the lead's name and the place.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { TradersSummary } from '../../markets/types';
import { FitText } from '../../ui/FitText';
import { colors, fonts, textStyles } from '../../ui/theme';
import { UserAvatar } from '../../ui/UserAvatar';

const FACES = 3;

/** Who holds the market, largest holder first. */
export function HeroHolders({ traders }: { traders: TradersSummary }) {
  const { lead, others, avatars, avatarSeeds, totalKnown } = traders;
  return (
    <View style={styles.line}>
      <View style={styles.faces}>
        {avatars.slice(0, FACES).map((uri, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: holders without a photo differ only by place
          <View key={index} style={[styles.face, index > 0 && styles.tucked]}>
            <UserAvatar size={16} uri={uri} seed={avatarSeeds[index] ?? `${lead}-${index}`} />
          </View>
        ))}
      </View>
      <FitText minimumFontScale={0.75} style={styles.text}>
        {totalKnown ? `${lead}${others > 0 ? ` & ${others} others ` : ' '}` : 'Top holders '}
        <Text style={styles.rest}>{totalKnown ? 'holding this market' : `include ${lead}`}</Text>
      </FitText>
    </View>
  );
}

/**
 * A face is 20 wide: an avatar of 16 plus a border of 2 on each side. Each later face is pulled
 * back by 8, so three take up 20 + 12 + 12 = 44.
 */
const styles = StyleSheet.create({
  line: {
    marginHorizontal: 16,
    paddingTop: 12,
    paddingBottom: 16,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    borderTopWidth: 1,
    borderTopColor: colors.borderMid,
  },
  faces: { flexDirection: 'row' },
  face: {
    width: 20,
    height: 20,
    borderRadius: 10,
    borderWidth: 2,
    borderColor: colors.white,
    overflow: 'hidden',
  },
  tucked: { marginLeft: -8 },
  text: {
    flexShrink: 1,
    ...textStyles.captionStrong,
    color: colors.textHigh,
  },
  rest: { fontFamily: fonts.regular, color: colors.alphaDark60 },
});
