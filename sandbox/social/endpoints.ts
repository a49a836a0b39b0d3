/*
 * Hangs the social routes on one Fastify app by passing the same app and sandbox to one
 * registering function after another, then books an hourly job. Fastify refuses the same method
 * and path twice, so this has to run once per app, and a new group of routes must not repeat a
 * path of another.
 */
import type { FastifyInstance } from 'fastify';
import { HOUR } from '../markets/calendar';
import type { Sandbox } from '../sandbox';
import { bonusEndpoints } from './bonus';
import { commentEndpoints } from './comments';
import { feedEndpoints } from './feed';
import { followEndpoints } from './follows';
import { guildChatEndpoints } from './guildChat';
import { guildMemberEndpoints } from './guildMembers';
import { guildEndpoints } from './guilds';
import { leaderboardEndpoints } from './leaderboard';
import { noticeEndpoints } from './notices';
import { forgetOldTalk } from './oldTalk';
import { postEndpoints } from './posts';
import { profileEndpoints } from './profiles';
import { referralEndpoints } from './referrals';
import { rewardEndpoints } from './rewards';
import { safetyEndpoints } from './safety';
import { storyEndpoints } from './stories';

export function socialEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  profileEndpoints(app, sandbox);
  followEndpoints(app, sandbox);
  feedEndpoints(app, sandbox);
  postEndpoints(app, sandbox);
  commentEndpoints(app, sandbox);
  safetyEndpoints(app, sandbox);
  noticeEndpoints(app, sandbox);
  referralEndpoints(app, sandbox);
  leaderboardEndpoints(app, sandbox);
  guildEndpoints(app, sandbox);
  guildMemberEndpoints(app, sandbox);
  guildChatEndpoints(app, sandbox);
  bonusEndpoints(app, sandbox);
  rewardEndpoints(app, sandbox);
  storyEndpoints(app, sandbox);
  // Booked here and not inside a route, so the job doesn't wait for a request to come in.
  sandbox.every(HOUR, () => forgetOldTalk(sandbox));
}
