/** @jest-environment node */
import { DEMO_EMAIL, LEGACY_EMAIL } from '../../sandbox/accounts/seed';
import { controlOf } from '../../sandbox/control';
import { TRADERS } from '../../sandbox/markets/traders';
import { type SandboxServer, startSandbox } from '../../sandbox/server';
import { newDraft } from './draft';
import * as accountCalls from './endpoints/accounts';
import * as fundingCalls from './endpoints/funding';
import * as guildCalls from './endpoints/guilds';
import * as marketCalls from './endpoints/markets';
import * as rewardCalls from './endpoints/rewards';
import * as storyCalls from './endpoints/stories';
import * as tradingCalls from './endpoints/trading';
import * as uploadCalls from './endpoints/uploads';
import { getCryptoPriceHistory, getMarketHistory } from './history';
import type { RelayIntent } from './records/funding';
import type {
  Guild,
  GuildChatMessage,
  GuildLeaderboardEntry,
  GuildMember,
  ListedGuild,
} from './records/guilds';
import type { MarketDetail, MarketSummary } from './records/markets';
import type {
  FeedTrade,
  LeaderboardEntry,
  NotificationRow,
  Person,
  PostComment,
  PostRecord,
  PublicProfile,
  Referral,
  Story,
  StoryAuthor,
  TradePostSummary,
} from './records/people';
import type { AggOrder, LegacyBalance } from './records/trading';
import { API_BASE } from './releaseProfile';
import { setAccessTokenReader } from './request';
import { serverClockOffsetMs } from './serverClock';

// The port comes from the process number, so that test runs side by side seldom meet on one:
// process 12345 gives 20345, and the range ends at 31999. `beforeAll` reads the port back out of
// this address, which keeps the app's calls and the sandbox together.
jest.mock('./releaseProfile', () => ({
  API_BASE: `http://127.0.0.1:${20_000 + (process.pid % 12_000)}`,
}));
jest.mock('./pictureFile', () => ({ readPicture: async () => new Uint8Array([1, 2]) }));

/**
 * Holds the functions themselves, not their names. The last test compares it with what the modules
 * export, so that test passes only when the others in this file have run before it.
 */
const called = new Set<unknown>();
/** The same functions, noting which of them the tests have used. */
const noted = <Calls extends object>(calls: Calls): Calls =>
  new Proxy({} as Calls, {
    // Reading a function off the proxy is what counts, whether or not the call then succeeds. An
    // endpoint that is expected to reject is therefore noted too.
    get: (_, name) => {
      const call = Reflect.get(calls, name);
      called.add(call);
      return call;
    },
  });
/**
 * The tests have to go through these eight wrappers. A call made directly on an imported module
 * would work just as well, but the last test would report it as left out.
 */
const accounts = noted(accountCalls);
const funding = noted(fundingCalls);
const guilds = noted(guildCalls);
const markets = noted(marketCalls);
const rewards = noted(rewardCalls);
const stories = noted(storyCalls);
const trading = noted(tradingCalls);
const uploads = noted(uploadCalls);

/** Names every field that a record can't do without, so that a new one asks for its check here. */
type Shape<T> = { [Key in keyof T as undefined extends T[Key] ? never : Key]: unknown };
/**
 * This and the next three look at the kind of value alone: an empty text or an empty list passes.
 */
const text = expect.any(String);
const number = expect.any(Number);
const flag = expect.any(Boolean);
const list = expect.any(Array);
/**
 * Asks for UTC with a closing `Z`; a time ending in `+02:00` fails. Times in this one form can be
 * compared as plain text, which the paging check on the feed relies on.
 */
const time = expect.stringMatching(/^\d{4}-\d\d-\d\dT[\d:.]+Z$/);
/**
 * An amount in the smallest unit, as text and in digits alone: '5000000' passes, while '-5', '5.0'
 * and the number 5 fail.
 */
const atomic = expect.stringMatching(/^\d+$/);
/**
 * Jest takes any object with an `asymmetricMatch` function for a matcher, so this nests inside the
 * shapes below. Null passes but undefined doesn't, so a field that the server leaves out is still
 * caught.
 */
const orNull = (kind: { asymmetricMatch(value: unknown): boolean }) => ({
  asymmetricMatch: (value: unknown) => value === null || kind.asymmetricMatch(value),
});
/** A field of an answer that the app judges elsewhere. */
const told = (reply: unknown, name: string) => String(Reflect.get(Object(reply), name));

/**
 * The length is checked first because the loop would pass an empty list without looking at
 * anything. `toMatchObject` lets further fields through, so a shape lists the least that a record
 * must hold.
 */
function expectEach<T>(records: readonly T[], shape: Shape<T>) {
  expect(records.length).toBeGreaterThan(0);
  for (const record of records) expect(record).toMatchObject(shape);
}

const person: Shape<Person> = { userId: text };
const post: Shape<PostRecord> = {
  id: text,
  userId: text,
  body: text,
  likeCount: number,
  commentCount: number,
  likedByViewer: flag,
  createdAt: time,
};
const comment: Shape<PostComment> = {
  id: text,
  postId: text,
  userId: text,
  body: text,
  createdAt: time,
};
/**
 * `Shape` doesn't ask for fields that may be undefined. The part after `&` makes `memberCount`
 * compulsory here whatever the record type says of it.
 */
