/*
 * Turns a market record into the props of a MarketCard and ties the record's key to the handlers,
 * which expect an id. The memoized card props and callbacks stay the same objects between renders,
 * so the memo on MarketCard can hold as well.
 */
import { memo, useCallback, useMemo } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { MarketCard } from './MarketCard';
import type { CommentActivity } from './MarketCardFooter';
import { toRailCard } from './railCard';
import type { LiveMarket } from './types';

type Props = {
  market: LiveMarket;
  commentActivity?: CommentActivity;
  onOpen: (id: string) => void;
  onOpenComments?: (id: string) => void;
  style?: StyleProp<ViewStyle>;
};

/** The card of a market record; draws again only for a new record, so hand it steady handlers. */
export const LiveMarketCard = memo(function LiveMarketCard({
  market,
  commentActivity,
  onOpen,
  onOpenComments,
  style,
}: Props) {
  // React does not pass key on as a prop, so it is taken out here and used as the id for the
  // handlers.
  const { key, ...card } = useMemo(() => toRailCard(market), [market]);
  const open = useCallback(() => onOpen(key), [key, onOpen]);
  // This wrapper exists even without a handler, so it is passed on only when there is one;
  // otherwise the card would always show a footer.
  const openComments = useCallback(() => onOpenComments?.(key), [key, onOpenComments]);
  return (
    <MarketCard
      {...card}
      commentActivity={commentActivity}
      onPress={open}
      onCommentsPress={onOpenComments && openComments}
      style={style}
    />
  );
});
