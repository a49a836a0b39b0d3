/*
 * Picks the tabs of a guild page by whether the viewer has a role in the guild, and bends a wanted
 * view to one that those tabs hold.
 */
import type { GuildRole } from '../../server/records/guilds';

export type GuildView = 'info' | 'chat' | 'members' | 'activity';

type Tab = { key: GuildView; label: string };
const MEMBER_TABS: readonly Tab[] = [
  { key: 'info', label: 'Info' },
  { key: 'chat', label: 'Chat' },
  { key: 'members', label: 'Members' },
];
const VISITOR_TABS: readonly Tab[] = [
  { key: 'activity', label: 'Activity' },
  { key: 'members', label: 'Members' },
];
export const tabsFor = (role: GuildRole | null) => (role ? MEMBER_TABS : VISITOR_TABS);

/** A visitor has no chat and a member no "Activity". */
export function viewFor(role: GuildRole | null, view: GuildView): GuildView {
  // Someone who joins while on 'activity' is led to 'chat'.
  if (role) return view === 'activity' ? 'chat' : view;
  return view === 'members' ? 'members' : 'activity';
}
