export { Lobby as default } from '../../guilds/redirects';
