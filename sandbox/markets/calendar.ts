export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

export type Cadence = 'week' | 'month' | 'quarter' | 'year' | 'election';

/** How long before its end a question opens, and how early the next one takes its place in lists. */
const SPANS: Record<Cadence, { life: number; ahead: number }> = {
  week: { life: 16 * DAY, ahead: 2 * DAY },
  month: { life: 70 * DAY, ahead: 9 * DAY },
  quarter: { life: 160 * DAY, ahead: 25 * DAY },
  year: { life: 440 * DAY, ahead: 75 * DAY },
  election: { life: 900 * DAY, ahead: 20 * DAY },
};

/** Past questions stay readable this long, for whoever holds a position in them. */
export const KEPT_MS = 30 * DAY;

export type Term = { opensAtMs: number; endsAtMs: number; newest: boolean };

/** Every question of a cadence that can be read at a moment, the oldest first. */
export function termsOf(cadence: Cadence, now: number): Term[] {
  const { life, ahead } = SPANS[cadence];
  const terms: Term[] = [];
  for (let end = endAfter(cadence, now - KEPT_MS); ; end = endAfter(cadence, end)) {
    const newest = end > now + ahead;
    terms.push({ opensAtMs: end - life, endsAtMs: end, newest });
    if (newest) return terms;
  }
}

/** Questions end a minute before midnight UTC, so that the day they name is the day they end. */
function endAfter(cadence: Cadence, time: number): number {
  const from = new Date(time + MINUTE);
  const year = from.getUTCFullYear();
  const month = from.getUTCMonth();
  const end = (atYear: number, atMonth: number, day = 1) => Date.UTC(atYear, atMonth, day) - MINUTE;
  switch (cadence) {
    case 'week':
      return end(year, month, from.getUTCDate() + ((7 - from.getUTCDay()) % 7) + 1);
    case 'month':
      return end(year, month + 1);
    case 'quarter':
      return end(year, month - (month % 3) + 3);
    case 'year':
      return end(year + 1, 0);
    case 'election': {
      const of = (inYear: number) => {
        const first = new Date(Date.UTC(inYear, 10, 1)).getUTCDay();
        return end(inYear, 10, 1 + ((8 - first) % 7) + 2);
      };
      const near = year + ((4 - (year % 4)) % 4);
      return of(near) > time ? of(near) : of(near + 4);
    }
  }
}

/** Puts the term's end into a text: {date}, {month} and {year}. */
export function dated(text: string, endsAtMs: number): string {
  const part = (options: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat('en-US', { timeZone: 'UTC', ...options }).format(endsAtMs);
  return text
    .replaceAll('{date}', part({ month: 'long', day: 'numeric' }))
    .replaceAll('{month}', part({ month: 'long' }))
    .replaceAll('{year}', part({ year: 'numeric' }));
}
