import type { PushDeadline } from './deadline';
import { mustKnowHistory, type PushExchange } from './exchange';
import { must } from './fields';
import type { PushJournal } from './journal';
import {
  isBootstrapAbandoned,
  isOpen,
  isRevoked,
  type PushJournalSlot,
  type PushJournalState,
} from './journalRecords';
import type { PushPlatform } from './operations';
import { fail } from './pushError';
import type { PushFacts } from './pushState';
import type { PushInspection } from './replies';
import type { PushTransport } from './transport';

export interface RegistrationParts {
  readonly platform: PushPlatform;
  readonly journal: PushJournal;
  readonly transport: PushTransport;
  readonly exchange: PushExchange;
  readonly randomUUID: () => string;
  readonly getDeviceToken: () => Promise<string | null>;
  readonly facts: Readonly<PushFacts>;
  readonly publish: (change: Partial<PushFacts>) => void;
  readonly restored: (deadline: PushDeadline) => Promise<PushJournalState>;
  /** Whether a login or an unfinished sign-out is in the way. */
  readonly isBlocked: (deadline: PushDeadline) => Promise<boolean>;
}

type Checkpoint = NonNullable<PushJournalSlot['checkpoint']>;
type CheckedSlot = PushJournalSlot & { readonly checkpoint: Checkpoint };

function slotMatches(
  slot: PushJournalSlot | null,
  inspection: PushInspection,
  allowMissingDigest = false,
): slot is CheckedSlot {
  const { session, bindingRevision, currentSessionId } = inspection;
  if (!slot?.checkpoint || session?.state !== 'active') return false;
  const { sessionId } = slot.descriptor;
  const { kind, applied } = slot.checkpoint;
  const isDigestMissing =
    allowMissingDigest && kind === 'register' && session.currentTokenDigest === null;
  return (
    currentSessionId === sessionId &&
    session.sessionId === sessionId &&
    bindingRevision === applied.bindingRevision &&
    session.bindingRevision === applied.bindingRevision &&
    session.registrationRevision === applied.registrationRevision &&
    (session.currentTokenDigest === applied.tokenDigest || isDigestMissing)
  );
}

const isAcknowledged = ({ operation, checkpoint }: PushJournalSlot) =>
  checkpoint !== null && checkpoint.requestId === operation?.requestId;

