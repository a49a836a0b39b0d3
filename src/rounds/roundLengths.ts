/**
 * Holds the round lengths in one list, from which the type RoundLength is derived, and the wording
 * for each of them.
 */
export const ROUND_LENGTHS = ['5m', '15m', '4h'] as const;
export type RoundLength = (typeof ROUND_LENGTHS)[number];

/**
 * A length added to the list won't compile until it has a text for each place here.
 */
export const ROUND_LENGTH_LABEL: Readonly<
  Record<RoundLength, Readonly<Record<'card' | 'tab' | 'pill' | 'subtitle' | 'spoken', string>>>
> = {
  '5m': {
    card: '5 min',
    tab: '5 min',
    pill: '5m',
    subtitle: 'Live 5-minute rounds',
    spoken: 'five-minute',
  },
  '15m': {
    card: '15 min',
    tab: '15 min',
    pill: '15m',
    subtitle: 'Live 15-minute rounds',
    spoken: '15-minute',
  },
  '4h': {
    card: '4 hr',
    tab: '4 hours',
    pill: '4h',
    subtitle: 'Live 4-hour rounds',
    spoken: '4-hour',
  },
};
