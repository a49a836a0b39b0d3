import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findBrowser } from './browser.mjs';
import { developmentEnv } from './settings.mjs';
import { run, setUp } from './setup.mjs';

setUp();
const browser = await findBrowser();

const results = mkdtempSync(join(tmpdir(), 'murn-test-'));
const unitReport = join(results, 'unit.json');
const journeyReport = join(results, 'journeys.json');
const counts = { passed: 0, failed: 0 };

function count(passed, failed) {
  counts.passed += passed;
  counts.failed += failed;
}
const read = (file) => {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    return {};
  }
};
process.on('exit', () => {
  const { numPassedTests = 0, numFailedTests = 0 } = read(unitReport);
  const { expected = 0, unexpected = 0, flaky = 0 } = read(journeyReport).stats ?? {};
  count(numPassedTests + expected + flaky, numFailedTests + unexpected);
  console.log(`\n${counts.passed} passed, ${counts.failed} failed`);
});

const bundle = { env: { ...process.env, ...developmentEnv, CI: '1' } };

run('Formatting and lint', 'npx', ['biome', 'check', '.']);
run('Types', 'npx', ['tsc', '--noEmit']);
run('Unit tests', 'npx', ['jest', '--json', `--outputFile=${unitReport}`]);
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
