import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findBrowser } from './browser.mjs';
import { developmentEnv } from './settings.mjs';
import { run, setUp } from './setup.mjs';

const results = mkdtempSync(join(tmpdir(), 'murn-test-'));
const unitReport = join(results, 'unit.json');
const journeyReport = join(results, 'journeys.json');
const read = (file) => {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    return {};
  }
};
process.on('exit', (code) => {
  const { numPassedTests = 0, numFailedTests = 0 } = read(unitReport);
  const { expected = 0, unexpected = 0, flaky = 0 } = read(journeyReport).stats ?? {};
  rmSync(results, { recursive: true, force: true });
  // A step that breaks off without a failed test, such as the lint, is a failure too.
  const failed = Math.max(numFailedTests + unexpected, code === 0 ? 0 : 1);
  console.log(`\n${numPassedTests + expected + flaky} passed, ${failed} failed`);
});

setUp();
const browser = await findBrowser();
const bundle = { env: { ...process.env, ...developmentEnv, CI: '1' } };

run('Formatting and lint', 'npm', ['run', '--silent', 'lint']);
run('Types', 'npx', ['tsc', '--noEmit']);
run('Unit tests', 'npx', ['jest', '--json', `--outputFile=${unitReport}`]);
run('Android settings', process.execPath, ['tools/checkAndroid.mjs']);
run(
  'Android bundle',
  'npx',
  ['expo', 'export', '-p', 'android', '--output-dir', 'dist/android'],
  bundle,
);
run(
  'Browser bundle',
  'npx',
  ['expo', 'export', '-p', 'web', '--dev', '--output-dir', 'dist/web'],
  bundle,
);
run('Browser journeys', 'npx', ['playwright', 'test'], {
  env: { ...process.env, MURN_BROWSER: browser, MURN_E2E_REPORT: journeyReport },
});
