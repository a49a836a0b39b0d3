import type { PushDeadline } from './deadline';

export interface DeviceCleanupParts {
  readonly dismissNotifications: () => Promise<void>;
  readonly readLegacyRecord?: (() => Promise<object | null>) | undefined;
  readonly legacyCutoverComplete: boolean;
  readonly onLegacyRecord: () => void;
}

/** Takes off the device what belongs to the user who leaves. */
export function createDeviceCleanup(parts: DeviceCleanupParts) {
  const { readLegacyRecord, legacyCutoverComplete } = parts;
  return {
    /** With a registration of an earlier version, a device can't prove itself clean. */
    async isBlocked(deadline: PushDeadline): Promise<boolean> {
      if (!readLegacyRecord || legacyCutoverComplete) return false;
      const record = await deadline.wait(readLegacyRecord, 5_000, 'push_storage');
      if (record) parts.onLegacyRecord();
      return record !== null;
    },

    dismissNotifications: (deadline: PushDeadline) =>
      deadline.attempt((own) => own.wait(parts.dismissNotifications, 1_000), 1_000),
  };
}
