/*
 * Draws the screen on which an existing balance is converted and moved to the trading wallet.
 * `useFundingMigration` is called once at the top and its result is handed down as `flow`, so the
 * texts, terms and buttons are all drawn from the same state. The parts below hold no state of
 * their own: a press calls a method of `flow`, and the outcome comes back through its phase,
 * migration or error. Without an identity only a request to sign in is shown.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type MigrationStatus, type MigrationTerms, migrationAmount } from '../../money/migration';
import { Callout } from '../../ui/Callout';
import { Cta } from '../../ui/Cta';
import { EdgeScrollView } from '../../ui/EdgeScrollView';
import { goBackOr } from '../../ui/goBack';
import { Spinner } from '../../ui/Spinner';
import type { OrbTone } from '../../ui/steps/Orb';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { WizardChrome } from '../../ui/WizardChrome';
import { StateHeading } from '../StateHeading';
import { conversionWording } from './conversionTexts';
import { type ShownMigration, useFundingMigration } from './useFundingMigration';

/**
 * Shared by the header's back arrow, the review's Back button and the final Continue, so all of
 * them lead out the same way.
 */
const leave = () => goBackOr({ pathname: '/setup', params: { view: 'funds' } });

export function FundingMigrationScreen() {
  const flow = useFundingMigration();
  const { top, bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      <WizardChrome progress={3} navTitle="Move existing balance" onBack={leave}>
        <EdgeScrollView
          style={styles.scroll}
          contentContainerStyle={styles.content}
          paddingBottom={bottom + 14}
        >
          {flow.identity === null ? (
            <Text accessibilityRole="header" style={styles.title}>
              Sign in to check your balance conversion
            </Text>
          ) : (
            <Conversion flow={flow} />
          )}
        </EdgeScrollView>
      </WizardChrome>
    </View>
  );
}

/**
 * States left out here are those still under way, such as 'submitted'; they fall back to 'sending'
 * where the tone is chosen.
 */
const TONES: Partial<Record<MigrationStatus['state'], OrbTone>> = {
  completed: 'received',
  cancelled: 'stopped',
  failed: 'stopped',
  preview: 'unsure',
  uncertain: 'unsure',
};

function Conversion({ flow }: { flow: ShownMigration }) {
  const { phase, busy, preview, migration, error } = flow;
  const { title, detail } = conversionWording(phase, migration);
  // A fresh preview goes before the recorded migration, so that a review shows the terms about to
  // be confirmed and not those of an earlier request.
  const terms = preview ?? migration;
  // Only the status phase with a record gets a tone. A 'submitted' migration gives 'sending' and a
  // failed one 'stopped'; during a review the tone stays undefined, even if an older record
  // exists.
  const tone = phase === 'status' && migration ? (TONES[migration.state] ?? 'sending') : undefined;
  return (
    <>
      <StateHeading title={title} text={detail} tone={tone} />
      {busy || phase === 'loading' ? (
        <Spinner color={colors.textMid} style={styles.spinner} />
      ) : null}
      {terms ? <Terms terms={terms} /> : null}
      {migration?.txHash ? (
        <View style={styles.card}>
          <Wallet label="Transaction" value={migration.txHash} />
        </View>
      ) : null}
      {error ? <Callout tone="warning" urgent text={error} /> : null}
      <Buttons flow={flow} />
    </>
  );
}

/**
 * Takes a preview or a recorded migration alike, since both carry these terms. The amounts arrive
 * in atomic units and go through `migrationAmount` before they are shown; the token and network
 * names are fixed text.
 */
function Terms({ terms }: { terms: MigrationTerms }) {
  return (
    <View style={styles.card}>
      <Line label="Convert" value={`${migrationAmount(terms.amountAtomic)} mUSD`} />
      <Line label="Receive" value={`${migrationAmount(terms.receiveAmountAtomic)} USDC.e`} />
      <Line label="Network" value="Polygon" />
      <Wallet label="From your existing wallet" value={terms.sourceWallet} />
      <Wallet label="To your Murn trading wallet" value={terms.destinationWallet} />
    </View>
  );
}

