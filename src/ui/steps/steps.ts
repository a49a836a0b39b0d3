export type StepKind = 'done' | 'active' | 'warn' | 'fail' | 'skip' | 'todo';

/** One step of money on its way. */
export type StatusStep = {
  kind: StepKind;
  /** Unique within its timeline. */
  title: string;
  detail?: string;
  /** When the step began: its time runs while it is active or in doubt. */
  since?: number;
  /** When the step happened. */
  at?: number;
  link?: { label: string; url: string };
  copies?: { label: string; value: string }[];
};

export type StepsView = {
  steps: readonly StatusStep[];
  /** The step that stands for the whole timeline while its card is closed. */
  current: number;
  headline: string;
  opensItself: boolean;
};

/** A failed step outranks one in doubt, which outranks the one under way. */
export function stepsView(
  steps: readonly StatusStep[],
  { warnNote = 'not confirmed' }: { warnNote?: string } = {},
): StepsView {
  const count = steps.length;
  const placeOf = (kind: StepKind) => steps.findIndex((step) => step.kind === kind);

  const failed = placeOf('fail');
  if (failed >= 0) {
    const headline = `Stopped at step ${failed + 1} of ${count}`;
    return { steps, current: failed, headline, opensItself: true };
  }
  const doubtful = placeOf('warn');
  if (doubtful >= 0) {
    const headline = `Step ${doubtful + 1} of ${count} · ${warnNote}`;
    return { steps, current: doubtful, headline, opensItself: true };
  }
  const unfinished = steps.findIndex(({ kind }) => kind !== 'done');
  if (unfinished < 0) {
    const headline = `Step ${count} of ${count} · all done`;
    return { steps, current: Math.max(0, count - 1), headline, opensItself: false };
  }
  const active = placeOf('active');
  const current = active >= 0 ? active : unfinished;
  return { steps, current, headline: `Step ${current + 1} of ${count}`, opensItself: false };
}

/** The time that a server record names, if it names one. */
export function stampOf(value: unknown): number | undefined {
  const time = typeof value === 'string' ? Date.parse(value) : Number.NaN;
  return Number.isNaN(time) ? undefined : time;
}

export function elapsedLabel(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1000));
  if (seconds < 60) return `${seconds} s`;
  const minutes = Math.floor(seconds / 60);
  if (minutes < 10) return `${minutes} min ${seconds % 60} s`;
  if (minutes < 60) return `${minutes} min`;
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return withRest(`${hours} h`, minutes % 60, 'min');
  return withRest(`${Math.floor(hours / 24)} d`, hours % 24, 'h');
}

const withRest = (text: string, rest: number, unit: string): string =>
  rest === 0 ? text : `${text} ${rest} ${unit}`;

/** An id or address that fits a line. */
export const shortId = (id: string): string =>
  id.length > 12 ? `${id.slice(0, 6)}…${id.slice(-4)}` : id;
