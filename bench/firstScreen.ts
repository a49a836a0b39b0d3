import { join } from 'node:path';
import { type Browser, chromium } from 'playwright-core';
import { serveSite } from '../e2e/site';
import { startSandbox } from '../sandbox/server';
import { signedIn } from '../sandbox/testClient';

const HOST = '127.0.0.1';
const ROUNDS = 7;

// Read inside the page: a poll from outside would round the time up.
const HAS_TEXT = 'document.body?.innerText.includes("Ready")';
const HAS_PICTURES = `document.images.length > 0 &&
  [...document.images].every((image) => image.complete && image.naturalWidth > 0)`;
const HAS_PRICE = '/\\d%/.test(document.body?.innerText)';
const MODULES_RUN =
  '[...__r.getModules().values()].filter((module) => module.isInitialized).length';

// In development the router runs every screen's file at start, which no release does.
const AS_RELEASED = 'globalThis.process = { env: { NODE_ENV: "bench" } };';

type Opening = { ms: number; modules: number };

/** Opens an address with nothing in the browser's cache, until what is awaited has been drawn. */
async function open(
  browser: Browser,
  url: string,
  awaited: string,
  prepare = '',
): Promise<Opening> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  await page.addInitScript(AS_RELEASED + prepare);
  await page.goto(url, { waitUntil: 'commit' });
  const seen = await page.waitForFunction<Opening>(
    `${awaited} && { ms: performance.now(), modules: ${MODULES_RUN} }`,
    undefined,
    { polling: 'raf' },
  );
  const opening = await seen.jsonValue();
  await context.close();
  return opening;
}

/** The start scene, which takes a tap, and Home for someone signed in. */
export async function firstScreenBench(built: string, executablePath: string) {
  const sandbox = await startSandbox({ host: HOST, port: 8080, dataFile: null });
  const murn = await serveSite(join(built, 'murn-web'), HOST);
  const empty = await serveSite(join(built, 'empty-web'), HOST);
  const browser = await chromium.launch({ executablePath });

  const { session } = await signedIn(sandbox.url);
  const keep = `localStorage.setItem('murn.dev.session', ${JSON.stringify(JSON.stringify(session))});`;
  const home = await open(browser, `${murn.url}/home`, HAS_PRICE, keep);
  const best = { murn: Number.POSITIVE_INFINITY, empty: Number.POSITIVE_INFINITY };
  let modules = 0;
  for (let round = 0; round < ROUNDS; round++) {
    best.empty = Math.min(best.empty, (await open(browser, empty.url, HAS_TEXT)).ms);
    const start = await open(browser, murn.url, HAS_PICTURES);
    best.murn = Math.min(best.murn, start.ms);
    modules = Math.max(modules, start.modules);
  }
  await Promise.all([browser.close(), murn.close(), empty.close(), sandbox.close()]);
  return [
    {
      name: 'time to the start scene in the browser, against an empty app',
      value: best.murn / best.empty,
      limit: 4.5,
    },
    { name: 'modules run before the start scene', value: modules, limit: 1300 },
    { name: 'modules run before the first price on Home', value: home.modules, limit: 1700 },
  ];
}
