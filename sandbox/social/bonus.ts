/*
 * Runs the guild bonus campaign: it works out how far a user has come, hands out the limited spots
 * and notes when the bonus is earned. Progress isn't stored but counted anew from guild members,
 * wallet operations and follows. Only the claimed spot and its times are kept, in
 * `world.social.bonusSpots` by user id. Reading never claims anything; the check endpoint claims
 * and credits first and then answers with the same reading.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { own } from '../../src/lib/record';
import { callerOf } from '../access';
import { isoTime, micros } from '../money/amounts';
import { availableCash, operationsOf, walletFor } from '../money/wallet';
import type { Sandbox } from '../sandbox';
import { guildRecord, roleOf } from './guildRecords';
import { followedBy } from './people';
import type { BonusSpot, Guild } from './world';

export const BONUS = micros(10);
const DEPOSIT = micros(10);
/**
 * Both must be reached: three large buys are needed even if the first alone covers the amount.
 */
const BUYS = { count: 3, amount: micros(50) };
const FOLLOWS = 3;

/** Join a bonus guild, deposit for a spot, trade and follow: then the bonus is credited. */
export function bonusEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get('/api/campaigns/guild-bonus', (request) => bonusRead(sandbox, request));

  app.post('/api/campaigns/guild-bonus/check', (request) => {
    examine(sandbox, request);
    return bonusRead(sandbox, request);
  });
}

const bonusGuilds = (sandbox: Sandbox): Guild[] =>
  Object.values(sandbox.world.social.guilds).filter(({ bonusSpots }) => bonusSpots !== null);

/**
 * Of 100 spots with 40 taken by others and 2 claimed in this world, 58 are left. A guild without
 * bonus spots has 0.
 */
function spotsLeft(sandbox: Sandbox, { id, bonusSpots }: Guild): number {
  const taken = Object.values(sandbox.world.social.bonusSpots).filter((one) => one.guildId === id);
  return bonusSpots ? bonusSpots.total - bonusSpots.takenByOthers - taken.length : 0;
}

const installIdOf = ({ headers }: FastifyRequest): string | null => {
  const id = headers['x-murn-install-id'];
  return typeof id === 'string' ? id : null;
};

/** The spot that another account has claimed on the caller's phone. */
export function bonusHeldOnPhone(sandbox: Sandbox, request: FastifyRequest): BonusSpot | null {
  const installId = installIdOf(request);
  const held = Object.entries(sandbox.world.social.bonusSpots).find(
    ([userId, spot]) =>
      installId !== null && spot.installId === installId && userId !== callerOf(request).userId,
  );
  return held?.[1] ?? null;
}

export function bonusRead(sandbox: Sandbox, request: FastifyRequest) {
  const { userId } = callerOf(request);
  const guilds = bonusGuilds(sandbox);
  // A phone that already served another account gets this short answer, without campaign or
  // viewer.
  if (bonusHeldOnPhone(sandbox, request)) {
    return { show: false, phoneUsed: true, bonusGuildIds: guilds.map(({ id }) => id) };
  }
  const spotsLeftTotal = guilds.reduce((sum, guild) => sum + spotsLeft(sandbox, guild), 0);
  const spot = own(sandbox.world.social.bonusSpots, userId) ?? null;
  const steps = stepsOf(sandbox, userId);
  const state = stateOf(sandbox, userId, steps);
  return {
    show: true,
    campaign: {
      id: 'guild-bonus',
      status: 'on',
      spotsLeftTotal,
      budgetFull: spotsLeftTotal === 0,
      bonusAtomic: String(BONUS),
      buyMinCount: BUYS.count,
      buyMinAtomic: String(BUYS.amount),
      followMin: FOLLOWS,
    },
    guilds: guilds.map((guild) => {
      const { id, slug, name, avatarUrl } = guildRecord(sandbox, guild);
      const left = spotsLeft(sandbox, guild);
      return {
        id,
        slug,
        name,
        avatarUrl,
        verified: guild.badges.includes('murn_verified'),
        spotsTotal: guild.bonusSpots?.total ?? 0,
        spotsLeft: left,
        full: left === 0,
      };
    }),
    viewer: {
      state,
      inBonusGuildIds: guilds.filter((guild) => roleOf(guild, userId)).map(({ id }) => id),
      spot: spot && {
        guildId: spot.guildId,
        number: spot.number,
        claimedAt: isoTime(spot.claimedAtMs),
      },
      steps,
      earnedUnclaimed: state === 'credited',
      canTakeSpot: spot === null && spotsLeftTotal > 0,
    },
  };
}

