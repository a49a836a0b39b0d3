import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright-core';
import { serveSite } from '../e2e/site';
import { startSandbox } from '../sandbox/server';

const HOST = '127.0.0.1';
const ROUNDS = 7;

async function timeTo(browser: Browser, url: string, usable: (page: Page) => Promise<void>) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  const start = performance.now();
  await page.goto(url, { waitUntil: 'commit' });
  await usable(page);
  const taken = performance.now() - start;
  await context.close();
  return taken;
}

/** From the address to the start scene, which takes a tap, with nothing in the browser's cache. */
export async function firstScreenBench(built: string, executablePath: string) {
  const sandbox = await startSandbox({ host: HOST, port: 8080, dataFile: null });
  const murn = await serveSite(join(built, 'murn-web'), HOST);
  const empty = await serveSite(join(built, 'empty-web'), HOST);
  const browser = await chromium.launch({ executablePath });
  const best = { murn: Number.POSITIVE_INFINITY, empty: Number.POSITIVE_INFINITY };
  for (let round = 0; round < ROUNDS; round++) {
    best.empty = Math.min(
      best.empty,
      await timeTo(browser, empty.url, (page) => page.getByText('Ready').waitFor()),
    );
    best.murn = Math.min(
      best.murn,
      await timeTo(browser, murn.url, (page) => page.locator('img').first().waitFor()),
    );
  }
  await Promise.all([browser.close(), murn.close(), empty.close(), sandbox.close()]);
  return {
    name: 'time to the first usable screen in the browser, against an empty app',
    ratio: best.murn / best.empty,
  };
}
