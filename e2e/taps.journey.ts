import type { Locator, Page } from '@playwright/test';
import { clickAgain, expect, test } from './murn';

const ADDRESS = '0x71c7656ec7ab88b098defb751b7401b5f6d8976f';
const GUILD = '/guilds/guild-otter-club';

const control = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name }).or(page.getByRole('tab', { name })).first();

async function middleOf(thing: Locator) {
  await thing.click({ trial: true });
  const box = await thing.boundingBox();
  if (!box) throw new Error('Nothing to tap');
  return [box.x + box.width / 2, box.y + box.height / 2] as const;
}

async function giveWithdrawalAmount(page: Page) {
  await page.getByLabel('Withdrawal amount').fill('5');
  await control(page, 'Continue').click();
}

async function reviewWithdrawal(page: Page) {
  await giveWithdrawalAmount(page);
  await page.getByLabel('Destination address').fill(ADDRESS);
  await control(page, 'Review').click();
}

type Case = {
  at: string;
  before?: string | RegExp | ((page: Page) => Promise<void>);
  twice: string | RegExp;
  /** What the first click brings, and the second leaves alone. */
  brings: string | RegExp;
  /** How often something is changed on the server. */
  changes?: number;
};

const CASES: readonly Case[] = [
  { at: GUILD, before: 'Members', twice: 'Manage longshotlu', brings: 'Remove admin' },
  { at: GUILD, before: 'Members', twice: 'longshotlu', brings: 'Profile details' },
  { at: GUILD, before: 'Info', twice: 'Transfer and leave guild', brings: 'Transfer & Leave' },
  { at: '/activity', before: /^Safety options/, twice: 'Block account', brings: 'Confirm block' },
  { at: '/setup', twice: 'Get started', brings: /^Pick topics/ },
  { at: '/setup', before: 'Get started', twice: 'Continue', brings: 'Suggested', changes: 1 },
  { at: '/community', twice: /^Follow /, brings: 'Traders to follow', changes: 1 },
  { at: '/community', twice: 'View sundaybets', brings: /^Story of sundaybets, 1/ },
  { at: '/community?tab=guilds', twice: 'Create a guild', brings: 'Create Guild' },
  { at: '/community?tab=referrals', twice: 'Learn more', brings: 'Got it' },
  { at: '/profile', twice: 'Change your code', brings: /^Save$/ },
  { at: '/withdraw', before: giveWithdrawalAmount, twice: 'Back', brings: 'Withdrawal amount' },
  { at: '/withdraw', before: reviewWithdrawal, twice: /^Withdraw \$/, brings: 'Sending your USDC' },
  { at: '/insights', twice: /Change period$/, brings: 'Past day' },
  { at: '/u/gridline', twice: /^Follow/, brings: /^Unfollow/, changes: 1 },
  { at: '/home', twice: 'Trending', brings: 'All categories' },
];

for (const { at, before, twice, brings, changes = 0 } of CASES) {
  test(`a double click on “${twice}” at ${at} leaves alone what has come`, async ({
    page,
    sandbox,
    openSignedIn,
  }) => {
    await sandbox.holdOperations(true);
    await openSignedIn(at);
    if (typeof before === 'function') await before(page);
    else if (before) await control(page, before).click();
    const [x, y] = await middleOf(control(page, twice));
    await page.mouse.click(x, y);
    const [text, label, picture] = [
      page.getByText(brings),
      page.getByLabel(brings),
      page.getByAltText(brings),
    ];
    const come = text.or(label).or(picture).first();
    await expect(come).toBeVisible();

    await clickAgain(page);
    // Time for what must not happen.
    await page.waitForTimeout(700);
    await expect(come).toBeVisible();
    expect(await sandbox.requests({ method: 'PUT' })).toHaveLength(changes);
  });
}

test('a double click leaves the focus in the field that it opened', async ({ page }) => {
  await page.goto('/');
  const [x, y] = await middleOf(control(page, 'Continue with email'));
  await page.mouse.click(x, y);
  const email = page.getByRole('textbox', { name: 'Email' });
  await expect(email).toBeFocused();
  await clickAgain(page);
  await page.keyboard.type('ann@murn.test');
  await expect(email).toHaveValue('ann@murn.test');
});

test('a double click on a network chooses that one, though the row moves on', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/withdraw');
  const base = page.getByRole('button', { name: 'BASE' });
  const [x, y] = await middleOf(base);
  await page.mouse.click(x, y);
  await page.waitForTimeout(150);
  await clickAgain(page);
  // Time for what must not happen.
  await page.waitForTimeout(700);
  await expect(base).toHaveAttribute('aria-selected', 'true');
});

test('quick taps on one thing that stays, or on several, all count', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/setup');
  await control(page, 'Get started').click();
  const topic = (name: string) => page.getByRole('checkbox', { name });
  const [tech, crypto] = [await middleOf(topic('Tech')), await middleOf(topic('Crypto'))];
  for (const place of [tech, tech, tech, crypto]) await page.touchscreen.tap(...place);
  await expect(topic('Tech')).toBeChecked();
  await expect(topic('Crypto')).toBeChecked();
  await topic('Crypto').press('Enter');
  await expect(topic('Crypto')).not.toBeChecked();
});
