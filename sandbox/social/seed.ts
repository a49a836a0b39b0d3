/*
 * Fills the social part of the sandbox with its starting content: follows, referrals, posts,
 * comments, guilds, stories and the demo account's notices. Choices such as who follows whom or
 * who comments are drawn from seeds made of handles and texts, while ids are random and times
 * count back from the sandbox clock. seedSocial sets the order, and comments come after posts
 * because they are attached to the posts found in the world.
 */
import { randomUUID } from 'node:crypto';
import { accountByEmail, accountById } from '../accounts/accounts';
import { DEMO_EMAIL } from '../accounts/seed';
import { DAY, HOUR, MINUTE } from '../markets/calendar';
import { listingsAt } from '../markets/catalogue';
import { notesOf } from '../markets/notes';
import { drawn, pick, seedOf, shuffled } from '../markets/random';
import { TRADERS } from '../markets/traders';
import type { Sandbox } from '../sandbox';
import { seedGuilds } from './guildSeed';
import { tellStories } from './storySeed';

/**
 * Handles here and in the lists below must occur in TRADERS, since they are matched or turned into
 * ids by handle.
 */
const FOLLOWED_BY_DEMO = ['mara', 'deepvalue', 'coldbrew', 'hoopsmath', 'quietwhale'];
const FOLLOWERS_OF_DEMO = ['mara', 'northside', 'hoopsmath', 'sundaybets', 'twosigma'];
const REFERRED_BY_DEMO = ['gridline', 'longshotlu'];

const MUSINGS: [handle: string, hoursAgo: number, body: string][] = [
  ['mara', 1, 'Best trade this week was the one I talked myself out of.'],
  ['coldbrew', 4, 'Coffee, calendar, order book. In that order.'],
  ['twosigma', 7, 'Reminder: eighty percent means it fails one time in five. Size for that one.'],
  ['sundaybets', 12, 'Two for three this weekend. The third one still hurts.'],
  ['deepvalue', 20, 'If you can’t say what would change your mind, you don’t have a position yet.'],
  ['longshotlu', 30, 'My longest shot of the year just came in. Screenshot framed.'],
  ['hoopsmath', 52, 'Pace beats points. Ask me again in April.'],
];

const ANSWERS = [
  'Same read here. What size?',
  'I’m on the other side of this, see you at the close.',
  'Good point about the timing.',
  'That price is gone already.',
  'Thanks, hadn’t thought of it that way.',
  'The rules say otherwise, read the last paragraph.',
  'Followed you for this one.',
  'Where does that number come from?',
];

/**
 * The type may be undefined, for a notice that belongs to no kind. Hours may be fractions: 0.3
 * means 18 minutes ago.
 */
type News = [
  type: string | undefined,
  title: string,
  body: string,
  hoursAgo: number,
  read: boolean,
];
const NEWS: News[] = [
  ['post_like', 'New like', 'mara likes your trade', 0.3, false],
  ['order_filled', 'Order filled', 'Your order was filled in full.', 2, false],
  ['new_follower', 'New follower', 'northside follows you now', 5, false],
  [undefined, 'New terms', 'We have made our terms shorter and clearer.', 9, false],
  ['price_alert', 'Price moved', 'A market you hold moved by 8 points today.', 21, true],
  ['guild_message', 'Night Shift', 'hoopsmath wrote in your guild', 26, true],
  ['post_comment', 'New comment', 'twosigma wrote “What would change your mind?”', 31, true],
  [
    'position_settled',
    'Market settled',
    'One of your markets has a result. See your payout.',
    50,
    true,
  ],
  ['welcome', 'Welcome to Murn', 'Follow a few traders to fill your feed.', 72, true],
];

export function seedSocial(sandbox: Sandbox): void {
  // The demo account has to exist by now, because follows, referrals and notices are all tied to
  // its id.
  const demo = accountByEmail(sandbox, DEMO_EMAIL)?.userId ?? '';
  seedPeople(sandbox, demo);
  seedPosts(sandbox);
  seedComments(sandbox);
  seedGuilds(sandbox, demo);
  tellStories(sandbox);
  const now = sandbox.now();
  sandbox.world.social.notices[demo] = NEWS.map(([type, title, body, hoursAgo, read]) => {
    const createdAtMs = now - hoursAgo * HOUR;
    // Read notices count as read one hour after they came. The youngest of them is 21 hours old,
    // so that moment is never in the future.
    const readAtMs = read ? createdAtMs + HOUR : null;
    return { id: randomUUID(), type, title, body, createdAtMs, readAtMs };
  });
  sandbox.changed();
}

