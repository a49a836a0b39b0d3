import { type PushClock, PushDeadline } from './deadline';
import type { PushFacts } from './pushState';

export interface RegistrationSyncParts {
  readonly clock: PushClock;
  readonly facts: Readonly<PushFacts>;
  /** Whether no sign-in or sign-out is in the way of a new run. */
  readonly isFree: () => boolean;
  readonly enable: (owner: string, deadline: PushDeadline) => Promise<void>;
  readonly onFailure: (error: unknown) => void;
}

/** One registration run for each sign-in state; the next waits for the one it replaces. */
export function createRegistrationSync(parts: RegistrationSyncParts) {
  const { clock, facts, enable } = parts;
  let running: { epoch: number; abort: AbortController; done: Promise<void> } | null = null;

  async function run(owner: string, epoch: number, { signal }: AbortController): Promise<void> {
    const isCurrent = () => facts.ready && facts.owner === owner && facts.authEpoch === epoch;
    try {
      await enable(owner, new PushDeadline({ signal, isCurrent }, clock));
    } catch (error) {
      if (!signal.aborted) parts.onFailure(error);
    } finally {
      running = null;
    }
  }

  async function sync(): Promise<void> {
    const { ready, owner, authEpoch: epoch } = facts;
    if (!ready || owner === null || !parts.isFree()) return;
    if (running && running.epoch !== epoch) {
      await running.done;
      return facts.authEpoch === epoch ? sync() : undefined;
    }
    if (!running) {
      const abort = new AbortController();
      running = { epoch, abort, done: run(owner, epoch, abort) };
    }
    return running.done;
  }

  return { sync, abort: () => running?.abort.abort() };
}
