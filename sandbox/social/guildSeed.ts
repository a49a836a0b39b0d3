/*
 * Fills the sandbox with a fixed set of guilds, complete with members, chat and, in some, the demo
 * account. seedGuilds walks through GUILDS, looks the handles up in TRADERS and stores each Seed
 * as a full Guild in social.guilds. Roles, speakers and lines follow from the order of the lists,
 * so runs differ only in message ids, invite codes and times, which count back from now.
 */
import { DAY, MINUTE } from '../markets/calendar';
import { TRADERS } from '../markets/traders';
import type { Sandbox } from '../sandbox';
import { newInviteCode } from './guildMembers';
import { sceneUrl } from './scenes';
import type { Guild, GuildRole, JoinPolicy } from './world';

type Seed = {
  slug: string;
  name: string;
  about: string;
  face: [emoji: string, tint: string];
  /** What stands in the guild's own banner. */
  banner?: string;
  joinPolicy: JoinPolicy;
  /** The owner first, then an admin, then members. */
  people: string[];
  /**
   * The demo account's role. As owner it takes the first place and the people listed move down
   * one; with another role it is added after them.
   */
  demo?: GuildRole;
  badges?: string[];
  /**
   * Lifetime trades a person needs before joining; when left out it becomes 0.
   */
  tradesNeeded?: number;
  /**
   * Makes this a bonus guild, whose ownership can't be handed over.
   */
  spots?: [total: number, taken: number];
};

/**
 * Position matters: it shifts who speaks first and which line opens the chat, and the first guild
 * gets three times as much talk. A badge id should be a key of BADGES, or the bare id is shown as
 * its name.
 */
const GUILDS: Seed[] = [
  {
    slug: 'night_shift',
    name: 'Night Shift',
    about: 'For everybody who trades after the kids are asleep.',
    face: ['🌙', '#b9b4ee'],
    banner: '🦉',
    joinPolicy: 'open',
    people: ['hoopsmath', 'coldbrew', 'fadethis', 'northside', 'gridline', 'lateedge'],
    demo: 'member',
    badges: ['pnl_top10'],
  },
  {
    slug: 'base_rates',
    name: 'Base Rates',
    about: 'We look up how often it happened before we say how likely it is.',
    face: ['🧭', '#b5d8f2'],
    joinPolicy: 'open',
    people: ['twosigma', 'deepvalue', 'pollwatcher', 'mara', 'quietwhale', 'lateedge', 'fadethis'],
    badges: ['murn_verified', 'one_year', 'volume_top3'],
    spots: [50, 31],
  },
  {
    slug: 'sunday_league',
    name: 'Sunday League',
    about: 'Sports, snacks and strong opinions. Newcomers welcome.',
    face: ['⚽', '#c4e6dc'],
    banner: '🏟️',
    joinPolicy: 'open',
    people: ['sundaybets', 'hoopsmath', 'longshotlu', 'northside', 'gridline'],
    badges: ['murn_verified'],
    spots: [50, 50],
  },
  {
    slug: 'the_war_room',
    name: 'The War Room',
    about: 'Elections, committees and the footnotes nobody reads.',
    face: ['🏛️', '#f3dfa2'],
    banner: '🗽',
    joinPolicy: 'invite',
    people: ['pollwatcher', 'mara', 'twosigma', 'lateedge'],
    demo: 'admin',
    badges: ['volume_top3'],
  },
  {
    slug: 'otter_club',
    name: 'Otter Club',
    about: 'Small stakes, long memory.',
    face: ['🦦', '#e3d5c1'],
    banner: '🛶',
    joinPolicy: 'invite',
    people: ['longshotlu', 'gridline', 'coldbrew'],
    demo: 'owner',
  },
  {
    slug: 'deep_end',
    name: 'Deep End',
    about: 'Big positions, thin books. By invitation.',
    face: ['🌊', '#a9d4f5'],
    banner: '🐋',
    joinPolicy: 'invite',
    people: ['quietwhale', 'deepvalue', 'mara'],
    badges: ['pnl_top10', 'one_year'],
  },
  {
    slug: 'founders_table',
    name: 'Founders’ Table',
    about: 'The first thirty traders. The door is closed, the window is open.',
    face: ['🕯️', '#f8d3a8'],
    joinPolicy: 'closed',
    people: ['mara', 'quietwhale', 'twosigma', 'deepvalue', 'coldbrew'],
    badges: ['one_year'],
  },
  {
    slug: 'model_makers',
    name: 'Model Makers',
    about: 'Full for this season. We open again in spring.',
    face: ['🧮', '#d8d3f2'],
    joinPolicy: 'closed',
    people: ['hoopsmath', 'twosigma', 'fadethis'],
  },
  {
    slug: 'hundred_club',
    name: 'Hundred Club',
    about: 'For those with a hundred trades behind them.',
    face: ['💯', '#f5b9a6'],
    joinPolicy: 'open',
    people: ['deepvalue', 'northside', 'pollwatcher', 'sundaybets'],
    tradesNeeded: 100,
  },
];

