import { spawnSync } from 'node:child_process';
import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { findBrowser } from './browser.mjs';
import { developmentEnv } from './settings.mjs';
import { root, run, setUp } from './setup.mjs';

setUp();
const browser = await findBrowser();

function bundle(title, folder, platform, output) {
  const dev = platform === 'web' ? ['--dev'] : [];
  run(title, 'npx', ['expo', 'export', '-p', platform, ...dev, '--output-dir', output], {
    cwd: folder,
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, ...developmentEnv, CI: '1' },
  });
}

function codeSize(folder) {
  return readdirSync(folder, { recursive: true })
    .filter((name) => name.endsWith('.hbc'))
    .reduce((sum, name) => sum + statSync(join(folder, name)).size, 0);
}

const built = join(root, 'dist', 'bench');
const empty = join(root, 'bench', 'empty');
for (const platform of ['web', 'android']) {
  bundle(`Murn for ${platform}`, root, platform, join(built, `murn-${platform}`));
  bundle(`An empty app for ${platform}`, empty, platform, join(built, `empty-${platform}`));
}

const size = codeSize(join(built, 'murn-android')) / codeSize(join(built, 'empty-android'));
console.log('\n▸ Ratios');
console.log(`${size.toFixed(2)}  size of the Android code, against an empty app`);
const { status } = spawnSync('npx', ['tsx', 'bench/main.ts', built, browser], {
  cwd: root,
  stdio: 'inherit',
});
process.exitCode = status ?? 1;