const guild: Shape<Guild> & { memberCount: unknown } = {
  id: text,
  name: text,
  description: orNull(text),
  avatarUrl: orNull(text),
  bannerUrl: orNull(text),
  joinPolicy: expect.stringMatching(/^(open|invite|closed)$/),
  memberCount: number,
  ownerId: text,
};
/**
 * Also the base of the `MarketDetail` shape in the markets test, so a change here tightens or
 * loosens both checks.
 */
const market: Shape<MarketSummary> & { tradeable: unknown } = {
  conditionId: text,
  question: text,
  slug: text,
  kind: expect.stringMatching(/^(binary|multi|game)$/),
  category: orNull(text),
  outcomes: list,
  status: text,
  tradeable: flag,
  winner: orNull(text),
  closesAtMs: orNull(number),
  volumeUsd: orNull(number),
  volume24hUsd: orNull(number),
  liquidityUsd: orNull(number),
  imageUrl: orNull(text),
};
const order: Shape<AggOrder> = { orderId: text, state: text };

let server: SandboxServer;
let control: ReturnType<typeof controlOf>;
/**
 * The demo account, set anew before each test. Tests that sign in as somebody else keep that id in
 * a variable of their own, so this one goes on meaning the demo account.
 */
let userId: string;

/**
 * Signs in with a bare `fetch`, outside the app's own request code, and makes the account the
 * sender of what follows.
 */
async function signIn(email: string): Promise<string> {
  const reply = await fetch(`${server.url}/sandbox-sign-in/code/verify`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email, code: '424242' }),
  });
  const session = await reply.json();
  // There is one reader for all endpoint modules, so the latest sign-in decides who is asking. A
  // test with two people has to sign in again at every change of sides.
  setAccessTokenReader(async () => session.accessToken);
  return session.user.id;
}

beforeAll(async () => {
  jest.spyOn(console, 'info').mockImplementation(() => {});
  // One sandbox serves the whole file. What a test leaves behind is there for the next one, which
  // is why several tests undo their changes or bring their orders to an end.
  server = await startSandbox({ port: Number(new URL(API_BASE).port), dataFile: null });
  control = controlOf(server.url);
  // With operations held, the tests move orders, claims and withdrawals on themselves through
  // `control.advance`, so the outcome doesn't hang on timing.
  await control.holdOperations(true);
});
afterAll(() => server.close());
// Some tests end signed in as a guest or a newcomer; this puts the demo account back before the
// next one starts.
beforeEach(async () => {
  userId = await signIn(DEMO_EMAIL);
});

const traderId = (handle: string) =>
  TRADERS.find((trader) => trader.handle === handle)?.userId ?? '';

/**
 * Looks for a two-sided market that is open, since the trade test buys outcome 0 of it. Throwing
 * here names the cause at once instead of letting a later quote fail.
 */
async function firstMarket() {
  const { trending } = await markets.getDiscover();
  const found = trending.find(({ kind, tradeable }) => kind === 'binary' && tradeable);
  if (!found) throw new Error('The sandbox lists no open market.');
  return found;
}

test('accounts and profiles', async () => {
  const me = await accounts.getMe();
  expect(me).toMatchObject({ userId, accountRestricted: false, wallets: { evm: text } });
  // The offset is known as soon as an answer has come in, and `getMe` has just brought one.
  expect(serverClockOffsetMs()).not.toBeNull();
  // A malformed handle is an ordinary answer with a reason, not a rejected call.
  expect(await accounts.checkHandle('a b')).toMatchObject({ reason: 'INVALID_FORMAT' });
  await accounts.updateProfile(userId, { handle: 'quiet_otter' });
  expect(await accounts.getProfile(userId)).toMatchObject({ userId, handle: 'quiet_otter' });
  expect(await accounts.getFullProfile(userId)).toMatchObject({ leaderboardMember: true });
  // Somebody else's private profile is refused with 403; the public one is read through other
  // calls, further down.
  await expect(accounts.getProfile('someone-else')).rejects.toMatchObject({ status: 403 });

  const profile: Shape<PublicProfile> = { userId: traderId('mara') };
  const whole = { ...profile, followers: number, following: number, stats: expect.anything() };
  // Asked for in capitals and compared with the id of `mara`: the case of a handle doesn't matter.
  expect(await accounts.getPublicProfile('MARA')).toMatchObject(whole);
  expect(await accounts.getPublicProfileById(traderId('mara'))).toMatchObject({ handle: 'mara' });
  expectEach((await accounts.searchUsers('mara lind')).users, person);
  // Exactly five, so the limit must be kept and the sandbox must hold at least that many entries
  // for this trader.
  expect((await accounts.getProfileActivity('mara', 5)).items).toHaveLength(5);
  expectEach((await accounts.getProfileFollowers('mara')).followers, person);
  const hidden = await accounts.setProfileVisibility(userId, false);
  expect(hidden.publicVisibility).toBe(false);
  // Made visible again, because later tests use the same demo account.
  await accounts.setProfileVisibility(userId, true);
});

