/*
 * Two screens that show nothing themselves and only lead on to the guilds.
 */
import { Redirect } from 'expo-router';
import { TabRedirect } from '../ui/TabRedirect';
import { guildListHref } from './guildHref';

export const GuildsList = () => <TabRedirect to={guildListHref} />;
export const Lobby = () => <Redirect href="/guilds" />;
