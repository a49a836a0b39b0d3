import { useEffect, useMemo, useState } from 'react';
import type { CommentActivity } from '../markets/MarketCardFooter';
import { noteMarketIds, pageLineIds } from '../markets/marketNotes';
import { getMarketNotes } from '../server/endpoints/markets';
import type { MarketSummary } from '../server/records/markets';
import { getSignedIn, useSignedIn } from '../session/signedIn';
import { afterNextFrame } from './afterNextFrame';
import {
  type CommentedCard,
  createMarketComments,
  summarizeMarketComments,
} from './marketComments';

const readComments = createMarketComments({ readNotes: getMarketNotes, now: Date.now });
const NO_COMMENTS = summarizeMarketComments([]);

type Comments = ReadonlyMap<string, CommentActivity>;
const none: Comments = new Map();

function cardsOf(markets: readonly MarketSummary[], owner: string): CommentedCard[] {
  const byId = new Map(markets.map((market) => [market.conditionId, market]));
  return [...byId].flatMap(([id, market]) => {
    const lines = noteMarketIds(id, null, pageLineIds(market, null));
    const key = JSON.stringify([owner, lines.map((line) => line.toLowerCase())]);
    return lines.length > 0 ? [{ key, id, lines }] : [];
  });
}

/**
 * Who commented on the markets in view, by condition id. `markets` must keep its identity while
 * the same cards are in view; another `rank` reads them anew.
 */
export function useHomeCommentActivity(
  markets: readonly MarketSummary[],
  enabled: boolean,
  rank: number,
): Comments {
  const auth = useSignedIn();
  const { ready, identity, version } = auth;
  const isActive = enabled && ready && identity !== null;
  const owner = JSON.stringify([identity, version, rank]);
  const cards = useMemo(() => cardsOf(markets, owner), [markets, owner]);
  const [held, setHeld] = useState({ owner, byKey: none });

  useEffect(() => {
    if (!isActive || cards.length === 0) return;
    let isShown = true;
    const isWanted = () => isShown && getSignedIn() === auth;
    const show = (key: string, summary: CommentActivity) => {
      if (!isWanted()) return;
      setHeld((before) => {
        const earlier = before.owner === owner ? before.byKey : none;
        if (earlier.get(key) === summary) return before;
        const kept = cards.flatMap((card): [string, CommentActivity][] => {
          const activity = card.key === key ? summary : earlier.get(card.key);
          return activity ? [[card.key, activity]] : [];
        });
        return { owner, byKey: new Map(kept) };
      });
    };
    // The cards themselves come first.
    const callOff = afterNextFrame(() => {
      for (const card of cards) {
        readComments(card, isWanted).then(
          (summary) => show(card.key, summary),
          () => show(card.key, NO_COMMENTS),
        );
      }
    });
    return () => {
      isShown = false;
      callOff();
    };
  }, [cards, owner, isActive, auth]);

  return useMemo(() => {
    if (!ready || held.owner !== owner) return none;
    return new Map(
      cards.flatMap(({ key, id }): [string, CommentActivity][] => {
        const activity = held.byKey.get(key);
        return activity ? [[id, activity]] : [];
      }),
    );
  }, [cards, held, owner, ready]);
}