test('follows and feeds', async () => {
  const heard = jest.fn();
  accounts.subscribeFollowChanges(heard);
  const { suggestions } = await accounts.getSuggestedFollows(userId);
  expectEach(suggestions, person);
  const target = suggestions[0]?.userId ?? '';
  await accounts.followUser(userId, target);
  const { following } = await accounts.getFollowing(userId);
  expect(following.map((one) => one.userId)).toContain(target);
  await accounts.unfollowUser(userId, target);
  // Two calls: one for following and one for unfollowing. Reading the list in between must not
  // tell the listeners anything.
  expect(heard).toHaveBeenCalledTimes(2);
  const stats = { following: number, profitable: number, avgWinRatePct: orNull(number) };
  // `toEqual` rather than `toMatchObject`, so an additional field in the statistics fails here.
  expect(await accounts.getFollowStats(userId)).toEqual(stats);

  const { items } = await accounts.getFeed(userId, 40);
  // The time of the last item serves as the cursor. The next page has to begin strictly earlier,
  // which shows that the item at the border isn't sent twice.
  const next = await accounts.getFeed(userId, 40, items.at(-1)?.at);
  expect((next.items[0]?.at ?? '') < (items.at(-1)?.at ?? '')).toBe(true);
  const everybody = await accounts.getGlobalFeed(100);
  const trade: Shape<FeedTrade> = {
    orderId: text,
    userId: text,
    venueMarketId: expect.stringMatching(/^0x[0-9a-f]{64}$/),
    side: expect.stringMatching(/^(buy|sell)$/),
    outcome: text,
    filledSizeAtomic: atomic,
    costAtomic: orNull(atomic),
    at: time,
  };
  // `flatMap` picks the trades and narrows their type in one step, which lets the shape below be
  // checked against `FeedTrade`.
  const trades = everybody.items.flatMap((item) => (item.type === 'trade' ? [item.trade] : []));
  expectEach(trades, trade);
  const posts = everybody.items.flatMap((item) => (item.type === 'post' ? [item.post] : []));
  // A plain loop, unlike `expectEach`: the feed may hold no posts at this moment.
  for (const each of posts) expect(each).toMatchObject(post);
  // From here on `told` is the first trade of the feed and hides the helper of the same name.
  const [told] = trades;
  const discussion = await accounts.ensureFeedTradePost(told?.userId ?? '', told?.orderId ?? '');
  expect(discussion.post).toMatchObject(post);
});

test('posts, comments and notes', async () => {
  // Relies on an order that the demo account already has; this test places none of its own.
  const [filled] = (await trading.getAggOrders()).orders;
  const orderId = filled?.orderId ?? '';
  const made = await accounts.ensureTradePost(userId, orderId, 'Looks cheap to me.');
  const postId = made.post.id;
  await accounts.editMarketNote(userId, postId, 'Still looks cheap.');
  // Sorted by newest, so the note just edited must come first, and with its new text.
  const { notes } = await markets.getMarketNotes(filled?.venueMarketId ?? '', 'newest');
  expect(notes[0]?.post).toMatchObject({ ...post, id: postId, body: 'Still looks cheap.' });

  // Null as the parent puts the comment directly under the post; the second comment names this one
  // as its parent. The two have separate drafts, since one draft's key stands for one comment.
  const first = await accounts.addPostComment(
    userId,
    postId,
    'Replying to myself.',
    null,
    newDraft(),
  );
  const answer = await accounts.addPostComment(
    userId,
    postId,
    'Twice.',
    first.comment.id,
    newDraft(),
  );
  expect(answer.comment).toMatchObject({ ...comment, parentCommentId: first.comment.id });
  await accounts.likePost(userId, postId);
  await accounts.likeComment(userId, first.comment.id);
  const detail = await accounts.getPostDetail(postId);
  // The reply is counted along with the comment it answers, hence 2. The like on the comment isn't
  // added to the post's own, hence 1.
  expect(detail.post).toMatchObject({ likeCount: 1, commentCount: 2, likedByViewer: true });
  expect(detail.comments[0]).toMatchObject({ ...comment, likeCount: 1, likedByViewer: true });
  await accounts.unlikeComment(userId, first.comment.id);
  await accounts.unlikePost(userId, postId);
  // Deletes the comment but not the reply to it. That is why the summary below still counts one
  // comment.
  expect(await accounts.deletePostComment(userId, first.comment.id)).toEqual({ deleted: true });
  await accounts.deleteMarketNote(userId, postId);
  const left: Shape<TradePostSummary> = { postId, likeCount: 0, commentCount: 1, liked: false };
  const { posts } = await accounts.getTradePosts(userId, [orderId, 'unknown']);
  // The order that nobody knows is simply missing from the answer; it neither fails the call nor
  // appears as null.
  expect(posts).toEqual({ [orderId]: left });
});

