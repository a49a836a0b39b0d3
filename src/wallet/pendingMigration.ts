/*
 * Keeps at most one confirmed conversion per owner in secret storage, as JSON under a key made
 * from the owner. What is stored is checked again on each read, so a damaged record ends in an
 * error and not in a missing one. Saving and clearing read the kept record first and share one
 * gate, because each decides by what it has just read.
 */
import { createGate } from '../lib/gate';
import { userIdHex } from '../lib/hexId';
import { isOpaqueId } from '../lib/opaqueId';
import { isRecord, parseJson } from '../lib/record';
import {
  type MigrationPreview,
  migrationInvalid,
  sameMigrationTerms,
  validateMigrationPreview,
} from '../money/migration';
import { secureStore } from '../platform/secureStore';
import type { SecretStorage } from './savedRecords';

/** A balance conversion the user confirmed, kept until its outcome is final. */
export type PendingMigration = {
  version: 1;
  /** The sign-in identity. */
  owner: string;
  preview: MigrationPreview;
  idempotencyKey: string;
  /** Null until the server has told of it. */
  migrationId: string | null;
};

const LONGEST = 8192;

/**
 * An owner that isn't an opaque id is refused before the storage is touched.
 */
function keyOf(owner: string): string {
  if (!isOpaqueId(owner)) throw migrationInvalid();
  return `murn.funding-migration.${userIdHex(owner)}`;
}

function parsePending(text: string, owner: string): PendingMigration {
  const saved = text.length <= LONGEST ? parseJson(text) : null;
  if (isRecord(saved) && saved.version === 1 && saved.owner === owner) {
    const { idempotencyKey, migrationId } = saved;
    const preview = validateMigrationPreview(saved.preview, false);
    // With a preview "p1", the saved migrationId may be null or "p1"; "p2" makes the whole record
    // invalid.
    const isKnown = migrationId === null || migrationId === preview.previewId;
    if (isOpaqueId(idempotencyKey) && isKnown) {
      return { version: 1, owner, preview, idempotencyKey, migrationId };
    }
  }
  throw migrationInvalid();
}

export function createPendingMigrations(storage: SecretStorage) {
  const inTurn = createGate(1);

  async function read(owner: string): Promise<PendingMigration | null> {
    const text = await storage.get(keyOf(owner));
    if (text == null) return null;
    try {
      return parsePending(text, owner);
    } catch {
      // The record stays where it is. A failure of the storage itself arises outside this try and
      // reaches the caller unchanged.
      throw new Error(
        'Saved conversion needs recovery. Check its status before starting another conversion.',
      );
    }
  }

  return {
    readPendingMigration: read,

    /** The same request may be saved again; another one never takes its place. */
    savePendingMigration: (pending: PendingMigration): Promise<void> =>
      inTurn(async () => {
        const { version, owner, preview, idempotencyKey, migrationId } = pending;
        const kept = await read(owner);
        // migrationId isn't compared, so a later save of the same request can put the server's id
        // in place of null.
        const isSame =
          kept === null ||
          (kept.idempotencyKey === idempotencyKey &&
            kept.preview.previewId === preview.previewId &&
            sameMigrationTerms(kept.preview, preview));
        if (!isSame) throw migrationInvalid();
        const text = JSON.stringify({ version, owner, preview, idempotencyKey, migrationId });
        await storage.set(keyOf(owner), text);
      }),

    clearPendingMigration: (owner: string, idempotencyKey: string): Promise<void> =>
      inTurn(async () => {
        const kept = await read(owner);
        // A late clear for an older key leaves a newer request alone.
        if (kept?.idempotencyKey === idempotencyKey) await storage.remove(keyOf(owner));
      }),
  };
}

export const { readPendingMigration, savePendingMigration, clearPendingMigration } =
  createPendingMigrations(secureStore);
