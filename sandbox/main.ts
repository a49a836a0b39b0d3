import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { DEMO_EMAIL, LEGACY_EMAIL } from './accounts/seed';
import { SIGN_IN_CODE } from './accounts/signIn';
import { startSandbox } from './server';

const DATA_FOLDER = join(__dirname, '.data');

async function main() {
  const port = Number(process.env.SANDBOX_PORT ?? 8080);
  if (process.argv.includes('--reset')) {
    const running = await fetch(`http://127.0.0.1:${port}/sandbox/reset`, { method: 'POST' }).catch(
      () => null,
    );
    if (!running?.ok) rmSync(DATA_FOLDER, { recursive: true, force: true });
    console.log('The sandbox starts afresh.');
    return;
  }
  const server = await startSandbox({
    port,
    host: process.env.SANDBOX_HOST ?? '0.0.0.0',
    dataFile: join(DATA_FOLDER, 'world.json'),
  });
  console.log(`Sandbox server: ${server.url}`);
  console.log(`Sign in as ${DEMO_EMAIL}, ${LEGACY_EMAIL} or any new address; code ${SIGN_IN_CODE}`);
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.once(signal, () => void server.close().then(() => process.exit(0)));
  }
}

main().catch((error) => {
  console.error(error instanceof Error ? error.message : error);
  process.exit(1);
});