test('safety, notifications, referrals and the leaderboard', async () => {
  const target = traderId('fadethis');
  expect(await accounts.blockUser(userId, target)).toEqual({ blocked: true });
  // An exact list of ids: it fails if another block is left over from an earlier test.
  expect(await accounts.getBlockedUsers(userId)).toEqual({ blocks: [target] });
  expect(await accounts.unblockUser(userId, target)).toEqual({ blocked: false });
  const report = { subjectType: 'user', subjectId: target, reason: 'Trade t-1: spam' };
  const received = await accounts.reportContent(userId, report, newDraft());
  expect(received).toEqual({ reportId: text, status: 'open' });

  const notice: Shape<NotificationRow> = { type: text, createdAt: time };
  expectEach((await accounts.getNotifications(userId)).notifications, notice);
  await accounts.registerPushToken(userId, 'token', 'android');
  // Looks straight into the sandbox's store, because the answer to registering wouldn't show
  // whether the token was kept.
  expect(server.sandbox.world.social.pushTokens[userId]).toHaveLength(1);
  await accounts.unregisterPushToken(userId, 'token');
  expect(server.sandbox.world.social.pushTokens[userId]).toEqual([]);

  // The code is stored in capitals. Further down the newcomer enters it in small letters and it is
  // still found.
  expect(await accounts.setReferralCode(userId, 'otters')).toEqual({ code: 'OTTERS' });
  expect(await accounts.getReferralCode(userId)).toEqual({ code: 'OTTERS' });
  const referral: Shape<Referral> = { userId: text, appliedAt: time };
  expectEach((await accounts.getReferrals(userId)).referrals, referral);

  const entry: Shape<LeaderboardEntry> = { userId: text, rank: number };
  const board = await accounts.getLeaderboard('30d');
  expectEach(board.entries, entry);
  expect(board).toMatchObject({ viewerJoined: true, viewer: { userId } });
  // Left and joined again in this order, so that the demo account ends as a member, as it began.
  expect(await accounts.leaveLeaderboard()).toEqual({ joined: false });
  expect(await accounts.joinLeaderboard()).toEqual({ joined: true });

  const newcomer = await signIn('invited@murn.test');
  await accounts.applyReferral(newcomer, 'otters', newDraft());
  // `userId` is still the demo account, although the newcomer is signed in by now: the account
  // that owns the code is the one named as referrer.
  expect(await accounts.getReferralStatus(newcomer)).toMatchObject({ referredBy: { userId } });
});

test('guilds from founding to closing', async () => {
  const listed: Shape<ListedGuild> = {
    ...guild,
    stats: expect.anything(),
    viewerRole: orNull(text),
  };
  expectEach((await guilds.getGuilds('base rates', '30d')).guilds, listed);
  expect(await guilds.listGuilds()).toMatchObject({ guilds: list });
  expect(await guilds.myGuilds(userId)).toMatchObject({ guilds: list });
  const fields = { slug: 'test_guild', name: 'Test guild', description: null };
  // Founded as invite-only, so that the guest can first be turned away and then let in with a
  // code.
  const made = await guilds.createGuild({ ...fields, joinPolicy: 'invite' }, newDraft());
  expect(made.guild).toMatchObject({ ...guild, ownerId: userId });
  const { id } = made.guild;
  const { code } = (await guilds.createGuildInvite(id)).invite;
  // A new code puts the old one out of use: the old must give 404 while the new one still opens
  // the preview.
  const replaced = (await guilds.replaceGuildInvite(id)).invite.code;
  await expect(guilds.previewGuildInvite(code)).rejects.toMatchObject({ status: 404 });
  expect((await guilds.previewGuildInvite(replaced)).guild).toMatchObject(guild);

  const guest = await signIn('guest@murn.test');
  // Knowing the guild's id isn't enough while the policy is `invite`; the same guest gets in with
  // the code on the next line.
  await expect(guilds.joinGuild(guest, id)).rejects.toMatchObject({ code: 'INVITE_ONLY' });
  await guilds.joinGuildByInvite(guest, replaced);
  const said: Shape<GuildChatMessage> = {
    id: number,
    userId: guest,
    body: 'Hello there',
    createdAt: time,
    author: expect.anything(),
  };
  const { message } = await guilds.sendGuildMessage(guest, id, 'Hello there', newDraft());
  expect(message).toMatchObject(said);

  // Back to the owner, who reads the guest's message, deletes it and manages the membership.
  await signIn(DEMO_EMAIL);
  // The whole chat is this one message: the guest's arrival leaves no entry of its own. A null
  // `nextBeforeId` means that there are no older ones.
  expect(await guilds.getGuildMessages(id)).toEqual({ messages: [message], nextBeforeId: null });
  const messageId = message?.id ?? 0;
  await guilds.deleteGuildMessage(userId, id, messageId);
  // One above the deleted id, so the message would fall within the page if it were still there. An
  // empty page therefore proves the deletion.
  expect((await guilds.getGuildMessages(id, messageId + 1)).messages).toEqual([]);
  await guilds.setGuildMemberRole(userId, id, guest, 'admin');
  const member: Shape<GuildMember> = { userId: text, role: text, joinedAt: time };
  expectEach((await guilds.getGuildMembers(id)).members, member);
  const place: Shape<GuildLeaderboardEntry> = {
    userId: text,
    totalPnlUsd: number,
    volumeUsd: orNull(number),
    winRatePct: orNull(number),
  };
  expectEach((await guilds.getGuildLeaderboard(id)).entries, place);
  expect(await guilds.getGuildEligibility(id)).toMatchObject({ eligible: false });
  await guilds.removeGuildMember(userId, id, guest);
  // Removing a member also bans them, which is why the guest has to be unbanned before coming
  // back.
  expect((await guilds.getGuildBans(id)).bans).toMatchObject([{ userId: guest }]);
  await guilds.unbanGuildMember(id, guest);
  // Opens the guild, so that the guest can now return through the same plain `joinGuild` that was
  // refused before.
  await guilds.updateGuild(id, { joinPolicy: 'open' });
  await signIn('guest@murn.test');
  await guilds.joinGuild(guest, id);
  await signIn(DEMO_EMAIL);
  // After the handover the former owner is left as an admin and can leave the guild. Deleting it
  // then falls to the guest, hence the sign-in before that step.
  await guilds.transferGuildOwnership(userId, id, guest, false);
  expect(await guilds.getGuild(id)).toMatchObject({
    viewerRole: 'admin',
    guild: { ownerId: guest },
  });
  await guilds.leaveGuild(userId, id);
  await signIn('guest@murn.test');
  await guilds.deleteGuild(id);
  // A deleted guild answers 404. This is also the one use of `getGuildBadges`, and a rejected call
  // is enough for the last test.
  await expect(guilds.getGuildBadges(id)).rejects.toMatchObject({ status: 404 });
});

