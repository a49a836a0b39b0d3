/**
 * Keeps the last identity noted as deleted, in memory only.
 */
let deletedIdentity: string | null = null;

export function noteAccountDeleted(identity: string): void {
  deletedIdentity = identity;
}

export const wasAccountDeleted = (identity: string | null): boolean =>
  identity !== null && identity === deletedIdentity;
