import { join } from 'node:path';
import { test as base, type Page, type Response } from '@playwright/test';
import { DEMO_EMAIL } from '../sandbox/accounts/seed';
import { SIGN_IN_CODE } from '../sandbox/accounts/signIn';
import { controlOf } from '../sandbox/control';
import { liveControlOf } from '../sandbox/live/control';
import { startSandbox } from '../sandbox/server';
import { SERVER_PORT, serveSite } from './site';

export { expect } from '@playwright/test';

type Sandbox = ReturnType<typeof controlOf>;
type OpenSignedIn = (path?: string, email?: string) => Promise<void>;
type Place = {
  appUrl: string;
  serverUrl: string;
  sandbox: Sandbox;
  stopServer: () => Promise<void>;
  startServer: () => Promise<void>;
};

// Lets two runs share a machine: each takes loopback addresses of its own.
const HOST_BASE = Number(process.env.MURN_E2E_HOST_BASE ?? 0);
const SITE = process.env.MURN_SITE ?? join(__dirname, '..', 'dist', 'web');

/** What phones spread over some seconds, this one does first. */
const goFirst = (page: Page) =>
  page.addInitScript(() => localStorage.setItem('murn.dev.firstOfAll', 'yes'));

/** For a page that opens as somebody who is signed in already. */
export async function bringSession(page: Page, { serverUrl }: Place, email: string) {
  await goFirst(page);
  const reply = await fetch(`${serverUrl}/sandbox-sign-in/code/verify`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email, code: SIGN_IN_CODE }),
  });
  await page.addInitScript(
    (session) => {
      // Only the first page of the journey brings the session along.
      if (sessionStorage.getItem('signed-in')) return;
      sessionStorage.setItem('signed-in', 'yes');
      localStorage.setItem('murn.dev.session', session);
    },
    await reply.text(),
  );
}

/** A journey has a sandbox of its own, fresh at its start, where money moves at once unless held. */
export const test = base.extend<
  { sandbox: Sandbox; place: Place; openSignedIn: OpenSignedIn },
  { home: Place }
>({
  home: [
    // biome-ignore lint/correctness/noEmptyPattern: the runner wants the pattern.
    async ({}, use, worker) => {
      const host = `127.0.0.${HOST_BASE + worker.parallelIndex + 1}`;
      const site = await serveSite(SITE, host);
      const open = () => startSandbox({ host, port: SERVER_PORT, dataFile: null });
      let server: Awaited<ReturnType<typeof open>> | null = await open();
      await use({
        appUrl: site.url,
        serverUrl: `http://${host}:${SERVER_PORT}`,
        sandbox: controlOf(`http://${host}:${SERVER_PORT}`),
        async stopServer() {
          await server?.close();
          server = null;
        },
        async startServer() {
          server ??= await open();
        },
      });
      await server?.close();
      await site.close();
    },
    { scope: 'worker' },
  ],
  place: async ({ home }, use) => {
    await home.startServer();
    await home.sandbox.clearFaults();
    await home.sandbox.reset();
    await home.sandbox.holdOperations(false);
    await liveControlOf(home.serverUrl).conduct({ welcome: true, pong: true, silent: false });
    await use(home);
  },
  sandbox: async ({ place }, use) => use(place.sandbox),
  /** Opens a screen as someone who is signed in already. */
  openSignedIn: async ({ page, place }, use) => {
    await use(async (path = '/home', email = DEMO_EMAIL) => {
      await bringSession(page, place, email);
      await page.goto(path);
    });
  },
  baseURL: async ({ place }, use) => use(place.appUrl),
  page: async ({ page }, use) => {
    await goFirst(page);
    await use(page);
  },
});

/** A button by its whole name, or by a pattern. */
export const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true });

/** One more of several quick clicks in one place, which a browser counts. */
export async function clickAgain({ mouse }: Page, clickCount = 2) {
  await mouse.down({ clickCount });
  await mouse.up({ clickCount });
}

/** The cash at the top of a screen: it shows once the app has its session. */
export const balance = (page: Page) => page.getByText(/^\$?[1-9][\d,]*\.\d\d$/).first();

/** The page goes to the background and comes back, as a phone app does. */
export async function returnToPage(page: Page) {
  await page.evaluate(() => {
    for (const state of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }
  });
}

/** The phone's registration for pushes. A busy machine may cut it short: it goes on when the app is back. */
export async function pushRegistration(page: Page): Promise<Response> {
  const isDone = (reply: Response) => /\/push\/.*\/token$/.test(reply.url()) && reply.ok();
  const comeBack = setInterval(() => void returnToPage(page).catch(() => {}), 21_000);
  return page.waitForResponse(isDone).finally(() => clearInterval(comeBack));
}
