import type { Locator, Page } from '@playwright/test';
import { liveControlOf } from '../sandbox/live/control';
import { expect } from './murn';

/** A yes/no question to trade on at any hour, where Yes stays at its price. */
export async function questionAt(price: number, serverUrl: string) {
  const live = liveControlOf(serverUrl);
  const market = await live.example('yes/no');
  await live.setPrice(market.conditionId, price);
  return market;
}

/** From here on the phone's key store takes no trade in. */
export const lockKeyStore = (page: Page) =>
  page.evaluate(() => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key: string, value: string) {
      if (key.includes('murn.agg.pending.')) {
        throw Object.assign(new Error('Locked.'), { code: 'ERR_WRITE' });
      }
      setItem.call(this, key, value);
    };
  });

export const NOT_SAVED = 'Trading is temporarily unavailable. Try again in a moment.';

/** Nobody swipes past what they can't see. */
export const expectAbove = (text: Locator, button: Locator) =>
  expect(async () => {
    const [told, covers] = await Promise.all([text.boundingBox(), button.boundingBox()]);
    expect(told && told.y + told.height).toBeLessThan(covers?.y ?? 0);
  }).toPass();

/** Drags the knob of a swipe all the way, as a thumb would. */
export async function swipe(page: Page, label: string) {
  const knob = page.getByRole('button', { name: label, exact: true });
  await expect(knob).toBeVisible();
  // For 600 ms after a swipe the knob takes no other.
  await page.evaluate(() => new Promise((done) => setTimeout(done, 650)));
  const box = await knob.boundingBox();
  if (!box) throw new Error(`Nothing to swipe: ${label}`);
  const y = box.y + box.height / 2;
  await page.mouse.move(box.x + 30, y);
  await page.mouse.down();
  await page.mouse.move(box.x + 60, y, { steps: 3 });
  await page.mouse.move(box.x + 320, y, { steps: 5 });
  await page.mouse.up();
}
