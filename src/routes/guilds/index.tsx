export { GuildsList as default } from '../../guilds/redirects';
