export { GuildEditor as default } from '../../guilds/editor/GuildEditor';