/** Money that is there already needs no deposit. */
export const isFunded = (sandbox: Sandbox, userId: string): boolean =>
  availableCash(walletFor(sandbox, userId)) >= DEPOSIT;

/** What is done after joining counts, with the money and the follows that were there before. */
function stepsOf(sandbox: Sandbox, userId: string) {
  const joined = bonusGuilds(sandbox).flatMap(({ members }) =>
    members.filter((member) => member.userId === userId),
  );
  // The earliest joining counts. With no membership `Math.min()` gives Infinity, so no buy or
  // deposit is late enough to count.
  const since = Math.min(...joined.map(({ joinedAtMs }) => joinedAtMs));
  const wallet = walletFor(sandbox, userId);
  // Each order counts once with the sum of its fills: fills of 20 and 10 are one buy of 30. Orders
  // without a filled amount drop out, so an open order is no buy yet.
  const spent = operationsOf(wallet, 'order')
    .filter(({ quote, createdAt }) => quote?.side === 'buy' && createdAt >= since)
    .map(({ fills }) => fills.reduce((sum, { subtotal }) => sum + subtotal, 0))
    .filter((amount) => amount > 0);
  const amount = spent.reduce((sum, one) => sum + one, 0);
  // Having had the money when joining is enough. Otherwise a single completed deposit must reach
  // the amount; two of half the size don't add up.
  const deposited =
    joined.some(({ joinedFunded }) => joinedFunded) ||
    operationsOf(wallet, 'deposit').some(
      (deposit) =>
        deposit.result === 'completed' && deposit.createdAt >= since && deposit.amount >= DEPOSIT,
    );
  // Follows have no time limit, unlike buys and deposits.
  const follows = followedBy(sandbox, userId).length;
  return {
    joined: joined.length > 0,
    deposit: { done: deposited || own(sandbox.world.social.bonusSpots, userId) !== undefined },
    buys: {
      count: spent.length,
      atomic: String(amount),
      done: spent.length >= BUYS.count && amount >= BUYS.amount,
    },
    follows: { count: follows, done: follows >= FOLLOWS },
  };
}

type Steps = ReturnType<typeof stepsOf>;

function stateOf(sandbox: Sandbox, userId: string, steps: Steps): string {
  const { bonusSpots, rewards } = sandbox.world.social;
  const spot = own(bonusSpots, userId);
  // The furthest stage is tested first, so a credited user stays credited whatever the steps say
  // now.
  if (spot?.creditedAtMs) {
    const { creditedAtMs } = spot;
    // Only a payout made at or after the crediting can contain the bonus; an earlier one doesn't
    // make it claimed.
    const paid = own(rewards, userId)?.payouts.some(
      ({ stage, createdAtMs }) => stage === 'paid' && createdAtMs >= creditedAtMs,
    );
    return paid ? 'claimed' : 'credited';
  }
  if (spot) return steps.buys.count > 0 ? 'in_progress' : 'spot_claimed';
  if (!steps.joined) return 'not_joined';
  // One joined guild with a free spot is enough; the state says full only when all of the user's
  // bonus guilds are.
  const open = bonusGuilds(sandbox).some(
    (guild) => roleOf(guild, userId) && spotsLeft(sandbox, guild) > 0,
  );
  return open ? 'joined_no_deposit' : 'guild_full_no_spot';
}

function examine(sandbox: Sandbox, request: FastifyRequest) {
  const { userId } = callerOf(request);
  const { bonusSpots } = sandbox.world.social;
  if (bonusHeldOnPhone(sandbox, request)) return;
  // The steps are counted before a spot is claimed. If everything is done already, one check both
  // claims the spot and credits it.
  const { deposit, buys, follows } = stepsOf(sandbox, userId);
  // With several fitting guilds the first one gives the spot, and a user never gets a second.
  const guild = bonusGuilds(sandbox).find(
    (one) => roleOf(one, userId) && spotsLeft(sandbox, one) > 0,
  );
  if (deposit.done && guild?.bonusSpots && !own(bonusSpots, userId)) {
    // The number follows from the spots left before this one is stored: with 58 of 100 left it is
    // 100 - 58 + 1 = 43.
    bonusSpots[userId] = {
      guildId: guild.id,
      number: guild.bonusSpots.total - spotsLeft(sandbox, guild) + 1,
      claimedAtMs: sandbox.now(),
      installId: installIdOf(request),
      creditedAtMs: null,
    };
  }
  const spot = own(bonusSpots, userId);
  // `??=` keeps the first time. A later check must not move it, or a payout already made would
  // seem older than the crediting.
  if (spot && buys.done && follows.done) spot.creditedAtMs ??= sandbox.now();
  sandbox.changed();
}
