/*
 * Starts the sandbox from the command line or, with --reset, makes its world start afresh. A note
 * in the data folder holds the process id and address of the running server. Both paths read it
 * first, so a second server isn't started on the same world and a reset goes through the live
 * server.
 */
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { isRecord, parseJson } from '../src/lib/record';
import { DEMO_EMAIL, LEGACY_EMAIL } from './accounts/seed';
import { SIGN_IN_CODE } from './accounts/signIn';
import { startSandbox } from './server';

const DATA_FOLDER = join(__dirname, '.data');
const RUNNING_FILE = join(DATA_FOLDER, 'running.json');

/** The address of the sandbox that has this folder's world in hand. */
async function runningAt(): Promise<string | null> {
  const noted = existsSync(RUNNING_FILE) ? parseJson(readFileSync(RUNNING_FILE, 'utf8')) : null;
  if (!isRecord(noted) || typeof noted.url !== 'string') return null;
  try {
    // Signal 0 only tests whether the process exists and throws if it doesn't. The id may since
    // belong to another program, so the address has to answer too; any HTTP status will do.
    process.kill(Number(noted.pid), 0);
    await fetch(noted.url);
    return noted.url;
  } catch {
    return null;
  }
}

async function main() {
  const running = await runningAt();
  if (process.argv.includes('--reset')) {
    if (!running) rmSync(DATA_FOLDER, { recursive: true, force: true });
    else if (!(await fetch(`${running}/sandbox/reset`, { method: 'POST' })).ok) {
      throw new Error(`The sandbox at ${running} didn't start afresh.`);
    }
    console.log('The sandbox starts afresh.');
    return;
  }
  if (running) throw new Error(`This sandbox already runs at ${running}. Stop it first.`);
  const server = await startSandbox({
    port: Number(process.env.SANDBOX_PORT ?? 8080),
    host: process.env.SANDBOX_HOST ?? '0.0.0.0',
    dataFile: join(DATA_FOLDER, 'world.json'),
  });
  mkdirSync(DATA_FOLDER, { recursive: true });
  // Written after the start, because the address is known only then.
  writeFileSync(RUNNING_FILE, JSON.stringify({ pid: process.pid, url: server.url }));
  console.log(`Sandbox server: ${server.url}`);
  console.log(`Sign in as ${DEMO_EMAIL}, ${LEGACY_EMAIL} or any new address; code ${SIGN_IN_CODE}`);
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    // Handles each signal once; a second Ctrl+C during a slow close ends the process at once.
    process.once(signal, async () => {
      await server.close();
      rmSync(RUNNING_FILE, { force: true });
      process.exit(0);
    });
  }
}

main().catch((error) => {
  console.error(error instanceof Error ? error.message : error);
  process.exit(1);
});
