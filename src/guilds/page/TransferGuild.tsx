/*
 * Connects the page object to the transfer sheet, deciding when it appears and who is offered as a
 * successor.
 */
import { useModerationSlot } from '../../people/moderationSlot';
import { GuildTransferSheet } from './GuildTransferSheet';
import { transferCandidates } from './transferCandidates';
import type { GuildPart } from './useGuildPage';

/** The owner's way out. */
export function TransferGuild({ page }: GuildPart) {
  const { isBlocked } = useModerationSlot();
  const { guild, role, members, viewerId, transferring, deleting } = page;
  // The sheet needs a loaded member list, as an empty one would tell the owner that nobody can
  // take over. It also closes by itself once the role is no longer owner.
  if (!transferring || !members || role !== 'owner') return null;
  return (
    <GuildTransferSheet
      guildName={guild.name}
      candidates={transferCandidates(members, viewerId).filter(({ userId }) => !isBlocked(userId))}
      deleting={deleting}
      onClose={page.closeTransfer}
      onTransfer={page.handOver}
      onDelete={() => void page.remove()}
    />
  );
}
