/**
 * Describes the saved push state: installations by id, each with its sessions by id and the
 * requests already applied to it.
 */
export type PushSession = {
  owner: string;
  state: 'active' | 'revoked';
  /**
   * Null for a session that was deleted before it was ever opened.
   */
  bindingRevision: string | null;
  registrationRevision: string;
  tokenDigest: string | null;
};

export type Applied = {
  sessionId: string | null;
  bindingRevision: string;
  registrationRevision: string | null;
  tokenDigest: string | null;
};

export type PushInstallation = {
  credentialDigest: string;
  /**
   * Moves on when a session is opened or the current one ends.
   */
  bindingRevision: string;
  currentSessionId: string | null;
  sessions: Record<string, PushSession>;
  /** What each request applied, so that the same request gets the same answer again. */
  requests: Record<string, { asked: string; applied: Applied }>;
};

export type PushWorld = { installations: Record<string, PushInstallation> };

export const freshPush = (): PushWorld => ({ installations: {} });
