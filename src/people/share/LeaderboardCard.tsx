/*
 * Composes the picture of somebody's place: art first, then heading, number and figures, all
 * within `ShareCardFrame`. Later children are drawn over earlier ones, so the texts must stay
 * after the art. The figures arrive as finished strings, and the place alone is formatted here.
 */
import { StyleSheet } from 'react-native';
import { groupedNumber } from '../../money/format';
import { murnAssets } from '../../ui/murnAssets';
import { colors } from '../../ui/theme';
import { CardArt } from './CardArt';
import { CardFigures } from './CardFigures';
import { CardText, figureSize } from './CardText';
import { ShareCardFrame, type SharingPerson } from './ShareCardFrame';

export type LeaderboardShareCard = SharingPerson & {
  rank: number;
  winRate: string;
  trades: string;
  pnl: string;
  /**
   * Sets the colour of the P&L; the sign within `pnl` is not looked at.
   */
  positive: boolean;
};

/** A place on the leaderboard as a picture to post. */
export function LeaderboardCard({ d }: { d: LeaderboardShareCard }) {
  // Its length decides its size. "#100" counts 0.8 + 0.45 + 0.8 + 0.8 = 2.85 shares, and 400 /
  // 2.85 gives 140, while "#1" would come to 320 and is held at 190.
  const place = `#${groupedNumber(d.rank)}`;
  return (
    <ShareCardFrame person={d} sky={murnAssets.pnlSky}>
      <CardArt source={murnAssets.pnl2Podium} size={250} right={48} top={130} turn={8} />
      <CardArt source={murnAssets.pnl2Murn} size={160} right={184} top={218} turn={-10} />
      <CardArt source={murnAssets.avatarPkStar} size={76} right={270} top={128} turn={-14} />
      <CardArt source={murnAssets.avatarPkStar} size={48} right={34} top={112} turn={16} />
      <CardText size={26} weight="semibold" style={styles.heading} text="On the leaderboard" />
      <CardText
        size={figureSize(place, 400, 190)}
        weight="bold"
        style={styles.place}
        text={place}
      />
      <CardFigures
        figures={[
          { label: 'Win rate', value: d.winRate },
          { label: 'Trades', value: d.trades },
          { label: 'P&L', value: d.pnl, color: d.positive ? colors.green700 : colors.red600 },
        ]}
      />
    </ShareCardFrame>
  );
}

const styles = StyleSheet.create({
  heading: { position: 'absolute', left: 36, top: 108, color: colors.white },
  place: { position: 'absolute', left: 28, top: 126, color: colors.brand },
});
