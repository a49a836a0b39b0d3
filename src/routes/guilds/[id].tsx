export { GuildPage as default } from '../../guilds/page/GuildPage';
