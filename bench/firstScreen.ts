import { join } from 'node:path';
import { type Browser, chromium } from 'playwright-core';
import { SERVER_PORT, serveSite } from '../e2e/site';
import { startSandbox } from '../sandbox/server';
import { signedIn } from '../sandbox/testClient';

const HOST = '127.0.0.1';
const ROUNDS = 15;

// Read inside the page: a poll from outside would round the time up.
const HAS_TEXT = 'document.body?.innerText.includes("Ready")';
const HAS_PICTURES = `document.images.length > 0 &&
  [...document.images].every((image) => image.complete && image.naturalWidth > 0)`;
const HAS_PRICE = '/\\d%/.test(document.body?.innerText)';
const MODULES_RUN =
  '[...__r.getModules().values()].filter((module) => module.isInitialized).length';

// In development the router runs every screen's file at start, which no release does.
const AS_RELEASED = 'globalThis.process = { env: { NODE_ENV: "bench" } };';

type Opening = { work: number; modules: number };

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
  // The page's own time on the processor: the clock on the wall tells what else the machine does.
  const devTools = await context.newCDPSession(page);
  await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
  await page.goto(url, { waitUntil: 'commit' });
  const seen = await page.waitForFunction<number>(`${awaited} && ${MODULES_RUN}`, undefined, {
    polling: 'raf',
  });
  const { metrics } = await devTools.send('Performance.getMetrics');
  const work = metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN;
  const modules = await seen.jsonValue();
  await context.close();
  return { work, modules };
}

const median = (values: number[]): number =>
  values.sort((a, b) => a - b)[values.length >> 1] ?? Number.NaN;

/** The start scene, which takes a tap, and Home for someone signed in. */
export async function firstScreenBench(built: string, executablePath: string) {
  const sandbox = await startSandbox({ host: HOST, port: SERVER_PORT, dataFile: null });
  const murn = await serveSite(join(built, 'murn-web'), HOST);
  const empty = await serveSite(join(built, 'empty-web'), HOST);
  const browser = await chromium.launch({ executablePath });

  const { session } = await signedIn(sandbox.url);
  const keep = `localStorage.setItem('murn.dev.session', ${JSON.stringify(JSON.stringify(session))});`;
  const home = await open(browser, `${murn.url}/home`, HAS_PRICE, keep);
  const starts: Opening[] = [];
  const emptyStarts: Opening[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    emptyStarts.push(await open(browser, empty.url, HAS_TEXT));
    starts.push(await open(browser, murn.url, HAS_PICTURES));
  }
  await Promise.all([browser.close(), murn.close(), empty.close(), sandbox.close()]);
  const workOf = (openings: Opening[]) => median(openings.map(({ work }) => work));
  return [
    {
      name: 'work up to the start scene in the browser, against an empty app',
      value: workOf(starts) / workOf(emptyStarts),
      limit: 4.5,
    },
    {
      name: 'modules run before the start scene',
      value: Math.max(...starts.map(({ modules }) => modules)),
      limit: 1300,
    },
    { name: 'modules run before the first price on Home', value: home.modules, limit: 1700 },
  ];
}
