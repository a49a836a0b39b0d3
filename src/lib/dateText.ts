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

/** A time in the phone's own zone; empty for one that can't be read. */
export function dateText(
  time: string | number | Date | null | undefined,
  form: keyof typeof FORMS,
): string {
  const date = new Date(time ?? '');
  if (Number.isNaN(date.getTime())) return '';
  // A formatter is slow to make, and keeps the zone in which it was made.
  const key = `${form} ${new Date().getTimezoneOffset()}`;
  let format = formats.get(key);
  if (!format) {
    format = new Intl.DateTimeFormat(DEVICE_LOCALE, FORMS[form]);
    formats.set(key, format);
  }
  return format.format(date);
}

export const isSameYear = (a: string | number | Date, b: string | number | Date): boolean =>
  new Date(a).getFullYear() === new Date(b).getFullYear();
