/*
 * Takes a guild join from the press to its visible result: the viewer's id is read first, the join
 * runs inside joinForBonus, and then the membership is shown. A failure becomes text kept by guild
 * id.
 */
import { useRef, useState } from 'react';
import { joinForBonus } from '../../people/guildBonus/joinForBonus';
import { guildJoinError } from '../../people/guilds/guildErrors';
import { showMembership } from '../../people/guilds/membership';
import { readViewerId } from '../../people/ownAccount';
import { joinGuild } from '../../server/endpoints/guilds';

/** Joins one guild at a time; why one refused stays under its row until it is tried again. */
export function useBonusGuildJoin() {
  // A ref changes at once, whereas busy keeps its old value until the next render and would let a
  // quick second press through.
  const isJoining = useRef(false);
  const [busy, setBusy] = useState<string | null>(null);
  const [errors, setErrors] = useState<ReadonlyMap<string, string>>(new Map());
  const say = (guildId: string, text: string) =>
    setErrors((before) => new Map(before).set(guildId, text));

  async function join(guildId: string) {
    if (isJoining.current) return;
    isJoining.current = true;
    setBusy(guildId);
    say(guildId, '');
    try {
      const userId = await readViewerId();
      await joinForBonus(() => joinGuild(userId, guildId));
      showMembership(guildId, true);
    } catch (error) {
      say(guildId, guildJoinError(error));
    }
    setBusy(null);
    isJoining.current = false;
  }
  return { busy, errors, join };
}
