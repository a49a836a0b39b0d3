import { createHash } from 'node:crypto';

const digest = (text: string): string => createHash('sha256').update(text).digest('hex');

export const conditionIdOf = (slug: string): string => `0x${digest(slug)}`;

/** Venues number outcomes in decimal digits. */
export const tokenId = (conditionId: string, outcomeIndex: number): string =>
  BigInt(`0x${digest(`${conditionId}/${outcomeIndex}`)}`).toString();

export const slugOf = (text: string): string =>
  text
    .normalize('NFD')
    .toLowerCase()
    .replace(/[\u0300-\u036f'’.,]/g, '')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');

/** Ids that carry a number, so that what they name can be found again without a table. */
export const numberedId = (slug: string, number: number): string =>
  `0x${digest(slug).slice(0, 52)}${number.toString(16).padStart(12, '0')}`;

export const numberIn = (conditionId: string): number =>
  Number.parseInt(conditionId.slice(-12), 16);
