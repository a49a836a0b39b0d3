import type { Locator } from '@playwright/test';
import { button, expect, test } from './murn';
import { questionAt } from './trade';

test('without a mouse people sign in, add funds, trade, and withdraw by the network they chose', async ({
  page,
  place,
}) => {
  // Some two hundred keys, one after the other.
  test.slow();
  // Money takes its usual time.
  await place.sandbox.reset();
  const { question } = await questionAt(0.52, place.serverUrl);
  // As briefly as people do.
  const press = (key: string) => page.keyboard.press(key, { delay: 50 });
  const type = (text: string) => page.keyboard.type(text);
  const field = (name: string) => page.getByRole('textbox', { name, exact: true });

  async function reach(target: Locator, way = 'Tab') {
    await expect(target).toBeEnabled();
    const isReached = () => target.evaluate((control) => control === document.activeElement);
    for (let stops = 0; stops < 50 && !(await isReached()); stops++) await page.keyboard.press(way);
    await expect(target).toBeFocused();
  }
  async function go(name: string | RegExp, key = 'Enter') {
    await reach(button(page, name));
    await press(key);
  }

  await page.goto('/');
  await go('Continue with email');
  await expect(field('Email')).toBeFocused();
  await type('keys');
  await press('Enter');
  await type('@murn.test');
  await press('Enter');
  await expect(field('Six-digit code')).toBeFocused();
  await type('424242');
  await expect(field('Username')).toBeFocused();
  await type('keys');
  await go('Submit');
  await go('No I don’t');
  await go('Skip for now');

  await go('Get started');
  await reach(page.getByRole('checkbox', { name: 'Crypto' }));
  await press('Space');
  await go('Continue');
  await go('Follow mara');
  await go('Continue');
  await go('ETH', 'ArrowLeft');
  await expect(button(page, 'BASE')).toBeFocused();
  await go('Continue');
  await expect(page.getByText('Send your USDC on Base network to this address')).toBeVisible();
  await go('I’ve sent it');
  await expect(page.getByText('Deposit received')).toBeVisible();
  await go('Done');
  await go('Continue');
  await expect(page.getByText('See your brokers')).toBeVisible();
  await go('Continue');

  await reach(page.getByRole('tab', { name: 'Search' }), 'Shift+Tab');
  await press('Enter');
  await reach(page.getByRole('textbox'));
  await type(question);
  await reach(page.getByRole('button', { name: question }));
  await press('Enter');
  await go(/^Buy Yes/);
  await expect(field('Amount')).toBeFocused();
  await type('10');
  await go('Review venues');
  await go('Confirm trade');
  await expect(page.getByText('Trade filled')).toBeVisible();
  await go('View market');
  await go('Sell position');
  await expect(field('Sell amount')).toBeFocused();
  await type('9999');
  await expect(field('Sell amount')).toHaveValue('9999');
  await go('Max');
  await go('Review sale', 'Space');
  await go('Confirm trade');
  await expect(page.getByText('Sale completed')).toBeVisible();
  await go('Close order status');

  await go('Back');
  await reach(page.getByRole('tab', { name: 'Profile' }), 'Shift+Tab');
  await press('Enter');
  await go('Withdraw');
  await expect(field('Withdrawal amount')).toBeFocused();
  await type('5');
  await go('POL', 'ArrowRight');
  await go('Continue');
  await reach(field('Destination address'));
  await type('0x71c7656ec7ab88b098defb751b7401b5f6d8976f');
  await go('Review');
  await go('Withdraw $5.00');
  await expect(page.getByText('Withdrawal sent')).toBeVisible();
  await go('Done');
  await go('Wallet history');
  await go(/^Withdrawals/);
  await expect(page.getByText('To Base wallet')).toBeVisible();
});
