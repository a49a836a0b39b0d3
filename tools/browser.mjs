/*
 * Finds a browser that can be started, and installs one if need be. Each source is tried only
 * after the one before it gave nothing, and PATH is searched again after the Debian install.
 */
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { run } from './setup.mjs';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/**
 * Earlier folders win over earlier names. Asking for the version weeds out files that exist but
 * don't run.
 */
function onPath() {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return folders
    .flatMap((folder) => NAMES.map((name) => join(folder, name)))
    .find((file) => existsSync(file) && spawnSync(file, ['--version']).status === 0);
}

/**
 * Needs root and apt-get; otherwise, or if a step fails, it just returns and the next source gets
 * its turn.
 */
function installDebian() {
  if (process.getuid?.() !== 0 || spawnSync('apt-get', ['--version']).status !== 0) return;
  console.log('\n▸ Installing Chromium');
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  for (const args of [['update'], ['install', '-y', 'chromium']]) {
    const { status } = spawnSync('apt-get', ['-qq', ...args], { stdio: 'inherit', env });
    if (status !== 0) return;
  }
}

/** The browser for the journeys: a named one, one on PATH, Debian's, else Playwright's own. */
export async function findBrowser() {
  const named = process.env.MURN_BROWSER;
  if (named) {
    if (existsSync(named)) return named;
    console.error(`✗ MURN_BROWSER names no file: ${named}`);
    process.exit(1);
  }
  const found = onPath();
  if (found) return found;
  installDebian();
  const installed = onPath();
  if (installed) return installed;
  run('Installing a browser', 'npx', ['playwright-core', 'install', 'chromium']);
  const { chromium } = await import('playwright-core');
  return chromium.executablePath();
}