test('the guild bonus, rewards and their cash-out', async () => {
  const shown = { show: true, campaign: { bonusAtomic: '10000000' }, guilds: list };
  expect(await guilds.getGuildBonusRead()).toMatchObject(shown);
  expect(await guilds.postGuildBonusCheck()).toMatchObject({ viewer: { state: 'not_joined' } });

  const earned = { userId, statement: list, capabilities: { fundingAuthority: 'agg' } };
  expect(await rewards.getRewards(userId)).toMatchObject(earned);
  const offer = await rewards.getRewardPayoutOffer(userId);
  const offerId = told(offer, 'offerId');
  // The offer and the key together stand for one payout. The older call and the lookup below
  // repeat the pair and must get this very claim back, not a second one.
  const claim = await rewards.createRewardPayoutV2(userId, offerId, 'reward-1');
  expect(claim).toMatchObject({ userId, offerId, status: 'reserved', feeAtomic: '0' });
  expect(await rewards.createRewardPayout(userId, offerId, 'reward-1')).toEqual(claim);
  expect(await rewards.resolveRewardPayoutIntent(userId, offerId, 'reward-1')).toEqual(claim);
  const claimId = told(claim, 'claimId');
  expect(await rewards.getRewardPayout(userId, claimId)).toEqual(claim);
  // Exactly one claim after three attempts, and it is still the active one because nothing has
  // moved it on.
  const page = { userId, version: 1, claims: [claim], activeClaim: claim, nextCursor: null };
  expect(await rewards.getRewardPayoutHistory(userId)).toEqual(page);
});

test('stories and pictures', async () => {
  const target = await stories.signStoryUpload(userId, 'image/jpeg');
  const story = { mediaUrl: target.publicUrl, mediaType: 'image' as const };
  const draft = newDraft();
  // Refused because the picture hasn't been sent yet. The same draft goes through after the
  // upload, so a refusal doesn't use up its key.
  await expect(stories.postStory(userId, story, draft)).rejects.toMatchObject({ status: 400 });
  await uploads.sendPicture(target, 'file:///picture', 'image/jpeg');
  await stories.postStory(userId, story, draft);
  const { authors } = await stories.getStoryFeed();
  const author: Shape<StoryAuthor> = { userId: text, stories: list, allSeen: flag };
  expectEach(authors, author);
  const told: Shape<Story> = { id: text, mediaUrl: expect.stringMatching(/^http/) };
  for (const each of authors) expectEach(each.stories, told);
  // The viewer's own stories come first in the feed; the next author is one of the sandbox's.
  const [own, other] = authors;
  expect(own).toMatchObject({ userId, stories: [{ mediaUrl: target.publicUrl }] });
  const picture = await fetch(
    other?.stories[0]?.mediaUrl.replace(/^.*(?=\/story)/, server.url) ?? '',
  );
  expect([picture.status, picture.headers.get('content-type')]).toEqual([200, 'image/png']);
  await stories.markStoryViewed(other?.stories[0]?.id ?? '');
  await stories.deleteStory(userId, own?.stories[0]?.id ?? '');
  expect(await uploads.requestAvatarUpload(userId, 'image/png')).toMatchObject({ method: 'PUT' });
  expect(await uploads.uploadImage(userId, 'file:///picture')).toMatch(/^http/);
  const avatarUrl = await uploads.uploadAvatar(userId, 'file:///picture');
  // The profile must show the address that the upload returned, so `uploadAvatar` does more than
  // send the file.
  expect(await accounts.getProfile(userId)).toMatchObject({ avatarUrl });
});

