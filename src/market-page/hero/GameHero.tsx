/*
 * Feeds the sport hero at the top of a game's page. It joins the header with the page's game, the
 * game clock, the teams' balloons and the odds chart. For the chart it adds a key with the live
 * chances of the two sides and a subject that says what they are about, and it holds the drawn
 * lines while a finger reads them.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { gameBalloons } from '../../markets/teams/matchup';
import { sideOf } from '../../money/marketSides';
import { useHeldWhile } from '../../ui/useHeldWhile';
import { useChart } from '../chart/chart';
import { sidesOf } from '../chart/chartLines';
import type { HeroChartProps } from '../chart/HeroChart';
import { useOddsChart } from '../chart/useOddsChart';
import { statusLabel } from '../marketResolution';
import { type HeroFrame, usePage } from '../page';
import { useLiveView } from '../pageLive';
import type { SportHeader, SportTeam } from '../pageView';
import { boardQuestion } from '../sports/lineGroups';
import { cleanLineTitle } from '../sports/sportLineRow';
import { useGameClock } from '../sports/useGameClock';
import { SportHero } from './SportHero';

type Props = HeroFrame & { sport: SportHeader; belowSky: ReactNode };

/** The page's game at the top of it. */
export function GameHero({ sport, ...frame }: Props) {
  const { view, resolution, game, focused } = usePage();
  const { range, onRange } = useChart();
  const told = useGameClock();
  // Until the game's own times are known, those of the header.
  const { live, period, clock } = told.clock ? told : sport;
  const { tabs } = game ?? {};
  // The props of the teams and the chart come after the frame's, so they win over any of the same
  // name. The title takes what stands before the first " - " of the board's title, and the
  // header's title if that yields nothing.
  return (
    <SportHero
      {...frame}
      {...useTeams(sport)}
      {...useGameChart()}
      category={sport.category}
      title={game?.board?.title.split(' - ')[0] || sport.title}
      live={live}
      statusLabel={statusLabel(view, resolution)}
      period={period}
      clock={clock}
      motionActive={focused}
      range={range}
      onRange={onRange}
      statLines={useMemo(() => tabs?.map(({ label }) => label) ?? [], [tabs])}
      statTab={game?.tab?.label}
      onStatTab={game?.chooseTab}
    />
  );
}

/** With their balloons, where they are known. */
function useTeams({ home, away }: SportHeader) {
  const { view, game } = usePage();
  const { gameKey = '' } = view;
  const title = game?.board?.title ?? view.title;
  // Memoized so that the teams keep their identity while neither they nor the title or key change.
  return useMemo(() => {
    const known = gameBalloons(gameKey, title);
    // A side without a known balloon keeps the header's team as it is, name included.
    const full = (team: SportTeam, side: 'home' | 'away'): SportTeam => {
      const art = known[side];
      return art ? { ...team, balloon: art.art, name: art.team } : team;
    };
    return {
      home: full(home, 'home'),
      away: full(away, 'away'),
      titleFirst: known.titleFirst,
    };
  }, [home, away, gameKey, title]);
}

function useGameChart(): HeroChartProps {
  const { id, view, game } = usePage();
  const odds = useOddsChart();
  // Read apart from the chart's own statements, which are left at the page's once the market is
  // over; the key follows the live ones in either case.
  const statements = useLiveView((live) => live.statements);
  const { first, second } = sidesOf({ ...view, statements });
  // A side without an id gets one from the market's id and its place, in the form that the chart
  // lines use. The place is that in the pair, so a second side gets 1 even if the first is
  // missing.
  const key = [first, second].flatMap((side, place) =>
    side ? [{ ...side, id: side.id ?? `${id.toLowerCase()}:${place}`, value: side.percent }] : [],
  );
  const isYesNo = key.some(({ label }) => sideOf(label) !== null);
  const ownProp = game?.ownProp;
  const { lineType = '' } = view.matches?.sports ?? {};
  // The sides of a spread or a total don't tell its number.
  let subject = ['spread', 'total'].includes(lineType) ? cleanLineTitle(view.title) : undefined;
  // The game's own prop goes before the title of a spread or total.
  if (ownProp) subject = boardQuestion(ownProp, game.board?.title ?? '');

  // The lines stand still under a finger that reads them.
  const [isScrubbing, onChartScrub] = useState(false);
  const { series, domain } = odds;
  // Series and domain are held together, since lines drawn against a newer stretch of time would
  // shift under the finger.
  const drawn = useHeldWhile(isScrubbing, { series, domain });
  // The held pair is spread last so that it replaces the current one, while the loading texts stay
  // up to date. Without series there is no key, and a subject that is not set yet falls back to
  // the line's name or the title if a side reads as yes or no.
  return {
    ...odds,
    ...drawn,
    onChartScrub,
    chartScope: id.toLowerCase(),
    chartKey: series ? key : undefined,
    chartKeySubject: subject ?? (isYesNo ? view.lineName || view.title : undefined),
  };
}