/**
 * For short values that fit beside their label; a long one may shrink and wrap, as its style sets
 * `flexShrink`.
 */
const Line = ({ label, value }: { label: string; value: string }) => (
  <View style={styles.line}>
    <Text style={styles.label}>{label}</Text>
    <Text selectable style={styles.value}>
      {value}
    </Text>
  </View>
);

/**
 * Puts the value below its label, which gives long strings the full width. The transaction hash
 * uses it too, not only wallet addresses.
 */
const Wallet = ({ label, value }: { label: string; value: string }) => (
  <View style={styles.wallet}>
    <Text style={styles.label}>{label}</Text>
    <Text selectable style={styles.address}>
      {value}
    </Text>
  </View>
);

/**
 * Each condition stands for itself, so several buttons can appear together. A failed migration in
 * the status phase shows 'Check status' and, below it, a ghost 'Review conversion'; if it can be
 * cancelled, the cancel button stands between them.
 */
function Buttons({ flow }: { flow: ShownMigration }) {
  const { phase, busy, preview, migration } = flow;
  // Completion alone isn't enough: the authority has to be 'agg' as well. Until then the status
  // phase keeps offering 'Check status', and Continue stays hidden.
  const isDone = migration?.state === 'completed' && migration.authority === 'agg';
  // These two ends allow a new review. In the ready phase the main button already offers it, so
  // the ghost one is left out there.
  const isOver = migration?.state === 'cancelled' || migration?.state === 'failed';
  // Every button made here is disabled while work is running, so a second press can't start
  // another request. `void` drops the promise, so a failure has to reach the screen through
  // `flow.error`.
  const act = (
    label: string,
    work: () => Promise<void>,
    more: { ghost?: boolean; figures?: string } = {},
  ) => <Cta {...more} label={label} disabled={busy} onPress={() => void work()} />;
  return (
    <View style={styles.buttons}>
      {phase === 'review' && preview ? (
        <>
          {act('Convert and activate', flow.confirm, { figures: preview.receiveAmountAtomic })}
          <Cta ghost label="Back" disabled={busy} onPress={leave} />
        </>
      ) : null}
      {phase === 'ready' ? act('Review conversion', flow.review) : null}
      {phase === 'status' && !isDone ? act('Check status', flow.check) : null}
      {phase === 'unavailable' ? act('Check status', flow.refresh) : null}
      {migration?.canCancel
        ? act('Cancel conversion', flow.cancel, { ghost: true, figures: migration.state })
        : null}
      {isOver && phase !== 'ready' ? act('Review conversion', flow.review, { ghost: true }) : null}
      {isDone ? <Cta label="Continue to Add Funds" onPress={leave} /> : null}
    </View>
  );
}

/**
 * The content grows to the full height, which lets the automatic top margin of the buttons push
 * them to the bottom when there is little above. The negative margins of the scroll view are made
 * up for by the content's padding of 16, so the cards stay where they would be without either.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  // To the screen's edges, so that no card's shadow is cut.
  scroll: { marginHorizontal: -16, marginTop: -16 },
  content: { flexGrow: 1, gap: 20, paddingTop: 16, paddingHorizontal: 16 },
  title: { ...textStyles.title, color: colors.textHigh },
  spinner: { alignSelf: 'center' },
  card: {
    ...CARD_SURFACE,
    gap: 14,
    padding: 16,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  line: { flexDirection: 'row', justifyContent: 'space-between', gap: 16 },
  wallet: { gap: 4 },
  label: { ...textStyles.bodySmall, color: colors.textMid },
  value: {
    ...textStyles.bodyStrong,
    flexShrink: 1,
    color: colors.textHigh,
    fontVariant: ['tabular-nums'],
  },
  address: { ...textStyles.footnote, color: colors.textHigh },
  buttons: { marginTop: 'auto', gap: 4 },
});
