/*
 * Draws a timeline as a card that is either closed, with the step at `view.current` under the
 * headline, or open, with a row for each step. Order, headline and current step arrive settled in
 * `view`; the card itself keeps whether it is open, whether it was pressed, and the last clock
 * sample. That one sample goes down through `StepLine` to `timeLabel`, so the running times in a
 * render share the same moment. `StepActions` sits outside the head's `Pressable`, so a press on a
 * link or a copy button doesn't fold the card.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { dateText } from '../../lib/dateText';
import { Icon } from '../Icon';
import { murnAssets } from '../murnAssets';
import { Pressable } from '../Pressable';
import { CARD_SURFACE, colors, fonts, textStyles } from '../theme';
import { useLatest } from '../useLatest';
import { StepActions } from './StepActions';
import { StepGlyph } from './StepGlyph';
import { detailInk, STEP_INKS } from './stepInks';
import { elapsedLabel, type StatusStep, type StepsView } from './steps';

type Props = {
  view: StepsView;
  /** The clock that the steps' times were read from; the device's unless given. */
  now?: () => number;
  testID?: string;
};

/**
 * Elapsed labels show whole seconds during their first ten minutes, so a slower tick would make
 * them skip.
 */
const TICK_MS = 1000;

const deviceNow = () => Date.now();
/**
 * Kind and start time must both be there: a finished step that still carries `since` doesn't keep
 * the timer going. Comparing with null lets a `since` of 0 count.
 */
const isRunning = ({ kind, since }: StatusStep): boolean =>
  (kind === 'active' || kind === 'warn') && since != null;

/** A timeline that folds into its current step. */
export function StatusStepsCard({ view, now = deviceNow, testID }: Props) {
  const { steps, headline, opensItself } = view;
  const [open, setOpen] = useState(opensItself);
  // Never goes back to false: after the first press the user's choice holds for as long as the
  // card is mounted.
  const [pressed, setPressed] = useState(false);
  const time = useTicking(steps.some(isRunning), now);
  // `useState` reads `opensItself` at mount and not again, so a step that fails later opens the
  // card from here. The effect never closes it: when the trouble clears, the card stays as it is.
  useEffect(() => {
    if (opensItself && !pressed) setOpen(true);
  }, [opensItself, pressed]);

  const toggle = () => {
    setPressed(true);
    setOpen((isOpen) => !isOpen);
  };
  // Undefined for an empty timeline, where `stepsView` still answers place 0. The head then falls
  // back to the bare headline.
  const current = steps[view.current];
  const chevron = (
    <View style={open ? styles.up : styles.down}>
      <Icon source={murnAssets.mIconChevronRight} size={16} color={colors.textMid} />
    </View>
  );

  return (
    <View testID={testID} style={styles.card}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={open ? headline : spoken(headline, current?.title, current?.detail)}
        accessibilityHint={open ? 'Hides the steps' : 'Shows every step'}
        accessibilityState={{ expanded: open }}
        aria-expanded={open}
        onPress={toggle}
        style={styles.head}
      >
        {open || !current ? (
          <Text style={[styles.headline, styles.fill]}>{headline}</Text>
        ) : (
          <StepLine step={current} time={time} headline={headline} />
        )}
        {chevron}
      </Pressable>
      {!open && current ? (
        <View style={styles.under}>
          <StepActions step={current} />
        </View>
      ) : null}
      {open
        ? steps.map((step, place) => (
            <View key={step.title} style={[styles.row, place > 0 && styles.divided]}>
              <View
                accessible
                role="group"
                accessibilityLabel={spoken(step.title, step.detail, timeLabel(step, time))}
                style={styles.step}
              >
                <StepLine step={step} time={time} />
              </View>
              <StepActions step={step} />
            </View>
          ))
        : null}
    </View>
  );
}

/**
 * Drops missing and empty parts, so no stray stops are read out: 'Step 2 of 3', 'Sent' and
 * undefined give "Step 2 of 3. Sent".
 */
const spoken = (...parts: (string | undefined)[]): string => parts.filter(Boolean).join('. ');

/**
 * Elapsed time wins over the moment a step happened. With `since` 10000 and `now` 75000, a running
 * step reads "1 min 5 s"; one that isn't running shows `at`, or nothing without it.
 */
function timeLabel(step: StatusStep, now: number): string | undefined {
  // `isRunning` returns a plain boolean, which doesn't narrow `since` for the type checker, hence
  // the second null check.
  if (isRunning(step) && step.since != null) return elapsedLabel(now - step.since);
  return step.at == null ? undefined : dateText(step.at, '3:05 PM');
}

/**
 * Returns a fragment, so glyph, texts and time become direct children of the caller's flex row;
 * both callers must lay out in a row.
 */
function StepLine({ step, time, headline }: { step: StatusStep; time: number; headline?: string }) {
  const { kind, title, detail, link } = step;
  const label = timeLabel(step, time);
  const ink = kind === 'active' || kind === 'warn' || kind === 'fail' ? STEP_INKS[kind] : undefined;
  const quiet = kind === 'todo' || kind === 'skip';
  return (
    <>
      <StepGlyph kind={kind} />
      <View style={styles.fill}>
        {headline ? <Text style={styles.headline}>{headline}</Text> : null}
        <Text style={[styles.title, quiet && styles.quiet, ink ? { color: ink } : null]}>
          {title}
        </Text>
        {/* One with a link shares its line with that, where it can be pressed. */}
        {detail && !link ? (
          <Text style={[styles.detail, { color: detailInk(kind) }]}>{detail}</Text>
        ) : null}
      </View>
      {label ? <Text style={[styles.time, { color: ink ?? colors.textMid }]}>{label}</Text> : null}
    </>
  );
}

/** The clock's time, each second while something runs. */
function useTicking(runs: boolean, now: () => number): number {
  // Read at each sample, which keeps `now` out of the effect's dependencies: a caller may pass a
  // new function with every render without restarting the interval.
  const clock = useLatest(now);
  const [time, setTime] = useState(now);
  useEffect(() => {
    // The last sample then stays in state. That does no harm, since `timeLabel` uses the clock for
    // running steps only.
    if (!runs) return;
    const sample = () => setTime(clock.current());
    // Without a sample at once, a step that starts long after mount would be measured against an
    // old time for its first second, and read "0 s".
    sample();
    const timer = setInterval(sample, TICK_MS);
    return () => clearInterval(timer);
  }, [clock, runs]);
  return time;
}

const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    alignSelf: 'stretch',
    paddingVertical: 4,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  head: {
    minHeight: 48,
    paddingHorizontal: 16,
    paddingVertical: 12,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  under: { paddingHorizontal: 16, paddingBottom: 8, marginTop: -8 },
  row: {
    marginHorizontal: 16,
    paddingVertical: 12,
  },
  divided: { borderTopWidth: 1, borderTopColor: colors.borderLow },
  step: { flexDirection: 'row', alignItems: 'flex-start', gap: 12 },
  fill: { flex: 1, minWidth: 0 },
  headline: { ...textStyles.captionStrong, color: colors.textMid },
  title: { ...textStyles.bodyStrong, lineHeight: 24, color: colors.textHigh },
  quiet: { fontFamily: fonts.regular, color: colors.textMid },
  detail: { ...textStyles.caption },
  time: { ...textStyles.caption, lineHeight: 24, fontVariant: ['tabular-nums'] },
  up: { transform: [{ rotate: '-90deg' }] },
  down: { transform: [{ rotate: '90deg' }] },
});
