import { type PushClock, PushDeadline } from './deadline';
import type { PushExchange } from './exchange';

export interface DeviceCleanupParts {
  readonly clock: PushClock;
  readonly exchange: PushExchange;
  readonly dismissNotifications: () => Promise<void>;
  readonly readLegacyRecord?: (() => Promise<object | null>) | undefined;
  readonly legacyCutoverComplete: boolean;
  readonly onLegacyRecord: () => void;
}

/** Takes off the device what belongs to the user who leaves. */
export function createDeviceCleanup(parts: DeviceCleanupParts) {
  const { clock, exchange, readLegacyRecord, legacyCutoverComplete } = parts;
  return {
    /** False on a device that still holds a registration of an earlier version: it can't prove itself clean. */
    async endSessions(deadline: PushDeadline): Promise<boolean> {
      await exchange.revokeAll(deadline);
      if (!readLegacyRecord || legacyCutoverComplete) return true;
      const record = await deadline.wait(readLegacyRecord, 5_000, 'push_storage');
      if (record) parts.onLegacyRecord();
      return !record;
    },

    async dismissNotifications(deadline: PushDeadline): Promise<void> {
      // Its own deadline: one that runs out must not stop the sign-out.
      const own = new PushDeadline(deadline.bounds, clock);
      await own.wait(parts.dismissNotifications, 1_000).catch(() => {});
      deadline.check();
    },
  };
}
