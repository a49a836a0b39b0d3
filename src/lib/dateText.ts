const DAY = { month: 'short', day: 'numeric' } as const;
const TIME = { hour: 'numeric', minute: '2-digit' } as const;
const NUMBERS = { year: 'numeric', month: 'numeric', day: 'numeric' } as const;

/** As they read on a phone set to US English. */
const FORMS = {
  'Mar 4': DAY,
  'Mar 4, 2026': { ...DAY, year: 'numeric' },
  'March 4, 2026': { month: 'long', day: 'numeric', year: 'numeric' },
  'March 2026': { month: 'long', year: 'numeric' },
  '3/4/2026': NUMBERS,
  '3:05 PM': TIME,
  '03:05 PM': { hour: '2-digit', minute: '2-digit' },
  '03:05:09 PM': { hour: '2-digit', minute: '2-digit', second: '2-digit' },
  'Mar 4, 3:05 PM': { ...DAY, ...TIME },
  'Mar 4, 2026, 3:05 PM': { ...DAY, year: 'numeric', ...TIME },
  '3/4/2026, 3:05:09 PM': { ...NUMBERS, ...TIME, second: '2-digit' },
} satisfies Record<string, Intl.DateTimeFormatOptions>;

/** Dates are written the way the phone writes them. */
const DEVICE_LOCALE = undefined;
const formats = new Map<string, Intl.DateTimeFormat>();

/**
 * A formatter keeps the zone and the language in which it was made. The engine's own dates keep
 * their zone for good, so that nothing but a new formatter tells the time after a flight.
 */
export const forgetFormats = (): void => formats.clear();

/** A time in the phone's own zone; empty for one that can't be read. */
export function dateText(
  time: string | number | Date | null | undefined,
  form: keyof typeof FORMS,
  locale: string | undefined = DEVICE_LOCALE,
): string {
  const date = new Date(time ?? '');
  if (Number.isNaN(date.getTime())) return '';
  const key = `${locale} ${form}`;
  let format = formats.get(key);
  if (!format) {
    format = new Intl.DateTimeFormat(locale, FORMS[form]);
    formats.set(key, format);
  }
  return format.format(date);
}

export const isSameYear = (a: string | number | Date, b: string | number | Date): boolean =>
  new Date(a).getFullYear() === new Date(b).getFullYear();
