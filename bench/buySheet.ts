/*
 * Counts the components React draws on the buy sheet in two stretches: from a typed digit to the
 * quote request, and from there to the offer on screen. It runs the built site against a local
 * sandbox, with a session already stored. A script added to the page poses as the React DevTools
 * hook and adds to `drawn` at each commit. The bench zeroes and reads that counter around each
 * stretch.
 */
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { SERVER_PORT, serveSite } from '../e2e/site';
import { liveControlOf } from '../sandbox/live/control';
import { startSandbox } from '../sandbox/server';
import { signedIn } from '../sandbox/testClient';

const HOST = '127.0.0.1';

// Counts the components that React draws. Time would tell more of the machine than of the sheet.
const COUNT_DRAWN = `(() => {
  let seen = 0;
  window.drawn = 0;
  const count = (fiber) => {
    for (let one = fiber; one; one = one.sibling) {
      if (typeof one.type === 'function' && one.flags & 1 && one.actualStartTime > seen) drawn++;
      count(one.child);
    }
  };
  window.__REACT_DEVTOOLS_GLOBAL_HOOK__ = {
    supportsFiber: true,
    renderers: new Map(),
    inject: () => 1,
    checkDCE() {},
    onCommitFiberUnmount() {},
    onPostCommitFiberRoot() {},
    onCommitFiberRoot(_, root) {
      count(root.current.child);
      seen = performance.now();
    },
  };
})();`;

/** The way from a typed amount to its offer, on the sheet that buys. */
export async function buySheetBench(built: string, executablePath: string) {
  const sandbox = await startSandbox({ host: HOST, port: SERVER_PORT, dataFile: null });
  const site = await serveSite(join(built, 'murn-web'), HOST);
  const browser = await chromium.launch({ executablePath });
  const { session } = await signedIn(sandbox.url);
  const { conditionId } = await liveControlOf(sandbox.url).example('yes/no');

  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  // Stringified twice: once into the JSON text to store, and once more into a quoted literal that
  // can stand inside the script.
  const keep = `localStorage.setItem('murn.dev.session', ${JSON.stringify(JSON.stringify(session))});`;
  await page.addInitScript(keep + COUNT_DRAWN);
  await page.goto(`${site.url}/market/${conditionId}`);
  await page.getByRole('button', { name: /^Buy Yes/ }).click();
  const amount = page.getByRole('textbox', { name: 'Amount' });
  await page.getByText(/^Available \$/).waitFor();

  const restart = () => page.evaluate('drawn = 0');
  const drawn = () => page.evaluate<number>('drawn');
  // The wait starts before the key is pressed, since a request sent earlier than the wait would be
  // missed.
  const asked = page.waitForRequest('**/api/agg/quotes');
  await restart();
  await amount.press('7');
  const request = await asked;
  const typed = await drawn();
  await restart();
  await request.response();
  await page.getByText('Estimated · prices may change until confirmed').waitFor();
  const answered = await drawn();

  // Both counts are read by now, so the browser and the servers can close in any order.
  await Promise.all([browser.close(), site.close(), sandbox.close()]);
  return [
    { name: 'components drawn from a typed digit to its request', value: typed, limit: 400 },
    { name: 'components drawn from a quote to its offer', value: answered, limit: 400 },
  ];
}
