import { spawn } from 'node:child_process';
import { developmentEnv } from './settings.mjs';
import { root, setUp } from './setup.mjs';

const SANDBOX = 'http://localhost:8080';
const APP = 'http://localhost:8081';

setUp();

const children = [];
function stop(code) {
  // Each command starts others of its own: the whole group goes.
  for (const { pid } of children) {
    try {
      process.kill(-pid);
    } catch {
      // It has ended already.
    }
  }
  process.exit(code);
}
function launch(name, command, args, output = 'inherit') {
  const child = spawn(command, args, {
    cwd: root,
    env: { ...process.env, ...developmentEnv },
    stdio: ['ignore', output, 'inherit'],
    detached: true,
  });
  child.on('exit', (code) => {
    console.error(`\n✗ ${name} ended${code ? ` with code ${code}` : ''}.`);
    stop(1);
  });
  children.push(child);
}

async function answers(url) {
  return fetch(url).then(
    () => true,
    () => false,
  );
}
async function until(url) {
  while (!(await answers(url))) await new Promise((resolve) => setTimeout(resolve, 300));
}

process.on('SIGINT', () => stop(0));
process.on('SIGTERM', () => stop(0));

for (const url of [SANDBOX, APP]) {
  if (await answers(url)) {
    console.error(`✗ Something already answers at ${url}. Stop it, then start Murn again.`);
    process.exit(1);
  }
}
launch('The sandbox server', 'npx', ['tsx', 'sandbox/main.ts'], 'ignore');
launch('The app', 'npx', ['expo', 'start', '--web', '--port', '8081']);
await Promise.all([until(SANDBOX), until(APP)]);
console.log(`
  Murn is up: open ${APP}

  Sign in with e-mail demo@murn.test and the code 424242.
  Any other address makes a new account. Stop with Ctrl+C.
`);
