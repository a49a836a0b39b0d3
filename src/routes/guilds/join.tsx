export { JoinGuild as default } from '../../guilds/JoinGuild';