test('markets', async () => {
  const first = await firstMarket();
  const { conditionId, slug, question } = first;
  expect(first).toMatchObject(market);
  const detail: Shape<MarketDetail> = { ...market, rules: expect.anything(), related: list };
  expect(await markets.getMarket(conditionId)).toMatchObject({ ...detail, conditionId, slug });
  expect((await markets.getMarketBySlug(slug)).conditionId).toBe(conditionId);
  const page = await markets.listMarketCatalog({ limit: 2 });
  // The second page must not start with the market that opened the first, which would happen if
  // the cursor were ignored.
  const next = await markets.listMarketCatalog({ limit: 2, cursor: page.nextCursor });
  expect(next.markets[0]?.conditionId).not.toBe(page.markets[0]?.conditionId);
  const found = await markets.searchMarketCatalog(question);
  expect(found.markets.map((each) => each.conditionId)).toContain(conditionId);
  // A wide page, because the steps below have to find a market with an event, one with a game and
  // a 15-minute round in it.
  const all = (await markets.listMarketCatalog({ limit: 100 })).markets;
  const event = all.find((each) => each.event)?.event;
  expectEach((await markets.getMarketEvent(event?.id ?? '')).markets, market);
  expect(await markets.getSportsSeries()).toMatchObject({ series: list });
  expect(await markets.getFixtures()).toMatchObject({ fixtures: list });
  const gameKey = all.find(({ sports }) => sports?.gameKey)?.sports?.gameKey ?? '';
  expect(await markets.getMatchBoard(gameKey)).toEqual(expect.any(Object));
  expect((await markets.getMarketActivity(conditionId)).items).toEqual(list);
  expect((await markets.getMarketHolders(conditionId)).outcomes).toEqual(list);
  expect((await markets.getMarketChat(conditionId)).messages).toEqual(list);
  for (const range of ['1W', '1M', '3M', 'MAX']) {
    const { points } = await getMarketHistory(conditionId, range);
    // A single point draws no line, so every range must bring at least two.
    expect(points.length).toBeGreaterThan(1);
  }
  expect(await markets.getCryptoSpot('BTC')).toMatchObject({ usd: number });
  const coin = await getCryptoPriceHistory('BTC', '1W');
  expect(coin.points.length).toBeGreaterThan(1);
  const round = all.find((each) => each.slug.startsWith('btc-updown-15m-'));
  // The slug ends in the start of the round in seconds, while the call wants milliseconds:
  // `btc-updown-15m-900` would give 900000.
  const startMs = Number(round?.slug.split('-').at(-1)) * 1000;
  const bucket = markets.getCryptoBucket('BTC', startMs, '15m', round?.conditionId ?? '');
  expect(await bucket).toEqual(expect.any(Object));
});

test('a trade from its quote to its end', async () => {
  const { conditionId } = await firstMarket();
  const selection = { conditionId, outcomeIndex: 0 as const, amountUsd: '5', venue: 'all' };
  const quote = await trading.getBuyQuote(selection);
  // The amount goes out as dollars in text and comes back with six decimals: '5' becomes
  // '5000000'.
  expect(quote).toMatchObject({ conditionId, amountAtomic: '5000000' });
  expect(await trading.getVenueComparisons(selection)).toEqual(expect.anything());
  const quoteId = told(quote, 'quoteId');
  const sent = await trading.placeAggOrder(quoteId, 'trade-catalogue');
  const orderId = told(sent, 'orderId');
  // Asks what became of the attempt with this quote and key. It must find the order already
  // placed, which is how the app can recover from a lost answer without buying twice.
  const again = await trading.resolveAggTradeIntent(quoteId, 'trade-catalogue');
  expect(again).toMatchObject({ orderId });
  // Completed by hand, since operations are held; until then the order couldn't be expected to
  // count as terminal.
  await control.advance({ kind: 'order', id: orderId, to: 'completed' });
  expect((await trading.getAggOrder(orderId)).order.terminal).toBe(true);
  expectEach((await trading.getAggOrders()).orders, order);

  // A fresh quote and key for the second order. This one isn't moved on, so that it is still open
  // when it gets canceled.
  const other = await trading.getBuyQuote(selection);
  const open = await trading.placeAggOrder(told(other, 'quoteId'), 'trade-canceled');
  expect((await trading.cancelAggOrder(told(open, 'orderId'))).order.state).toBe('canceled');
  // Asking after an attempt that was never sent is answered with a plain no, not with an error.
  const limit = await trading.resolveAggLimitIntent({ quoteId: 'none' }, 'limit-1');
  expect(limit).toMatchObject({ submissionAccepted: false });

  const { positions } = await trading.getAggInsights();
  // No request: it reads what `getAggInsights` has just put aside on the phone for this account.
  expect(trading.positionSnapshotsFor(userId)).toHaveLength(1);
  expect(await trading.getAggInsightsBundle()).toMatchObject({ contract: 2 });
  // Prices move between the two reads.
  const ids = positions.map(({ id }) => ({ id }));
  expect(await trading.getAggPositions()).toMatchObject({ positions: ids });
  // A sale needs a leg that is still held and names its outcome, so finished positions and legs
  // without an id are passed over.
  const held = positions
    .filter(({ status }) => status === 'active')
    .flatMap(({ venues }) => venues)
    .find(({ venueMarketOutcomeId }) => venueMarketOutcomeId);
  // The spread stands first, so that the smaller amount and the leg's own venue replace the values
  // used for buying.
  const exit = await trading.getBuyQuote({
    ...selection,
    amountUsd: '1',
    side: 'sell',
    venue: held?.venue ?? '',
    venueMarketOutcomeId: held?.venueMarketOutcomeId ?? '',
    positionExit: true,
  });
  const sold = await trading.placeAggPositionExit(told(exit, 'quoteId'), 'exit-1');
  await control.advance({ kind: 'order', id: told(sold, 'orderId'), to: 'completed' });
});

