/*
 * Decides between failure, skeleton and loaded page for one market, and sets up the contexts that
 * the loaded page reads from. The view from useMarketView comes first: once there is one, later
 * errors reach the body and the dock as props and don't replace the page. LoadedMarket builds the
 * page value, derives the spot price from it, and nests the chart, holders and notes providers
 * inside both, so these can use the page while body and dock can use them all.
 */
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { ActionDialog, type ActionDialogModel } from '../ui/ActionDialog';
import { discoveryStyles } from '../ui/discoveryStyles';
import { FadeInOver } from '../ui/FadeInOver';
import { goBack } from '../ui/goBack';
import { Notice } from '../ui/Notice';
import { PageHeader } from '../ui/PageHeader';
import { colors } from '../ui/theme';
import { ChartProvider } from './chart/chart';
import { HoldersProvider } from './holders/holders';
import { LivePrices } from './LivePrices';
import { MarketBody } from './MarketBody';
import { MarketDock } from './MarketDock';
import { MarketSkeleton } from './MarketSkeleton';
import { NotesProvider } from './notes/notes';
import { PageContext } from './page';
import { SpotContext, useSpotPrice } from './round/useSpot';
import { type ShownMarket, useMarketPage, useMarketView } from './useMarketPage';

type Props = { id: string; sample: string };

export function MarketScreen({ id, sample }: Props) {
  const market = useMarketView(id, sample);
  const { view, reading } = market;
  const [loadingSince, setLoadingSince] = useState<number | null>(null);
  // Set by a touch on the skeleton, before there is anything to scroll, and kept for the loaded
  // page.
  const [touched, setTouched] = useState(false);

  // Without a condition id the page counts as failed even if no error was reported. A reading
  // error counts once no retry is busy, so pressing "Try again" can bring the skeleton back.
  const hasFailed = !market.conditionId || (reading.error !== undefined && !reading.busy);
  if (!view && hasFailed) return <FailedPage onRetry={market.reload} />;
  if (!view) {
    // State is set during render, which React allows when guarded; without the null check it would
    // loop. A view present on the first render leaves this null, and a retry keeps the first time.
    if (loadingSince === null) setLoadingSince(Date.now());
    return (
      <View onTouchStart={() => setTouched(true)} style={discoveryStyles.canvas}>
        <MarketSkeleton onBack={goBack} />
      </View>
    );
  }
  return (
    <FadeInOver
      renderUnder={() => <MarketSkeleton onBack={goBack} />}
      loadingSince={loadingSince}
      background={colors.white}
    >
      <LoadedMarket market={{ ...market, view }} keepsPlace={touched} />
    </FadeInOver>
  );
}

const FailedPage = ({ onRetry }: { onRetry: () => void }) => (
  <View style={discoveryStyles.canvas}>
    <PageHeader transparent onBack={goBack} />
    <Notice
      fill
      urgent
      title="Couldn’t load this market."
      action={{ label: 'Try again', onPress: onRetry }}
    />
  </View>
);

type LoadedProps = {
  market: ShownMarket;
  /** The person has touched the page, which may then no longer scroll by itself. */
  keepsPlace: boolean;
};

function LoadedMarket({ market, keepsPlace }: LoadedProps) {
  const [dialog, setDialog] = useState<ActionDialogModel | null>(null);
  // Keeps one identity across renders, so the dialog doesn't get a new handler each time.
  const close = useCallback(() => setDialog(null), []);
  // Receives setDialog, so code behind the page value can open a dialog that is drawn here.
  const page = useMarketPage(market, setDialog);
  const { reading, reload } = market;
  // useSpotPrice takes the page as an argument because it runs in this component, above the
  // provider rendered here, where the context wouldn't yet hold this page.
  return (
    <PageContext value={page}>
      <SpotContext value={useSpotPrice(page)}>
        <LivePrices />
        <ChartProvider>
          <HoldersProvider>
            <NotesProvider>
              <MarketBody
                refreshing={reading.refreshing}
                failed={reading.error !== undefined}
                onRefresh={reload}
                keepsPlace={keepsPlace}
              />
              <MarketDock reading={reading} onRetry={reload} />
            </NotesProvider>
          </HoldersProvider>
        </ChartProvider>
        <ActionDialog dialog={dialog} onClose={close} />
      </SpotContext>
    </PageContext>
  );
}