const idOf = (handle: string): string =>
  TRADERS.find((trader) => trader.handle === handle)?.userId ?? '';

function seedPeople(sandbox: Sandbox, demo: string) {
  const { follows } = sandbox.world.social;
  TRADERS.forEach(({ userId, handle }, index) => {
    const account = accountById(sandbox, userId);
    if (account) {
      account.leaderboardMember = true;
      // Spreads the sign-up dates by position in TRADERS: the first account is 12 days old, the
      // fourth 12 + 27 = 39.
      account.createdAt = sandbox.now() - (12 + 9 * index) * DAY;
      // This link is what makes the account appear in the demo user's referral list.
      if (REFERRED_BY_DEMO.includes(handle)) account.referredBy = demo;
    }
    // Leaves the trader out, so that nobody follows themselves.
    const others = TRADERS.filter((other) => other.userId !== userId);
    // Seeding the shuffle with the handle gives a trader the same picks each time. The number runs
    // from 4 to 8 by position: index 7 takes 4 + 2 = 6.
    const liked = shuffled(others, seedOf(handle)).slice(0, 4 + (index % 5));
    follows[userId] = liked.map((other) => other.userId);
    // Added after the picks, so the demo account comes on top of that number.
    if (FOLLOWERS_OF_DEMO.includes(handle)) follows[userId].push(demo);
  });
  follows[demo] = FOLLOWED_BY_DEMO.map(idOf);
}

function seedPosts(sandbox: Sandbox) {
  // Each post is put 11 minutes further back than its whole hours, so one from 1 hour ago is 71
  // minutes old.
  for (const [handle, hoursAgo, body] of MUSINGS) {
    const id = randomUUID();
    sandbox.world.social.posts[id] = {
      id,
      conditionId: '',
      userId: idOf(handle),
      body,
      createdAtMs: sandbox.now() - hoursAgo * HOUR - 11 * MINUTE,
      likes: Math.floor(40 * drawn(seedOf(body), 1)),
      likedBy: [],
      trade: null,
    };
  }
}

function seedComments(sandbox: Sandbox) {
  const now = sandbox.now();
  // Where a listing has a ladder, its notes are looked up by the ladder's condition id and not by
  // the market's.
  const notes = listingsAt(now).flatMap(({ market, ladder }) =>
    notesOf(sandbox, (ladder ?? market).conditionId),
  );
  for (const post of [...Object.values(sandbox.world.social.posts), ...notes]) {
    // The condition id is part of the seed, so that equal texts in different markets can draw
    // different comments.
    const seed = seedOf(post.body + post.conditionId);
    // A draw of 0.5 gives 2 comments; any draw below 1 gives at most 3.
    const count = Math.floor(drawn(seed, 1) * 4);
    let parentCommentId: string | null = null;
    // Comments follow the post at steps of a sixth of its age, so on a post six hours old they
    // come 1, 2 and 3 hours after it and never in the future. The answer's position moves on by
    // three of the eight each turn, which keeps one post from drawing the same position twice.
    // Squaring the draw for likes favours low numbers: 0.5 gives 2, not 4.
    for (let turn = 0; turn < count; turn++) {
      const id = randomUUID();
      sandbox.world.social.comments.push({
        id,
        postId: post.id,
        userId: pick(TRADERS, drawn(seed, 10 + turn)).userId,
        parentCommentId: turn === 2 ? parentCommentId : null,
        body: pick(ANSWERS, ((seed + turn * 3) % ANSWERS.length) / ANSWERS.length),
        createdAtMs: Math.round(post.createdAtMs + (now - post.createdAtMs) * ((turn + 1) / 6)),
        likes: Math.floor(9 * drawn(seed, 20 + turn) ** 2),
        likedBy: [],
      });
      // Kept for the next turn: the third comment becomes a reply to the second, while the first
      // two stand on their own.
      parentCommentId = id;
    }
  }
}
