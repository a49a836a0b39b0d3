import { platform } from 'node:os';
import { defineConfig } from '@playwright/test';

// Each worker has a loopback address of its own; only Linux answers on all of them.
const workers = platform() === 'linux' ? Number(process.env.MURN_E2E_WORKERS ?? 4) : 1;

export default defineConfig({
  testDir: './e2e',
  testMatch: '**/*.journey.ts',
  outputDir: './test-results',
  workers,
  fullyParallel: false,
  // A journey that needed its second chance is listed as flaky.
  retries: process.env.CI ? 1 : 0,
  // Only a failure takes this long; a busy machine must not look like one.
  timeout: 180_000,
  expect: { timeout: 30_000 },
  reporter: process.env.MURN_E2E_REPORT
    ? [['list'], ['json', { outputFile: process.env.MURN_E2E_REPORT }]]
    : [['list']],
  use: {
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    hasTouch: true,
    locale: 'en-US',
    screenshot: 'only-on-failure',
    trace: 'retain-on-failure',
    launchOptions: {
      executablePath: process.env.MURN_BROWSER,
      args: ['--disable-background-networking', '--disable-component-update', '--disable-sync'],
    },
  },
});
