/*
 * Gives the other tools the project's root, a way to run a command that must succeed, and the
 * preparation of a checkout. `setUp` checks the Node version first, then installs packages if the
 * lock file has changed, and then makes the pictures.
 */
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));
const OLDEST_NODE = '20.18';

/** Runs a command with its output in view; a failure ends everything with one clear line. */
export function run(title, command, args, options = {}) {
  console.log(`\n▸ ${title}`);
  // The caller's options come last and can replace the folder or the output. A command that can't
  // start or is killed by a signal has the status null, which counts as failure.
  const { status, error } = spawnSync(command, args, { cwd: root, stdio: 'inherit', ...options });
  if (status === 0) return;
  console.error(`\n✗ ${title} failed${error ? `: ${error.message}` : ''}.`);
  process.exit(1);
}

function installPackages() {
  const wanted = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex');
  const mark = join(root, 'node_modules', '.murn-installed');
  // The mark holds the hash of the lock file that was last installed. It is written only after
  // `npm ci` has succeeded, so an install that broke off is done again.
  if (existsSync(mark) && readFileSync(mark, 'utf8') === wanted) return;
  run('Installing packages', 'npm', ['ci', '--no-audit', '--no-fund']);
  mkdirSync(dirname(mark), { recursive: true });
  writeFileSync(mark, wanted);
}

/** What a fresh checkout lacks: packages and the built-in pictures. */
export function setUp() {
  // Numeric comparison puts 20.9.0 before 20.18; as plain text it would come after.
  if (process.versions.node.localeCompare(OLDEST_NODE, 'en', { numeric: true }) < 0) {
    console.error(`✗ Murn needs Node.js ${OLDEST_NODE} or later.`);
    process.exit(1);
  }
  installPackages();
  run('Built-in pictures', process.execPath, ['art/make.mjs']);
}
