import { isAbort } from '../lib/abort';
import { isAppActive } from '../platform/appState';
import { readRetryDelay } from '../server/readRetry';
import type { Live } from './owner';

/** Gives true once there is nothing left to look after; whoever looks tells what has settled. */
type Look = (live: Live, person: string) => Promise<boolean>;
type Followed = {
  look: Look;
  looks: number;
  isLooking: boolean;
  timer?: ReturnType<typeof setTimeout>;
};

/** Soon at first, while people wait for it; rarely once it takes its time. */
const GAPS = [
  { looks: 15, ms: 2_000 },
  { looks: 30, ms: 5_000 },
  { looks: 60, ms: 15_000 },
];
const LONGEST_GAP_MS = 60_000;

const gapAfter = (made: number) => GAPS.find(({ looks }) => made < looks)?.ms ?? LONGEST_GAP_MS;

/**
 * Looks after each order, claim, withdrawal, conversion and cash-out until it is over, as long as the
 * app is in front, beside the screens that show it. It only reads. `openMoney` tells what keeps other
 * money waiting meanwhile.
 */
export function createLookout({ isAppActive }: { isAppActive: () => boolean }) {
  const followed = new Map<string, Followed>();
  let person: string | null = null;
  let sets = 0;

  function wait(what: string, own: Followed, atLeastMs = 0): void {
    clearTimeout(own.timer);
    const gapMs = Math.max(gapAfter(own.looks), atLeastMs);
    own.timer = setTimeout(() => void look(what, own), gapMs);
  }

  async function look(what: string, own: Followed): Promise<void> {
    own.timer = undefined;
    const live = () => followed.get(what) === own;
    // `resume` goes on with it.
    if (!live() || person === null || !isAppActive()) return;
    own.looks++;
    own.isLooking = true;
    try {
      const isOver = await own.look(live, person).finally(() => {
        own.isLooking = false;
      });
      if (!live()) return;
      if (isOver) followed.delete(what);
      else wait(what, own);
    } catch (error) {
      if (!live()) return;
      // A read that something newer has overtaken tells nothing.
      const delay = isAbort(error) ? 0 : readRetryDelay(error, 1);
      if (delay === null) followed.delete(what);
      else wait(what, own, delay);
    }
  }

  function setPerson(next: string | null): () => void {
    const own = ++sets;
    if (next !== person) {
      person = next;
      for (const { timer } of followed.values()) clearTimeout(timer);
      followed.clear();
    }
    // Android may draw the app anew before the old tree is gone: what the new one has set stays.
    return () => {
      if (own === sets) setPerson(null);
    };
  }

  return {
    /** Whatever was followed for somebody else is theirs to look after. Gives what ends it. */
    setPerson,
    follow(what: string, look: Look): void {
      if (person === null || followed.has(what)) return;
      const own: Followed = { look, looks: 0, isLooking: false };
      followed.set(what, own);
      wait(what, own);
    },
    /** The app is in front again. */
    resume(): void {
      for (const [what, own] of followed) {
        own.looks = 0;
        if (!own.isLooking) wait(what, own);
      }
    },
  };
}

export const lookout = createLookout({ isAppActive });
