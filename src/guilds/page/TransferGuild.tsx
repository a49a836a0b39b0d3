import { GuildTransferSheet } from './GuildTransferSheet';
import { transferCandidates } from './transferCandidates';
import { type GuildPart, useGuildTitle, usePageState } from './useGuildPage';

/** The owner's way out. */
export function TransferGuild({ page }: GuildPart) {
  const guildName = useGuildTitle(page);
  const members = usePageState(page, 'members') ?? [];
  const viewerId = usePageState(page, 'viewerId');
  const isOwner = usePageState(page, 'role') === 'owner';
  if (!usePageState(page, 'transferring') || !isOwner) return null;
  return (
    <GuildTransferSheet
      guildName={guildName}
      candidates={transferCandidates(members, viewerId)}
      onClose={page.closeTransfer}
      onTransfer={page.handOver}
      onDelete={() => void page.remove()}
    />
  );
}
