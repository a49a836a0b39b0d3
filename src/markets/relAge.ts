/**
 * Says how long ago a moment was, in minutes, hours or days, and never less than "1m ago", even
 * for a future time.
 */
const MINUTE = 60_000;

export function relAge(time: string | number | null | undefined, now = Date.now()): string {
  // The empty text makes an invalid date, whereas null itself would count as 1970.
  const atMs = new Date(time ?? '').getTime();
  if (Number.isNaN(atMs)) return '';
  const minutes = Math.max(1, Math.round((now - atMs) / MINUTE));
  if (minutes < 60) return `${minutes}m ago`;
  const hours = Math.round(minutes / 60);
  return hours < 48 ? `${hours}h ago` : `${Math.round(hours / 24)}d ago`;
}

export { relAge as relTime };