/** Shares no factor with the size of any guild, so that everybody gets a word in. */
const TURN = 13;

/**
 * Read in order and wrapped around from a different start in each guild, so neighbouring lines
 * should follow from one another.
 */
const TALK = [
  'Morning. Anything open that closes today?',
  'Two coin rounds and that committee vote.',
  'The vote is priced like it already happened.',
  'Because it usually has by the time they vote.',
  'Fair. I took the other side at 12 cents, it’s a lottery ticket.',
  'Please post the ticket when it wins.',
  'I will post it either way.',
  'Who moved the spread on the late game?',
  'Injury report. Read it before you follow it.',
  'Already followed it. Learning in public again.',
  'New here, hi all. What do you do with markets that go quiet?',
  'Leave an order where you would be happy, then go for a walk.',
  'Best advice in this chat so far.',
  'Weekly numbers are up. We are green by a hair.',
  'A hair is a hair.',
];

export function seedGuilds(sandbox: Sandbox, demo: string): void {
  const { social } = sandbox.world;
  const now = sandbox.now();
  GUILDS.forEach((seed, place) => {
    // A handle that isn't in TRADERS becomes an empty array, which flatMap drops, so the next
    // person moves up into that place and its role.
    const ids = seed.people.flatMap(
      (handle) => TRADERS.find((trader) => trader.handle === handle)?.userId ?? [],
    );
    const people = seed.demo === 'owner' ? [demo, ...ids] : ids;
    // Place decides role and age: the owner joined 90 days ago, the admin 82 and the third person
    // 74.
    const members = people.map((userId, index) => ({
      userId,
      role:
        index === 0 ? ('owner' as const) : index === 1 ? ('admin' as const) : ('member' as const),
      joinedAtMs: now - (90 - 8 * index) * DAY,
    }));
    if (seed.demo && seed.demo !== 'owner') {
      members.push({ userId: demo, role: seed.demo, joinedAtMs: now - 6 * DAY });
    }
    // With 15 lines the first guild gets 45 messages, more than the 30 of one chat page, and the
    // others get 15.
    const count = TALK.length * (place === 0 ? 3 : 1);
    // Built oldest first, so ids rise with time as the chat's paging expects: of 15 messages the
    // first is 345 minutes old and the last 23. Stepping by 13 reaches everybody: in the second
    // guild, with seven ids, the speakers are at 1, 0, 6, 5 and so on, and the talk opens at index
    // 4. Speakers come from ids, so the demo account writes nothing unless that list is empty.
    const messages = Array.from({ length: count }, (_, index) => {
      social.lastMessageId += 1;
      return {
        id: social.lastMessageId,
        userId: ids[(index * TURN + place) % ids.length] ?? demo,
        body: TALK[(index + place * 4) % TALK.length] ?? '',
        createdAtMs: now - (count - index) * 23 * MINUTE,
      };
    });
    // Built from the slug, so night_shift gets guild-night-shift on each run, unlike guilds made
    // through the API, which get a random id.
    const id = `guild-${seed.slug.replaceAll('_', '-')}`;
    const [emoji, tint] = seed.face;
    const guild: Guild = {
      id,
      slug: seed.slug,
      name: seed.name,
      description: seed.about,
      face: { emoji, tint },
      avatarUrl: null,
      bannerUrl: seed.banner ? sceneUrl(sandbox, 'banner', { emoji: seed.banner, tint }) : null,
      joinPolicy: seed.joinPolicy,
      tradesNeeded: seed.tradesNeeded ?? 0,
      badges: seed.badges ?? [],
      members,
      banned: [],
      inviteCode: newInviteCode(),
      messages,
      bonusSpots: seed.spots ? { total: seed.spots[0], takenByOthers: seed.spots[1] } : null,
    };
    // As the id stays the same, seeding again replaces the guild together with its members, bans
    // and chat.
    social.guilds[id] = guild;
  });
}
