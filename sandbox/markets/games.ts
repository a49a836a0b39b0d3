import { DAY, HOUR, KEPT_MS, MINUTE } from './calendar';
import { drift, hindsight } from './chance';
import { conditionIdOf, slugOf } from './ids';
import { LEAGUES, type League, type Team } from './leagues';
import { playerProps } from './playerProps';
import { drawn, seedOf, shuffled } from './random';
import type { Game, LineMaker, Listing, Market } from './types';
import { logistic, logit } from './walk';

const SETTLING_MS = 15 * MINUTE;
const SHOWN_AHEAD_MS = 30 * HOUR;

const days = new Map<number, Game[]>();

export function gamesAt(now: number): Game[] {
  const today = Math.floor(now / DAY);
  const games: Game[] = [];
  for (let day = today - KEPT_MS / DAY; day <= today + 2; day++) {
    const held = days.get(day) ?? gamesOf(day);
    days.set(day, held);
    games.push(...held);
  }
  return games;
}

export function gameListings(now: number): Listing[] {
  return gamesAt(now).flatMap((game) => {
    const market = game.moneyline[0] ?? game.winner[0];
    return market ? [{ market, inLists: isOn(game, now) }] : [];
  });
}

const isOn = ({ startsAtMs, endsAtMs }: Game, now: number): boolean =>
  startsAtMs < now + SHOWN_AHEAD_MS && endsAtMs + SETTLING_MS > now;

export const linesOf = (game: Game): Market[] => [
  ...game.moneyline,
  ...game.winner,
  ...game.spreads,
  ...game.totals,
  ...game.props,
  ...game.other,
  ...game.sections.flatMap(({ markets }) => markets),
];

const gamesOf = (day: number): Game[] =>
  LEAGUES.flatMap((league) => {
    const order = shuffled(league.teams, seedOf(`${league.id}/${day}`));
    return league.startHours.flatMap((hour, index) => {
      const away = order[index * 2];
      const home = order[index * 2 + 1];
      return away && home ? [gameOf(league, away, home, day * DAY + hour * HOUR)] : [];
    });
  });

