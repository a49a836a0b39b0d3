import { flag, id, list, number, orElse, type Read, record, text } from '../lib/reader';
import { readAtomic } from '../money/atomic';

/** What the server says of deleting an account: whether it can be, and what would be lost. */
export const readAccountDeletion = record({
  userId: id,
  canDelete: flag,
  cashAtomic: orElse(readAtomic, '0'),
  forfeitAtomic: readAtomic,
  openPositions: orElse(number, 0),
  openOperations: orElse(number, 0),
  ownedGuilds: orElse(list(record({ id, name: text })), []),
});
export type AccountDeletionCheck = Read<typeof readAccountDeletion>;
