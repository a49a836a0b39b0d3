/*
 * Keeps, for each guild, whether it is verified, and tells the subscribed components when that
 * changes. A mark on screen asks for a refresh, which reads the badges unless a recent answer is
 * held; the outcome is recorded and listeners redraw from it. One store is shared by the whole
 * app.
 */
import { useEffect, useSyncExternalStore } from 'react';
import { createListeners } from '../../lib/listeners';
import { isRecord } from '../../lib/record';
import { keyedFlight } from '../../lib/singleFlight';
import { getGuildBadges } from '../../server/endpoints/guilds';

export const MURN_VERIFIED_BADGE = 'murn_verified';
export const GUILD_VERIFIED_FRESH_MS = 1_800_000;
export const GUILD_VERIFIED_RETRY_MS = 60_000;

type Badges = Awaited<ReturnType<typeof getGuildBadges>>;
/**
 * When failed is set, verified is false for want of an answer, and the shorter waiting time
 * applies.
 */
type Entry = { verified: boolean; at: number; failed: boolean };
type Setup = { read: (guildId: string) => Promise<Badges>; now: () => number };

export const badgesVerified = (badges: unknown): boolean =>
  Array.isArray(badges) &&
  badges.some((badge) => isRecord(badge) && badge.id === MURN_VERIFIED_BADGE);

/** Which guilds are verified. Badges are public, so the answers outlive a sign-out. */
export function createGuildBadges({ read, now }: Setup) {
  const changed = createListeners();
  const entries = new Map<string, Entry>();
  const flight = keyedFlight<string, NonNullable<Badges>['badges']>();

  function record(guildId: string, verified: boolean, failed: boolean): void {
    const before = entries.get(guildId);
    entries.set(guildId, { verified, at: now(), failed });
    // The first answer counts as a change even when it is false, since undefined differs from it.
    // Later equal answers renew the time without a redraw.
    if (before?.verified !== verified) changed.emit();
  }

  const readBadges = (guildId: string) =>
    flight(guildId, async () => {
      const reply = await read(guildId).catch((error) => {
        record(guildId, false, true);
        throw error;
      });
      // Recorded before the check below: a missing reply counts as an answer of not verified and
      // is kept for the full time, though the caller still gets an error.
      record(guildId, badgesVerified(reply?.badges), false);
      if (!reply) throw new Error('The guild’s badges are missing.');
      return reply.badges;
    });

  return {
    read: readBadges,
    subscribe: changed.add,
    // Null means that nothing has been recorded yet.
    verified: (guildId: string): boolean | null => entries.get(guildId)?.verified ?? null,
    /** Reads, unless the answer is recent. */
    refresh(guildId: string): void {
      const entry = entries.get(guildId);
      const freshMs = entry?.failed ? GUILD_VERIFIED_RETRY_MS : GUILD_VERIFIED_FRESH_MS;
      // The failure is already in the entry, so the rejection is dropped here.
      if (!entry || now() - entry.at >= freshMs) readBadges(guildId).catch(() => {});
    },
  };
}

export const {
  read: readGuildBadges,
  subscribe: subscribeGuildVerified,
  verified: guildVerified,
  refresh: refreshGuildVerified,
} = createGuildBadges({ read: getGuildBadges, now: () => Date.now() });

export function useGuildVerified(guildId: string | null | undefined): boolean {
  useEffect(() => {
    if (guildId) refreshGuildVerified(guildId);
  }, [guildId]);
  return useSyncExternalStore(
    subscribeGuildVerified,
    () => Boolean(guildId) && guildVerified(guildId ?? '') === true,
  );
}
