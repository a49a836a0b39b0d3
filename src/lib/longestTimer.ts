/** A timer that is asked to wait longer goes off at once. */
export const LONGEST_TIMER_MS = 2 ** 31 - 1;