test('the account, claims and withdrawals', async () => {
  const account = await trading.refreshAggFunding(userId);
  expect(account).toMatchObject({ authority: 'agg', executionReady: true });
  expect(await trading.getAggAccount()).toMatchObject({ userId });
  const { positions } = await trading.getAggInsights();
  const won = positions.find(({ payoutEligible }) => payoutEligible);
  // A leg without an outcome id becomes an empty list, which `flatMap` drops; what remains is a
  // flat list of ids.
  const outcomeIds = won?.venues.flatMap((leg) => leg.venueMarketOutcomeId ?? []) ?? [];
  const claim = await trading.createAggRedemption(outcomeIds, 'claim-1');
  // The same outcomes and key must lead back to the same claim, and so must its id below.
  expect(await trading.resolveAggRedemptionIntent(outcomeIds, 'claim-1')).toEqual(claim);
  expect(
    await trading.getAggRedemption(told(Reflect.get(Object(claim), 'redemption'), 'id')),
  ).toEqual(claim);
  // One entry exactly: asking again about the claim has not made another.
  expect(await trading.getAggRedemptions()).toMatchObject({ redemptions: [expect.anything()] });
  // Named by kind alone, without an id; this claim is the sole one in the list just read.
  await control.advance({ kind: 'redemption', to: 'completed' });

  const preview = await trading.previewAggWithdrawal({
    amountAtomic: '2000000',
    tokenSymbol: 'USDC',
    destinationChainId: 8453,
    destinationAddress: `0x${'ab'.repeat(20)}`,
  });
  const previewId = told(preview, 'previewId');
  // Made from the preview's id, so amount, token and destination aren't sent a second time.
  // Preview and key together find the same withdrawal again.
  const sent = await trading.createAggWithdrawal(previewId, 'withdraw-1');
  const resolved = trading.resolveAggWithdrawalIntent(previewId, 'withdraw-1');
  expect(await resolved).toEqual(sent);
  const id = told(Reflect.get(Object(sent), 'withdrawal'), 'id');
  expect(await trading.getAggWithdrawal(id)).toMatchObject({ withdrawal: { id } });
  expect(await trading.getAggWithdrawals()).toMatchObject({ withdrawals: [{ id }] });
  await control.advance({ kind: 'withdrawal', to: 'completed' });
});

test('the older money system and the way out of it', async () => {
  const id = await signIn(LEGACY_EMAIL);
  const balance: Shape<LegacyBalance> = { userId: id, fundingAuthority: 'legacy' };
  expect(await trading.getLegacyBalance(id)).toMatchObject(balance);
  expect(await trading.getBalanceHistory(id)).toMatchObject({ userId: id, points: list });
  expect((await trading.getUserOrders(id)).orders).toEqual([]);
  await expect(trading.getOrder(id, 'unknown')).rejects.toMatchObject({ status: 404 });
  // Kept as functions so that they start one after another. Started together, the later ones could
  // reject before anything was waiting for them.
  for (const retired of [
    () => trading.getPortfolio(id),
    () => trading.placeOrder({}, 'legacy-1'),
    () => trading.getSellPreview(id, '0x1'),
  ]) {
    await expect(retired()).rejects.toMatchObject({ code: 'LEGACY_TRADING_RETIRED' });
  }
  // `as const` keeps the asset and the chain as literal types rather than plain strings.
  const request = { asset: 'USDC', amountAtomic: '5000000', chain: 'base' } as const;
  const address = `0x${'cd'.repeat(20)}`;
  const sent = await trading.createWithdrawal(id, { ...request, address }, 'legacy-withdrawal');
  expect(await trading.getWithdrawals(id)).toMatchObject({ withdrawals: [sent] });
  await control.advance({ kind: 'withdrawal', to: 'completed' });

  const { preview } = await funding.previewFundingMigration();
  // The preview's id goes on to name the migration itself: reading, checking and canceling it
  // below all use this id.
  const previewId = told(preview, 'previewId');
  const body = { previewId, idempotencyKey: 'migration-1' };
  const { migration } = await funding.confirmFundingMigration(body);
  // Without an id the current migration is returned; with its id the same one must come back.
  expect(await funding.getFundingMigration()).toEqual({ migration });
  expect(await funding.getFundingMigration(previewId)).toEqual({ migration });
  expect(await funding.checkFundingMigration(previewId)).toEqual({ migration });
  // Spelled with two l's in a migration, but with one in the state of an order.
  const canceled = { migration: { state: 'cancelled' } };
  expect(await funding.cancelFundingMigration(previewId)).toMatchObject(canceled);
});