function gameOf(league: League, away: Team, home: Team, startsAtMs: number): Game {
  const date = new Date(startsAtMs).toISOString().slice(0, 10);
  const gameKey = `${league.id}-${away.code}-${home.code}-${date}`;
  const title = `${away.name} vs. ${home.name}`;
  const endsAtMs = startsAtMs + league.lengthHours * HOUR;
  const seed = seedOf(gameKey);
  const isCancelled = league.id === 'cs2' && (startsAtMs / DAY) % 3 < 1;
  const noise = (turn: number) => logit(0.02 + 0.96 * drawn(seed, turn));

  const line: LineMaker = ({ about, names, odds, won, share, sports, lineName }) => {
    const slug = about === '' ? gameKey : `${gameKey}-${slugOf(about.replace(/([-+])(\d)/, sign))}`;
    const subject = sports.lineType === 'total' ? `${gameKey}/total` : gameKey;
    return {
      conditionId: conditionIdOf(slug),
      slug,
      question: about === '' ? title : `${title}: ${about}`,
      names,
      lineName,
      category: 'Sports',
      tags: ['Sports', league.label, away.name, home.name],
      art: { emoji: league.emoji, tint: '#a9d4f5' },
      kind: 'game',
      sports: { gameKey, marketGroup: 'game_lines', ...sports },
      opensAtMs: startsAtMs - 5 * DAY,
      closesAtMs: endsAtMs,
      settlesAtMs: endsAtMs + SETTLING_MS,
      tradedToTheEnd: true,
      ...(isCancelled && { cancelledAtMs: startsAtMs }),
      chanceAt: (atMs) =>
        logistic(
          odds +
            drift(subject, atMs) * (sports.lineSide === 'home' ? -0.2 : 0.2) +
            hindsight(won, atMs, endsAtMs, endsAtMs - startsAtMs),
        ),
      winner: () => (won ? 0 : 1),
      turnoverUsd: league.turnover * share,
      venues: league.id === 'cs2' ? ['polymarket'] : ['polymarket', 'kalshi', 'novig'],
      source: 'Official league result',
      rules: `This market follows the official result of ${title} on ${date}, overtime included. If the game is postponed it stays open until it has been played; if it is cancelled it resolves 50-50.`,
    };
  };

  const { spreadScale: scale, total, totalScale } = league;
  /** Everything about a game hangs on two figures, so that its lines never contradict each other. */
  const expected = (drawn(seed, 1) - 0.5) * scale * 2.4;
  const margin = expected + scale * noise(2);
  const expectedTotal = total + Math.round((drawn(seed, 3) - 0.5) * totalScale * 1.2);
  const scored = expectedTotal + totalScale * noise(4);

  const moneyline = (): Market[] => {
    if (league.id !== 'ucl') {
      const names = [away.name, home.name] as const;
      const sports = { lineType: league.id === 'cs2' ? 'winner' : 'moneyline' };
      return [
        line({ about: '', names, odds: expected / scale, won: margin > 0, share: 0.6, sports }),
      ];
    }
    const result = (about: string, lineName: string, odds: number, won: boolean, side?: 'home') =>
      line({
        about,
        lineName,
        names: ['Yes', 'No'],
        odds,
        won,
        share: 0.25,
        sports: { lineType: 'moneyline', lineSide: side },
      });
    const awayOdds = (expected - 0.5) / scale;
    const homeOdds = (-expected - 0.5) / scale;
    const draw = Math.max(0.05, 1 - logistic(awayOdds) - logistic(homeOdds));
    return [
      result('', away.name, awayOdds, margin > 0.5),
      result('Draw', 'Draw', logit(draw), Math.abs(margin) <= 0.5),
      result(`${home.name} to win`, home.name, homeOdds, margin < -0.5, 'home'),
    ];
  };

  const spread = (side: 'home' | 'away', by: number, period?: 'h1'): Market => {
    const [own, other] = side === 'away' ? [away, home] : [home, away];
    const part = period ? 0.5 : 1;
    const sign = side === 'away' ? part : -part;
    return line({
      about: `${period ? '1st Half ' : ''}Spread ${own.name} (-${by})`,
      names: [own.name, other.name],
      odds: (sign * expected - by) / (scale * part),
      won: sign * margin > by,
      share: 0.08,
      sports: { lineType: 'spread', lineValue: -by, lineSide: side, linePeriod: period },
    });
  };

  const over = (value: number, period?: 'h1', part = period ? 0.5 : 1): Market =>
    line({
      about: `${period ? '1st Half ' : ''}O/U ${value}`,
      names: ['Over', 'Under'],
      odds: (expectedTotal * part - value) / (totalScale * part),
      won: scored * part > value,
      share: 0.07,
      sports: { lineType: 'total', lineValue: value, linePeriod: period },
    });

  const favourite = expected > 0 ? 'away' : 'home';
  const usual = Math.floor(Math.abs(expected)) + 0.5;
  const wide = league.id === 'nba' || league.id === 'nfl';
  const steps = wide ? [usual, usual + 2, usual + 4] : [0.5, 1.5];
  const halves = wide ? Math.floor(expectedTotal / 2) + 0.5 : 0;
  const middle = Math.floor(expectedTotal) + 0.5;
  const game: Game = {
    gameKey,
    title,
    startsAtMs,
    endsAtMs,
    moneyline: league.id === 'cs2' ? [] : moneyline(),
    winner: league.id === 'cs2' ? moneyline() : [],
    spreads: [
      ...steps.map((by) => spread(favourite, by)),
      ...(wide ? [spread(favourite, Math.floor(usual / 2) + 0.5, 'h1')] : []),
    ],
    totals: [
      ...(wide ? [middle - 4, middle, middle + 4] : [1.5, 2.5, 3.5]).map((value) => over(value)),
      ...(wide ? [over(halves, 'h1')] : []),
    ],
    props: wide ? playerProps(league.id, seed, line) : [],
    other: [],
    sections: [],
  };
  if (league.id === 'ucl') {
    game.other.push(
      line({
        about: 'Both teams to score',
        names: ['Yes', 'No'],
        odds: (expectedTotal - 2.2) / 1.4,
        won: scored > 2.2 && Math.abs(margin) < 2.5,
        share: 0.06,
        sports: { lineType: 'other' },
      }),
    );
  }
  return game;
}

const sign = (_: string, mark: string, digit: string) =>
  `${mark === '-' ? 'minus' : 'plus'}-${digit}`;
