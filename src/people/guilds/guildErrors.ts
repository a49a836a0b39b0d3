/*
 * Turns failed guild requests into the sentences that people read. Each exported function hands
 * its own table to textFor, which takes the first row matching the error's code or status, or else
 * the closing sentence. Order within a table therefore matters: rows for codes stand before those
 * for statuses, so that the more precise text wins. A few predicates beside them answer what other
 * code has to branch on.
 */
import { fieldsOf, isRecord } from '../../lib/record';
import { socialRefusal } from '../../server/failures';

export const BONUS_PHONE_USED_COPY =
  'Another account on this phone is already in a bonus guild, so this one can’t join.';
export const BONUS_GUILD_OWNER_LOCKED_COPY =
  'This guild is in the Murn bonus, so it can’t change owner right now.';

/** A row of a table applies to its code or its status; the first that applies is said. */
type Row = [when: string | number, text: string];

/**
 * Shared by the tables that have no wording of their own for 429.
 */
const TOO_MANY: Row = [429, 'Too many requests. Wait a minute and try again.'];

function textFor(error: unknown, rows: readonly Row[], otherwise: string): string {
  const { code, status } = fieldsOf(error);
  // The type of the row's key picks the field: text is compared with code, a number with status.
  // An error with status 404 and code BANNED gives the text for BANNED in guildJoinError, as that
  // row comes first.
  const applies = ([when]: Row) => when === (typeof when === 'string' ? code : status);
  return rows.find(applies)?.[1] ?? otherwise;
}

/** The guild, the member or the message is no longer there. */
export const guildGone = (error: unknown): boolean => isRecord(error) && error.status === 404;

/** What is gone already needs no removal. */
export const orGone = (removal: Promise<unknown>): Promise<unknown> =>
  removal.catch((error) => {
    // A 404 makes the promise resolve with undefined; other failures are passed on to the caller.
    if (!guildGone(error)) throw error;
  });

export const isBonusPhoneUsed = (error: unknown): boolean =>
  isRecord(error) && error.code === 'BONUS_PHONE_USED';

/**
 * A tag to branch on, where guildJoinError gives the sentence for the same code.
 */
export const guildJoinRefusal = (error: unknown): 'bonus_phone_used' | null =>
  isBonusPhoneUsed(error) ? 'bonus_phone_used' : null;

export const GUILD_GONE_COPY = 'This guild no longer exists.';

/**
 * The route changes the wording for 404 alone: whoever came by a link reads that the invite is no
 * longer valid, others that the guild is gone.
 */
export const guildJoinError = (error: unknown, route: 'open' | 'invite' = 'open'): string =>
  textFor(
    error,
    [
      ['BONUS_PHONE_USED', BONUS_PHONE_USED_COPY],
      ['REQUIREMENTS_NOT_MET', 'You don’t meet this guild’s requirements yet.'],
      ['INVITE_ONLY', 'This guild is invite-only. Ask its owner or an admin for an invite link.'],
      ['CLOSED', 'This guild isn’t accepting new members.'],
      ['BANNED', 'You were removed from this guild. Ask its owner or an admin to let you back in.'],
      ['VENDOR_UNAVAILABLE', 'We couldn’t check this guild’s requirements. Try again in a minute.'],
      [
        'ACCOUNT_RESTRICTED',
        'Your account can’t join guilds yet. Contact support if this looks wrong.',
      ],
      [404, route === 'invite' ? 'This invite is no longer valid.' : GUILD_GONE_COPY],
      TOO_MANY,
    ],
    'Could not join right now. Try again.',
  );

export const guildLeaveError = (error: unknown): string =>
  textFor(
    error,
    [
      [
        'OWNER_MUST_TRANSFER',
        'You own this guild. Hand it over to another member first, or delete it.',
      ],
      [404, 'You’re no longer a member of this guild.'],
      TOO_MANY,
    ],
    'Could not leave right now. Try again.',
  );

export const guildManageError = (error: unknown): string =>
  textFor(
    error,
    [
      [
        403,
        'You can’t manage that member. Admins can remove regular members; only the owner manages admins.',
      ],
      [404, 'They’re no longer in this guild.'],
      TOO_MANY,
    ],
    'Could not update this member. Try again.',
  );

/**
 * The bonus lock is matched by its code ahead of 403, so an owner who is refused for it isn't told
 * that only the owner can do this.
 */
export const guildTransferError = (error: unknown): string =>
  textFor(
    error,
    [
      ['BONUS_GUILD_OWNER_LOCKED', BONUS_GUILD_OWNER_LOCKED_COPY],
      [403, 'Only the owner can hand this guild over.'],
      [404, 'They’re no longer in this guild.'],
      TOO_MANY,
    ],
    'Could not hand the guild over. Try again.',
  );

/** For what owners and admins do beside managing members. */
export const guildModerationError = (error: unknown): string =>
  textFor(
    error,
    [[403, 'You can’t do that in this guild.'], [404, 'That’s already gone.'], TOO_MANY],
    'Could not do that right now. Try again.',
  );

const REFUSED = 'This can’t be posted. Change it and try again.';

/**
 * What socialRefusal has to say goes first, and the table is used when it gives null or undefined.
 * A timeout gets its own text because the message may have arrived, and sending it again could
 * post it twice. The row for 429 speaks of messages and takes the place of the shared one.
 */
export const guildSendError = (error: unknown): string =>
  socialRefusal(error) ??
  textFor(
    error,
    [
      ['CONTENT_NOT_ALLOWED', REFUSED],
      ['SOCIAL_SUSPENDED', REFUSED],
      [
        'ACCOUNT_RESTRICTED',
        'Your account can’t post in guild chat yet. Contact support if this looks wrong.',
      ],
      [
        'REQUEST_TIMEOUT',
        'Your message may not have sent. Check the chat before sending it again.',
      ],
      ['VALIDATION_FAILED', 'Messages can be up to 500 characters.'],
      [404, 'You’re no longer a member of this guild.'],
      [429, 'You’re sending messages too fast. Wait a moment and try again.'],
    ],
    'Message not sent. Check your connection and try again.',
  );