/** Brings the device's registration in line with the service, going on from whatever the journal holds. */
export function createRegistration(parts: RegistrationParts) {
  const { journal, transport, exchange, randomUUID, facts, publish, restored } = parts;

  const openSlot = (owner: string): PushJournalSlot | null =>
    journal
      .snapshot()
      .slots.find(
        (slot) => slot && slot.descriptor.owner === owner && isOpen(slot) && !slot.revoke,
      ) ?? null;

  const slotOf = (sessionId: string): PushJournalSlot | null =>
    journal.snapshot().slots.find((slot) => slot?.descriptor.sessionId === sessionId) ?? null;

  async function retireForeignSessions(owner: string, deadline: PushDeadline): Promise<void> {
    for (const slot of journal.snapshot().slots) {
      if (!slot) continue;
      const isOurs = slot.descriptor.owner === owner && isOpen(slot);
      if (!isOurs || slot.revoke || !slot.operation) await exchange.revokeSlot(slot, deadline);
    }
    for (const slot of journal.snapshot().slots) {
      if (!slot || (isOpen(slot) && !isRevoked(slot))) continue;
      const { sessionId } = slot.descriptor;
      await exchange.clearCurrent(sessionId, deadline);
      await deadline.checked(journal.compact(sessionId, deadline.bounds));
    }
  }

  async function confirm(owner: string, sessionId: string, deadline: PushDeadline): Promise<void> {
    const { currentSessionId } = journal.snapshot();
    if (currentSessionId !== sessionId) {
      await deadline.checked(journal.setCurrent(sessionId, currentSessionId, deadline.bounds));
    }
    publish({
      registered: { owner, sessionId, epoch: facts.authEpoch },
      registration: 'registered',
      phase: 'ready',
      reason: null,
    });
  }

  async function inspectUnbound(deadline: PushDeadline): Promise<PushInspection> {
    const inspection = await exchange.inspect(null, deadline);
    must(inspection.currentSessionId === null);
    return inspection;
  }

  async function introduceInstallation(owner: string, deadline: PushDeadline): Promise<void> {
    const { bounds } = deadline;
    await deadline.checked(journal.ensureInstallation(bounds));
    const held = journal.snapshot();
    let { bootstrap } = held;
    const isAbandoned = bootstrap !== null && isBootstrapAbandoned(held, bootstrap);
    if (bootstrap && (bootstrap.owner !== owner || isAbandoned)) {
      const inspection = await inspectUnbound(deadline);
      if (!isAbandoned) {
        await deadline.checked(journal.abandonBootstrap(bootstrap, inspection, bounds));
      }
      bootstrap = null;
    }
    bootstrap ??= await deadline.checked(journal.prepareBootstrap(owner, randomUUID(), bounds));
    if (journal.snapshot().bootstrapAck?.operation.requestId !== bootstrap.requestId) {
      await exchange.send(bootstrap, deadline);
    }
  }

  async function openSession(owner: string, deadline: PushDeadline): Promise<CheckedSlot> {
    await introduceInstallation(owner, deadline);
    const { bindingRevision } = await inspectUnbound(deadline);
    const sessionId = randomUUID();
    const bind = await deadline.checked(
      journal.prepareBind(owner, sessionId, randomUUID(), bindingRevision, deadline.bounds),
    );
    await exchange.send(bind, deadline);
    const slot = slotOf(sessionId);
    const inspection = await exchange.inspect(sessionId, deadline);
    return slotMatches(slot, inspection) ? slot : fail('push_conflict');
  }

  /** The session to register the token for; null when the service no longer agrees with the journal. */
  async function resume(
    found: PushJournalSlot,
    owner: string,
    deadline: PushDeadline,
  ): Promise<CheckedSlot | null> {
    let slot: PushJournalSlot | null = found;
    if (found.operation && !isAcknowledged(found)) {
      await exchange.send(found.operation, deadline);
      slot = openSlot(owner);
    }
    const { sessionId } = found.descriptor;
    const inspection = await exchange.inspect(sessionId, deadline);
    if (!slotMatches(slot, inspection)) {
      publish({ registered: null, registration: 'unavailable' });
      if (slotMatches(slot, inspection, true)) return slot;
      const isGone =
        inspection.session?.state === 'revoked' || inspection.currentSessionId !== sessionId;
      if (slot && isGone) await exchange.revokeSlot(slot, deadline);
      return null;
    }
    if (slot.checkpoint.kind === 'register') await confirm(owner, sessionId, deadline);
    return slot;
  }

  async function register(
    slot: CheckedSlot,
    owner: string,
    token: string,
    deadline: PushDeadline,
  ): Promise<void> {
    const { sessionId } = slot.descriptor;
    const { bindingRevision, registrationRevision } = slot.checkpoint.applied;
    const operation = await deadline.checked(
      journal.prepareRegister(
        sessionId,
        randomUUID(),
        bindingRevision,
        registrationRevision,
        token,
        parts.platform,
        deadline.bounds,
      ),
    );
    const { currentRegistration } = await exchange.send(operation, deadline);
    const inspection = await exchange.inspect(sessionId, deadline);
    if (currentRegistration && slotMatches(slotOf(sessionId), inspection)) {
      await confirm(owner, sessionId, deadline);
    } else {
      publish({ registered: null, registration: 'unavailable', phase: 'ready' });
    }
  }

  async function enable(owner: string, deadline: PushDeadline): Promise<void> {
    await deadline.checked(restored(deadline));
    if (await deadline.checked(parts.isBlocked(deadline))) return;
    mustKnowHistory(journal.snapshot());
    await retireForeignSessions(owner, deadline);

    const found = openSlot(owner);
    let slot = found && (await resume(found, owner, deadline));
    if (found && !slot) return publish({ phase: 'ready' });

    const token = await deadline.wait(parts.getDeviceToken, 10_000);
    if (!token) {
      return publish({
        phase: 'ready',
        registration: facts.registered ? facts.registration : 'unavailable',
      });
    }
    const { registered } = facts;
    if (registered && slot?.operation?.kind === 'register' && slot.operation.token === token) {
      return publish({ phase: 'ready' });
    }
    if (!slot) {
      if (!(await deadline.checked(transport.capability(deadline.bounds)))) {
        return publish({ phase: 'ready', registration: 'unavailable' });
      }
      slot = await openSession(owner, deadline);
    }
    await register(slot, owner, token, deadline);
  }

  return async (owner: string, deadline: PushDeadline): Promise<void> => {
    try {
      await enable(owner, deadline);
    } catch (error) {
      if (!(await exchange.isStartedOver(error, deadline))) throw error;
      await enable(owner, deadline);
    }
  };
}
