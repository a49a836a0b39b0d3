/*
 * Builds the sheet of actions on one guild member and, for a change of owner or a removal, a
 * second dialog that is put up through `show`. Each change runs through the page's `manage`, which
 * supplies the viewer's id, keeps changes in turn and tells what failed. A new role is patched
 * into the member list already read, while a removal or a new owner expires the whole guild.
 */
import { guildTransferError } from '../../people/guilds/guildErrors';
import { expireGuild, membersReading } from '../../people/guilds/membership';
import {
  removeGuildMember,
  setGuildMemberRole,
  transferGuildOwnership,
} from '../../server/endpoints/guilds';
import type { ActionDialogModel, DialogAction } from '../../ui/ActionDialog';
import type { GuildPageModel } from './useGuildPage';

type Member = { userId: string; name: string; isAdmin: boolean };
type Show = (dialog: ActionDialogModel) => void;
const CANCEL: DialogAction = { label: 'Cancel' };

/** What an owner or admin can do to a member; the graver steps ask once more. */
export function manageDialog(
  page: GuildPageModel,
  { userId, name, isAdmin }: Member,
  show: Show,
): ActionDialogModel {
  const { guildId, guild, role, manage } = page;
  const setRole = (next: 'admin' | 'member') =>
    manage(async (viewerId) => {
      // Has to resolve before the list is touched: a refused change throws here, and the old role
      // stays on show.
      await setGuildMemberRole(viewerId, guildId, userId, next);
      membersReading.change(
        (members) => members.map((one) => (one.userId === userId ? { ...one, role: next } : one)),
        guildId,
      );
    });

  const confirmOwner = () =>
    show({
      title: `Make ${name} the owner?`,
      message: `They’ll be able to edit and delete ${guild.name} and manage everyone. You’ll stay on as an admin, and only they can hand it back.`,
      layout: 'row',
      actions: [
        CANCEL,
        {
          label: 'Make owner',
          tone: 'primary',
          onPress: () =>
            manage(async (viewerId) => {
              // The false is what sets this apart from the page's handOver, which passes true and
              // then shows the viewer as outside the guild. Here the old owner stays on as an
              // admin.
              await transferGuildOwnership(viewerId, guildId, userId, false);
              expireGuild(guildId);
            }, guildTransferError),
        },
      ],
    });
  const confirmRemove = () =>
    show({
      title: `Remove ${name}?`,
      message:
        'They’ll lose access to this guild and its chat, and can’t join again — by the open door or an old link — until you let them back in from the guild’s Info tab.',
      layout: 'row',
      actions: [
        CANCEL,
        {
          label: 'Remove',
          tone: 'destructive',
          onPress: () =>
            manage(async (viewerId) => {
              await removeGuildMember(viewerId, guildId, userId);
              expireGuild(guildId);
            }),
        },
      ],
    });

  // Only an owner's sheet gets these two; an admin sees just removal and Cancel.
  const ownersOwn: DialogAction[] = [
    { label: 'Make owner', onPress: confirmOwner },
    {
      label: isAdmin ? 'Remove admin' : 'Make admin',
      onPress: () => setRole(isAdmin ? 'member' : 'admin'),
    },
  ];
  return {
    title: name,
    message: isAdmin ? 'Admin of this guild' : 'Member of this guild',
    actions: [
      ...(role === 'owner' ? ownersOwn : []),
      { label: 'Remove from guild', tone: 'destructive', onPress: confirmRemove },
      CANCEL,
    ],
  };
}
