/*
 * Builds this app and an empty one for web and Android, then hands the builds and a browser to the
 * benchmark, so the app's figures can be set against a bare one. Setup, browser and port come
 * first.
 */
import { spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { findBrowser } from './browser.mjs';
import { chooseServerPort } from './ports.mjs';
import { developmentEnv } from './settings.mjs';
import { root, run, setUp } from './setup.mjs';

setUp();
const browser = await findBrowser();
await chooseServerPort();

function bundle(title, folder, platform, output) {
  const dev = platform === 'web' ? ['--dev'] : [];
  run(title, 'npx', ['expo', 'export', '-p', platform, ...dev, '--output-dir', output], {
    cwd: folder,
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, ...developmentEnv, CI: '1' },
  });
}

const built = join(root, 'dist', 'bench');
const empty = join(root, 'bench', 'empty');
for (const platform of ['web', 'android']) {
  bundle(`Murn for ${platform}`, root, platform, join(built, `murn-${platform}`));
  bundle(`An empty app for ${platform}`, empty, platform, join(built, `empty-${platform}`));
}

console.log('\n▸ Figures');
const { status } = spawnSync('npx', ['tsx', 'bench/main.ts', built, browser], {
  cwd: root,
  stdio: 'inherit',
});
// The status is null if the process was ended by a signal or never started; that counts as
// failure.
process.exitCode = status ?? 1;
