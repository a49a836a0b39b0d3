/*
 * Keeps the sandbox's story list filled with ones told by its traders. Each scene is matched to a
 * trader by handle and dated back from the sandbox's clock, and a new batch replaces the old only
 * once no story with a face is left.
 */
import { DAY, HOUR, MINUTE } from '../markets/calendar';
import { TRADERS } from '../markets/traders';
import type { Sandbox } from '../sandbox';
import type { Story } from './world';

const SCENES: [handle: string, emoji: string, tint: string, hoursAgo: number][] = [
  ['mara', '🚀', '#8fa8f0', 2],
  ['mara', '🌕', '#5b6bb5', 1],
  ['coldbrew', '☕', '#f2c9a0', 3],
  ['hoopsmath', '🏀', '#f7b58a', 5],
  ['northside', '🌽', '#ffe08a', 6],
  ['quietwhale', '🐳', '#8fd0f5', 8],
  ['pollwatcher', '🗳️', '#b9c8f5', 10],
  ['sundaybets', '🥞', '#f8cfa8', 11],
  ['longshotlu', '🎨', '#f2b8d4', 13],
];

/** Stories last a day, so the traders tell new ones as soon as theirs are gone. */
export function tellStories(sandbox: Sandbox): void {
  const { social } = sandbox.world;
  const now = sandbox.now();
  const lasting = social.stories.filter(({ createdAtMs }) => now - createdAtMs < DAY);
  // Leaves the list untouched, so expired stories stay in it until the next telling.
  if (lasting.some(({ face }) => face)) return;
  const told = SCENES.flatMap(([handle, emoji, tint, hoursAgo], index): Story[] => {
    const trader = TRADERS.find((each) => each.handle === handle);
    if (!trader) return [];
    // The last scene, at index 8, comes out 12 hours and 52 minutes old.
    const createdAtMs = now - hoursAgo * HOUR + index * MINUTE;
    const id = `story-${Math.floor(now / MINUTE)}-${index}`;
    const { userId } = trader;
    return [{ id, userId, face: { emoji, tint }, mediaUrl: null, createdAtMs, seenBy: [] }];
  });
  social.stories = [...lasting, ...told];
  sandbox.changed();
}
