/*
 * Decides whether a tapped notification may still open something for the person signed in. A
 * response is parsed into a tap, held as the single pending one, and tied to the first identity
 * and auth version rendered, then to the auth epoch of the ready state. Each reconcile drops the
 * tap once render or state no longer fit it, and consume gives it up at most once. Finished keys
 * are remembered so that the same response is not taken again.
 */
import { dropOldest } from '../lib/boundedCache';
import { DEFAULT_ACTION } from '../platform/notifications';
import type { PushAuthRender } from './authRenders';
import { isId, isRevision } from './fields';
import type { PushState } from './pushState';

const MOST_FINISHED = 64;

export interface PushTap {
  readonly key: string;
  readonly notificationId: string;
  readonly pushSessionId: string;
}

function plain(value: unknown): Record<PropertyKey, unknown> {
  if (typeof value === 'object' && value !== null) {
    const prototype: unknown = Object.getPrototypeOf(value);
    // Whatever realm an object comes from, the prototype of a plain one has none itself.
    if (prototype === null || Object.getPrototypeOf(prototype) === null) {
      return value as Record<PropertyKey, unknown>;
    }
  }
  throw new TypeError('Not a plain record.');
}

export function parsePushTap(response: unknown): PushTap | null {
  try {
    const { actionIdentifier, notification } = plain(response);
    if (actionIdentifier !== DEFAULT_ACTION) return null;
    const { identifier, content } = plain(plain(notification).request);
    if (typeof identifier !== 'string' || identifier === '' || identifier.length > 1024)
      return null;
    const data = plain(plain(content).data);
    const { notificationId, pushSessionId } = data;
    // Reflect.ownKeys also counts symbols and non-enumerable keys, so data must hold these two
    // fields and nothing else.
    if (
      Reflect.ownKeys(data).length !== 2 ||
      !Object.hasOwn(data, 'notificationId') ||
      !Object.hasOwn(data, 'pushSessionId') ||
      !isRevision(notificationId) ||
      notificationId === '0' ||
      !isId(pushSessionId)
    ) {
      return null;
    }
    // Encoding the parts as an array keeps their borders: 'a' with 'bc' and 'ab' with 'c' give
    // different keys.
    const key = JSON.stringify([identifier, DEFAULT_ACTION, notificationId, pushSessionId]);
    return Object.freeze({ key, notificationId, pushSessionId });
  } catch {
    return null;
  }
}

export const getPushTapResponseIdentity = (response: unknown): string | null =>
  parsePushTap(response)?.key ?? null;

interface Attachment {
  readonly owner: string;
  readonly version: number;
  readonly epoch: number | null;
}

export function createPushTapPolicy({ onTerminal }: { onTerminal: (key: string) => void }) {
  let pending: PushTap | null = null;
  let attached: Attachment | null = null;
  let readySeen = false;
  const finished = new Set<string>();

  function discard(): void {
    if (!pending) return;
    const { key } = pending;
    // Cleared before onTerminal runs, so a callback that calls back into the policy finds no
    // pending tap.
    pending = null;
    attached = null;
    finished.add(key);
    dropOldest(finished, MOST_FINISHED);
    try {
      onTerminal(key);
    } catch {
      // The tap is over either way.
    }
  }

  function belongs(tap: PushTap, render: PushAuthRender, state: PushState): boolean {
    const { phase, navigation } = state;
    if (state.transition !== null || (phase !== 'restoring' && phase !== 'ready')) return false;
    // Before sign-in is known, a tap may wait only if no ready render was seen, no identity is
    // attached and the state names nobody.
    if (!render.ready) return !(readySeen || attached || state.ready || state.identity !== null);
    if (render.identity === null) return false;

    // The first identity rendered becomes the owner. A later sign-in, even by the same person
    // under a new version, ends the tap.
    attached ??= { owner: render.identity, version: render.version, epoch: null };
    if (render.identity !== attached.owner || render.version !== attached.version) return false;
    // The state may trail the render only until an epoch is fixed; falling back to not ready after
    // that ends the tap.
    if (!state.ready) {
      return attached.epoch === null && state.identity === null && phase === 'restoring';
    }
    if (
      state.identity !== attached.owner ||
      navigation.owner !== attached.owner ||
      navigation.authEpoch !== state.authEpoch
    ) {
      return false;
    }
    if (attached.epoch === null) attached = { ...attached, epoch: state.authEpoch };
    if (attached.epoch !== state.authEpoch) return false;
    if (navigation.status === 'restoring' && phase === 'restoring') return true;

    // Registration has not started, so being ineligible does not yet count against the tap and it
    // keeps waiting.
    const untried =
      state.registration === 'idle' &&
      state.reason === null &&
      navigation.status === 'ineligible' &&
      navigation.sessionId === null;
    const ours = navigation.status === 'eligible' && navigation.sessionId === tap.pushSessionId;
    return phase === 'ready' && (untried || ours);
  }

  function reconcile(render: PushAuthRender, state: PushState): void {
    // Noted even without a pending tap, so one that arrives during a later unready render is
    // refused.
    if (render.ready) readySeen = true;
    if (pending && !belongs(pending, render, state)) discard();
  }

  return {
    discard,
    reconcile,

    receive(response: unknown): boolean {
      const tap = parsePushTap(response);
      // A repeat leaves the pending tap alone. A response that does not parse also returns false,
      // but discards the pending one.
      if (tap && (finished.has(tap.key) || tap.key === pending?.key)) return false;
      discard();
      pending = tap;
      return tap !== null;
    },

    consume(render: PushAuthRender, state: PushState): boolean {
      reconcile(render, state);
      // The tap passed belongs in the reconcile just above, so what remains is to ask whether it
      // can open now. Epoch 0 counts as fixed; only null or undefined does not.
      const opens =
        pending !== null &&
        render.ready &&
        state.ready &&
        state.navigation.status === 'eligible' &&
        attached?.epoch != null;
      if (opens) discard();
      return opens;
    },
  };
}
