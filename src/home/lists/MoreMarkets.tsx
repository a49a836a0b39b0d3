import { LoadingMark, LoadMore } from '../../ui/LoadMore';

type Props = { paging: boolean; failed: boolean; onMore: () => void };

/** Ends a list of markets that goes on. */
export const MoreMarkets = (props: Props) => <LoadMore {...props} what="markets" />;

export const LoadingMarkets = LoadingMark;
