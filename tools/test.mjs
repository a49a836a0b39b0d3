/*
 * Runs the whole chain of checks, or only the browser journeys named on the command line, and
 * closes with one line of totals. The first step that fails ends the process inside `run`, so the
 * totals are counted in an exit handler, from the report files that the steps have left in a
 * temporary folder.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { findBrowser } from './browser.mjs';
import { chooseServerPort } from './ports.mjs';
import { developmentEnv } from './settings.mjs';
import { root, run, setUp } from './setup.mjs';

const results = mkdtempSync(join(tmpdir(), 'murn-test-'));
const unitReport = join(results, 'unit.json');
const journeyReport = join(results, 'journeys.json');
const read = (file) => {
  // A step that was skipped or never reached leaves no report, and its counts then fall back to 0.
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    return {};
  }
};
// Everything in here is synchronous, since Node waits for nothing after this event. If the lint
// fails, no test has failed but the code is 1, so the line says 1 failed; with 2 failed tests it
// says 2.
process.on('exit', (code) => {
  const { numPassedTests = 0, numFailedTests = 0 } = read(unitReport);
  const { expected = 0, unexpected = 0, flaky = 0 } = read(journeyReport).stats ?? {};
  rmSync(results, { recursive: true, force: true });
  // A step that breaks off without a failed test, such as the lint, is a failure too.
  const failed = Math.max(numFailedTests + unexpected, code === 0 ? 0 : 1);
  console.log(`\n${numPassedTests + expected + flaky} passed, ${failed} failed`);
});

/**
 * `login`, `login.journey.ts` and `e2e/login.journey.ts` all lead to the same file.
 */
const named = process.argv
  .slice(2)
  .map((name) => `e2e/${basename(name, '.journey.ts')}.journey.ts`);
const missing = named.filter((file) => !existsSync(join(root, file)));
if (missing.length > 0) {
  console.error(`✗ No such journey: ${missing.join(', ')}`);
  process.exit(1);
}

const bundle = (title, platform, ...options) =>
  run(
    title,
    'npx',
    ['expo', 'export', '-p', platform, ...options, '--output-dir', `dist/${platform}`],
    { env: { ...process.env, ...developmentEnv, CI: '1' } },
  );

setUp();
const browser = await findBrowser();

if (named.length === 0) {
  run('Formatting and lint', 'npm', ['run', '--silent', 'lint']);
  run('Types', 'npx', ['tsc', '--noEmit']);
  run('Unit tests', 'npx', ['jest', '--json', `--outputFile=${unitReport}`]);
  run('Android settings', process.execPath, ['tools/checkAndroid.mjs']);
  bundle('Android bundle', 'android');
}
// Comes before the browser bundle because Expo writes `EXPO_PUBLIC_` values into the code as it
// bundles. The journeys get the same port through the inherited environment.
await chooseServerPort();
bundle('Browser bundle', 'web', '--dev');
run('Browser journeys', 'npx', ['playwright', 'test', ...named], {
  env: { ...process.env, MURN_BROWSER: browser, MURN_E2E_REPORT: journeyReport },
});
