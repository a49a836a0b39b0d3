import { createListeners } from '../lib/listeners';

/** What a record of the server says, and when its reading began (`Date.now()`). */
type Served = { on: boolean; readAt: number };

type Flag = {
  /** What the server last agreed to. */
  agreed: { on: boolean; at: number } | null;
  /** What it is being asked for, and what it holds until it answers. */
  asked: { on: boolean; held: boolean } | null;
  /** Grows with every change that is to be seen, and tells whether that was a step back. */
  turn: number;
  undone: boolean;
};

export type OwnFlagsSetup = {
  now: () => number;
  /** Who is signed in. */
  identity: () => string | null;
};

export type Refusal = { cause: unknown };

const UNTOUCHED: Flag = { agreed: null, asked: null, turn: 0, undone: false };

/** A state that begins anew with each person who signs in. */
export function perPerson<T>(identity: () => string | null, begin: () => T): () => T {
  let person = identity();
  let held = begin();
  return () => {
    const present = identity();
    if (present !== person) {
      person = present;
      held = begin();
    }
    return held;
  };
}

/**
 * What this person has switched on or off, laid over the server's records. A record counts again
 * once its reading began after the change had settled.
 */
export function createOwnFlags({ now, identity }: OwnFlagsSetup) {
  const changed = createListeners();
  const own = perPerson(identity, () => ({
    flags: new Map<string, Flag>(),
    moves: [] as { by: number; at: number }[],
  }));
  let turns = 0;

  const flagOf = (key: string): Flag => own().flags.get(key) ?? UNTOUCHED;

  function set(key: string, patch: Partial<Flag>): void {
    own().flags.set(key, { ...flagOf(key), ...patch });
    changed.emit();
  }

  function agree(key: string, on: boolean, patch: Partial<Flag> = {}): void {
    const at = now();
    own().moves.push({ by: on ? 1 : -1, at });
    set(key, { ...patch, agreed: { on, at } });
  }

  const settledOf = ({ agreed }: Flag, { on, readAt }: Served): boolean =>
    agreed && readAt <= agreed.at ? agreed.on : on;

  return {
    subscribe: changed.add,
    changed: changed.emit,

    of(key: string, served: Served) {
      const flag = flagOf(key);
      const { asked, turn, undone } = flag;
      const settled = settledOf(flag, served);
      const on = asked?.on ?? settled;
      return { on, confirmed: asked?.held ?? settled, busy: asked !== null, turn, undone };
    },

    /** How far a total moved that was read then. */
    movedSince(readAt: number): number {
      const { flags, moves } = own();
      const settled = moves.filter(({ at }) => at > readAt).map(({ by }) => by);
      const asked = [...flags.values()].map(({ asked }) =>
        asked ? Number(asked.on) - Number(asked.held) : 0,
      );
      return [...settled, ...asked].reduce((sum, by) => sum + by, 0);
    },

    /** Takes over a change that was made past this store. */
    hear(key: string, on: boolean): void {
      const { asked, agreed } = flagOf(key);
      if (asked !== null) return;
      // Told again, it may differ from what a record has said since, but no total moves twice.
      if (agreed?.on === on) set(key, { agreed: { on, at: now() } });
      else agree(key, on);
    },

    /** The same thing goes by another key from now on. */
    rename(from: string, to: string): void {
      const { flags } = own();
      const flag = flags.get(from);
      if (!flag) return;
      flags.delete(from);
      flags.set(to, flag);
      changed.emit();
    },

    /**
     * Shows the change at once and sends it. While one is under way another press does nothing, or
     * with `queue` is sent after it. Gives why the server refused, once it shows as before.
     */
    async toggle(
      key: () => string,
      served: Served,
      send: (on: boolean) => Promise<unknown>,
      { queue = false, onAgreed }: { queue?: boolean; onAgreed?: (on: boolean) => void } = {},
    ): Promise<Refusal | null> {
      const person = own();
      const running = flagOf(key()).asked;
      if (running) {
        const asked = { ...running, on: !running.on };
        if (queue) set(key(), { asked, turn: ++turns, undone: false });
        return null;
      }
      const held = settledOf(flagOf(key()), served);
      set(key(), { asked: { on: !held, held }, turn: ++turns, undone: false });

      for (;;) {
        const { asked } = flagOf(key());
        if (!asked || asked.on === asked.held) break;
        const { on } = asked;
        try {
          await send(on);
          if (own() !== person) return null;
          const wanted = flagOf(key()).asked?.on ?? on;
          agree(key(), on, { asked: wanted === on ? null : { on: wanted, held: on } });
          onAgreed?.(on);
        } catch (cause) {
          if (own() !== person) return null;
          if (flagOf(key()).asked?.on !== on) continue;
          set(key(), { asked: null, turn: ++turns, undone: true });
          return { cause };
        }
      }
      if (flagOf(key()).asked) set(key(), { asked: null });
      return null;
    },
  };
}
