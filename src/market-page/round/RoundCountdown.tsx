import { formatRoundCountdown, roundSecondsLeft } from '../../rounds/roundRules';
import { useServerTime } from '../useServerTime';

/** The text alone, so that a second redraws no more than that. */
export function RoundCountdown({ endMs }: { endMs: number }) {
  return useServerTime((now) => {
    const seconds = roundSecondsLeft(endMs, now);
    return seconds > 0 ? formatRoundCountdown(seconds, { padMinutes: true }) : 'Ended';
  });
}
