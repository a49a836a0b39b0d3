import { Redirect } from 'expo-router';

export const GuildsList = () => <Redirect href="/community?tab=guilds" />;
export const Lobby = () => <Redirect href="/guilds" />;
