/*
 * Composes the picture of one position: art, a panel with the market, a tilted stamp with the main
 * result, and a row of figures. Gain and loss share the layout but differ in sky, ink, art and
 * tone, all of which go by `positive`. The texts are drawn as they come, so whoever fills the card
 * must keep them in line with that flag.
 */
import { Image, StyleSheet, View } from 'react-native';
import { murnAssets } from '../../ui/murnAssets';
import { colors } from '../../ui/theme';
import { CardArt } from './CardArt';
import { CardFigures } from './CardFigures';
import { CardText, figureSize } from './CardText';
import type { PnlShareCard } from './pnlShareCard';
import { ShareCardFrame } from './ShareCardFrame';

/** A position's profit or loss as a picture to post. */
export function PnlCard2({ d }: { d: PnlShareCard }) {
  // Shared by the stamp's border, its text and the last figure, so that these cannot disagree.
  const tone = d.positive ? colors.green700 : colors.red600;
  // The stamp's text shrinks to stay within 400. One such as "-$12.50" counts 4.9 shares and gets
  // size 81, while "+$5" counts 2.4 and stops at the limit of 88.
  return (
    <ShareCardFrame
      person={d}
      sky={d.positive ? murnAssets.pnlSky : murnAssets.inRankSky}
      ink={d.positive ? colors.white : colors.navy}
    >
      {d.positive ? (
        <>
          <CardArt source={murnAssets.pnl2Coin} size={60} right={132} top={118} turn={-14} />
          <CardArt source={murnAssets.pnl2Coin} size={88} right={30} top={132} turn={16} />
          <CardArt source={murnAssets.pnl2MurnBig} size={260} right={22} top={206} turn={-8} />
        </>
      ) : (
        <CardArt source={murnAssets.pnl2MurnBig} size={230} right={24} top={240} turn={16} />
      )}
      <View style={styles.market}>
        {d.thumbUri ? <Image source={{ uri: d.thumbUri }} style={styles.thumb} /> : null}
        <View style={styles.texts}>
          <CardText
            size={22}
            weight="semibold"
            numberOfLines={2}
            style={styles.title}
            text={d.marketTitle}
          />
          <CardText size={16} style={styles.date} text={d.dateLabel} />
        </View>
      </View>
      <View style={[styles.stamp, { borderColor: tone }]}>
        <CardText
          size={figureSize(d.pnlBig, 400, 88)}
          weight="bold"
          style={{ color: tone }}
          text={d.pnlBig}
        />
      </View>
      <CardFigures
        figures={[
          { label: 'Entry', value: d.entry },
          { label: 'Exit', value: d.exit },
          { label: d.estimated ? 'Est. P&L' : 'P&L', value: d.pnlPct, color: tone },
        ]}
      />
    </ShareCardFrame>
  );
}

/**
 * Places are absolute, so the parts do not push each other away. A title of two lines (56) with a
 * date of one (20) and the padding (20) makes the market panel 96 high, which ends at 196 and
 * clears the stamp at 224. A third line would use up that gap.
 */
const styles = StyleSheet.create({
  market: {
    position: 'absolute',
    left: 32,
    top: 100,
    maxWidth: 500,
    padding: 10,
    paddingRight: 24,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    borderRadius: 30,
    backgroundColor: colors.alphaWhite90,
  },
  thumb: { width: 72, height: 72, borderRadius: 20 },
  texts: { flexShrink: 1, paddingLeft: 4 },
  title: { color: colors.textHigh },
  date: { color: colors.slate600 },
  stamp: {
    position: 'absolute',
    left: 36,
    top: 224,
    paddingHorizontal: 24,
    borderWidth: 7,
    borderRadius: 28,
    backgroundColor: colors.white,
    transform: [{ rotate: '-3deg' }],
  },
});