test('deposits by transfer, conversion and card', async () => {
  expect((await funding.getAggDepositAddresses()).ready).toBe(true);
  const received = {
    type: 'deposit',
    id: text,
    amountRaw: atomic,
    tokenSymbol: text,
    decimals: 6,
    chainId: text,
    status: text,
    source: text,
    fromAddress: text,
    txHash: text,
    createdAt: time,
    updatedAt: time,
  };
  // The list may hold other deposits as well; one that has all these fields is enough.
  expect(await funding.getAggDeposits()).toMatchObject({
    deposits: expect.arrayContaining([expect.objectContaining(received)]),
  });
  const card = { fiatAmount: '25.00', requestId: 'request-1' };
  expect(await funding.getCoinbaseOnrampConfig(userId)).toMatchObject({ minAmount: '5.00' });
  const bought = await funding.createCoinbaseDepositSession(userId, card);
  const sessionId = told(bought, 'sessionId');
  expect(await funding.getCoinbaseDepositSession(userId, sessionId)).toEqual(bought);
  // The same session, but wrapped in an object, so that a phone that has lost its id can pick the
  // purchase up again.
  expect(await funding.getPendingCoinbaseDeposit(userId)).toEqual({ session: bought });

  expect(await funding.getStripeOnrampConfig(userId)).toMatchObject({ enabled: true });
  // An object and not a function, so the last test doesn't watch over its methods. A new one in it
  // needs its check added here by hand.
  const { stripeDepositApi } = funding;
  const flow = await stripeDepositApi.createFlow(userId, DEMO_EMAIL);
  const flowId = told(flow, 'flowId');
  const customer = await stripeDepositApi.authorizeFlow(userId, flowId, 'customer-1');
  expect(await stripeDepositApi.getCustomer(userId, flowId)).toEqual(customer);
  const payment = { ...card, flowId, paymentToken: 'token' };
  const session = await stripeDepositApi.createSession(userId, payment);
  // The payment carries the `requestId` of `card`. Sending it twice must give one session and not
  // two payments.
  expect(await stripeDepositApi.createSession(userId, payment)).toEqual(session);
  const paying = told(session, 'sessionId');
  expect(await stripeDepositApi.checkout(userId, paying)).toEqual({ clientSecret: text });
  const pending = { session, status: 'fulfillment_processing', customerId: 'customer-1' };
  expect(await funding.getPendingStripeDeposit(userId)).toEqual(pending);

  const id = await signIn(LEGACY_EMAIL);
  expect(await funding.getDepositAddresses(id)).toMatchObject({ userId: id });
  const seen = {
    chain: text,
    txHash: text,
    logIndex: number,
    amountAtomic: atomic,
    symbol: text,
    seenAt: time,
  };
  expect(await funding.getDeposits(id)).toMatchObject({
    deposits: expect.arrayContaining([expect.objectContaining(seen)]),
  });
  const originChainId = funding.RELAY_CHAIN_IDS.ethereum;
  const { assets } = await funding.getRelayAssets(id, originChainId);
  // Takes the address of the first asset step by step, as the answer has no type of its own here;
  // a missing asset would end as the text 'undefined'.
  const originCurrency = String(Reflect.get(Object(Reflect.get(Object(assets), 0)), 'address'));
  // Ether has 18 decimals, so this is 0.1 ETH, the figure expected in `amountInFormatted` below.
  const origin = { originChainId, originCurrency, amountAtomic: '100000000000000000' };
  const { intent } = await funding.createRelayAddress(id, origin);
  const relay: Shape<RelayIntent> = {
    requestId: text,
    depositAddress: text,
    originSymbol: 'ETH',
  };
  expect(intent).toMatchObject({ ...relay, amountInFormatted: '0.1', createdAt: time });
  expect((await funding.getRelayIntents(id)).intents).toEqual([intent]);
});

test('an account can go once it holds nothing', async () => {
  expect(await accounts.getAccountDeletion(userId)).toMatchObject({ canDelete: false });
  const refused = { code: 'ACCOUNT_HAS_MONEY' };
  // The server refuses by itself, so the protection doesn't rest on the app having asked
  // `canDelete` first.
  await expect(accounts.deleteAccount(userId, '0')).rejects.toMatchObject(refused);
  // A new account that holds nothing, so the demo account stays intact.
  const leaving = await signIn('leaving@murn.test');
  await accounts.deleteAccount(leaving, '0');
  // The token of the deleted account is still in use here and must be met with a code of its own,
  // which tells a deleted account from an expired sign-in.
  await expect(accounts.getMe()).rejects.toMatchObject({ code: 'ACCOUNT_DELETED' });
});

test('no endpoint was left out', () => {
  // These two lists are the agreed exceptions. Whoever adds an endpoint should test it above
  // rather than name it here.
  const helpers = ['shownPage', 'rememberPositionSnapshot'];
  const wholes = ['ownedLegacyBalance', 'refreshActivatedAccount', 'verifyAggFunding'];
  const modules = [
    accountCalls,
    fundingCalls,
    guildCalls,
    marketCalls,
    rewardCalls,
    storyCalls,
    tradingCalls,
    uploadCalls,
  ];
  // Compares by identity and looks at functions alone, so constants such as `RELAY_CHAIN_IDS` drop
  // out. The match must be exact: an exception that a test has begun to use fails here too, until
  // it is taken off its list.
  const left = modules
    .flatMap((calls) => Object.entries(calls))
    .filter(([, call]) => typeof call === 'function' && !called.has(call))
    .map(([name]) => name);
  // The first two send nothing; `refreshAggFunding` is made of the others.
  expect(left.toSorted()).toEqual([...helpers, ...wholes].toSorted());
});
