/*
 * Holds the shape of the guild form and the pure conversions around it: from a stored guild to
 * form values, from the form to a request body, from a name to an address, and from a failure to
 * the sentence shown. The editor lays the user's changes over formOf's values and passes the
 * result to guildBody when saving.
 */
import { ApiError } from '../../server/apiError';
import type { Draft } from '../../server/draft';
import { socialRefusal } from '../../server/failures';
import type { Guild, GuildFields, GuildJoinPolicy } from '../../server/records/guilds';

export const NAME_LIMIT = 40;
export const DESCRIPTION_LIMIT = 250;
const SLUG_LIMIT = 30;
const SHORTEST = 3;

export type GuildForm = {
  name: string;
  description: string;
  joinPolicy: GuildJoinPolicy;
  avatar: string | null;
  banner: string | null;
};

const EMPTY_FORM: GuildForm = {
  name: '',
  description: '',
  joinPolicy: 'open',
  avatar: null,
  banner: null,
};

/** What the form holds before anybody has changed it. */
export const formOf = (guild: Guild | undefined): GuildForm =>
  guild
    ? {
        name: guild.name,
        description: guild.description ?? '',
        joinPolicy: guild.joinPolicy,
        avatar: guild.avatarUrl,
        banner: guild.bannerUrl,
      }
    : EMPTY_FORM;

/**
 * Each run of other characters becomes one underscore, and those at the ends are dropped. Accented
 * letters count as other characters, so "Zé!" leaves just "z".
 */
const addressable = (name: string): string =>
  name
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_+|_+$/g, '')
    .slice(0, SLUG_LIMIT);

/** The guild's name as its address may hold it. */
export function guildSlug(name: string): string {
  // A result under three characters gets a suffix: "z" becomes "z_guild".
  const slug = addressable(name);
  return slug.length < SHORTEST ? `${slug}_guild`.slice(0, SLUG_LIMIT) : slug;
}

/** Names in other scripts leave next to nothing for an address, and would all have the same one. */
export const newGuildSlug = (name: string, { key }: Draft): string =>
  guildSlug(addressable(name).length < SHORTEST ? `guild ${key}` : name);

/**
 * Trimmed first, so spaces can't make up the three characters.
 */
export const isNamed = ({ name }: GuildForm): boolean => name.trim().length >= SHORTEST;

/**
 * An address that is absent or null leaves its key out of the body altogether.
 */
type Pictures = { avatarUrl?: string | null; bannerUrl?: string | null };

/** Pictures are only ever replaced: a missing one stays as it was. */
export const guildBody = (
  { name, description, joinPolicy }: GuildForm,
  { avatarUrl, bannerUrl }: Pictures,
): GuildFields => ({
  name: name.trim(),
  description: description || null,
  joinPolicy,
  ...(avatarUrl && { avatarUrl }),
  ...(bannerUrl && { bannerUrl }),
});

const SAVE_FAILURES = new Map([
  ['SLUG_TAKEN', 'That guild name is taken - try another.'],
  ['FORBIDDEN', 'Only the guild’s owner and admins can edit it.'],
  ['VALIDATION_FAILED', 'That name has characters we can’t use — letters and numbers work best.'],
]);

export function guildSaveError(error: unknown): string {
  // An error of another kind matches no entry in the table and ends at the general sentence,
  // unless socialRefusal has words for it.
  const code = error instanceof ApiError ? error.code : '';
  return socialRefusal(error) ?? SAVE_FAILURES.get(code) ?? 'Could not save. Try again.';
}

export const guildDeleteError = (error: unknown): string =>
  error instanceof ApiError && error.code === 'FORBIDDEN'
    ? 'Only the guild’s owner can delete it.'
    : 'Could not delete the guild. Try again.';
