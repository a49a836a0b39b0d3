import { isFigure } from '../lib/shape';
import { relAge } from '../markets/relAge';
import type { HeroStatement } from '../markets/types';
import { displayMoney } from '../money/format';
import { nameOf } from '../people/personName';
import type { MarketActivity } from '../server/records/markets';

/** How the chart draws a named outcome, where it does. */
export type ActivityLegend = { color?: string; neutral?: true };

export type ActivityRow = {
  actor: string;
  verb: 'Bought' | 'Sold';
  side: 'Yes' | 'No';
  outcome: string;
  /** Of a market whose outcomes have names of their own. */
  named?: ActivityLegend;
  detail: string;
  age: string;
  /** Beside the name; the market's own page sets none. */
  pnl?: string;
};

/** The page's market without a name, or a rung of its ladder. */
export type ActivityTarget = { conditionId: string; rowName: string };

type ReadActivity = (conditionId: string) => Promise<{ items: readonly MarketActivity[] }>;

export function activityRow(
  item: MarketActivity,
  rowName: string,
  marketTitle: string,
  now?: number,
): ActivityRow {
  const isYesNo = /^(?:yes|no)$/i.test(item.outcome);
  const subject = isYesNo ? marketTitle || 'this market' : item.outcome;
  return {
    actor: item.isViewer ? 'You' : nameOf(item, 'trader'),
    verb: item.side === 'sell' ? 'Sold' : 'Bought',
    side: /^no$/i.test(item.outcome) ? 'No' : 'Yes',
    outcome: rowName || subject,
    named: rowName || isYesNo ? undefined : {},
    detail: isFigure(item.costUsd) ? displayMoney(item.costUsd) : '',
    age: relAge(item.at, now),
  };
}

export function activityLegendFor(
  statements: readonly HeroStatement[],
  outcome: string,
): ActivityLegend {
  const plain = (text: string) => text.trim().toLowerCase();
  const drawn = statements.find(({ label }) => plain(label) === plain(outcome));
  if (!drawn) return {};
  return drawn.neutral ? { color: drawn.color, neutral: true } : { color: drawn.color };
}

/** A time that can't be read counts as the oldest. */
const timeOf = ({ at }: MarketActivity) => Date.parse(at) || 0;

/** The newest first. One rung that can't be read leaves a gap; when none can, the read has failed. */
export async function readActivity(
  read: ReadActivity,
  targets: readonly ActivityTarget[],
  marketTitle: string,
): Promise<ActivityRow[]> {
  const replies = await Promise.allSettled(targets.map(({ conditionId }) => read(conditionId)));
  const failed = replies.find((reply) => reply.status === 'rejected');
  if (failed && replies.every((reply) => reply.status === 'rejected')) throw failed.reason;
  return replies
    .flatMap((reply, at) =>
      reply.status === 'fulfilled'
        ? reply.value.items.map((item) => ({ item, rowName: targets[at]?.rowName ?? '' }))
        : [],
    )
    .sort((a, b) => timeOf(b.item) - timeOf(a.item))
    .map(({ item, rowName }) => activityRow(item, rowName, marketTitle));
}
