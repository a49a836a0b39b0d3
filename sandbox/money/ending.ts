import type { Sandbox } from '../sandbox';

/** Whether something that began then, and usually takes that long, has ended by itself. */
export function hasEnded({ world, now }: Sandbox, sinceMs: number, usualMs: number): boolean {
  const { ending } = world.money;
  return ending === 'at once' || (ending === 'in time' && now() - sinceMs >= usualMs);
}
