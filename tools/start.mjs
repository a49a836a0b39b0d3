/*
 * Prepares the checkout, picks two ports, and runs the sandbox server and the web app side by side
 * until it is stopped. The address is printed once both answer. The two live and die together:
 * when either ends, `stop` takes down the other and exits with code 1.
 */
import { spawn } from 'node:child_process';
import { freePort } from './ports.mjs';
import { developmentEnv } from './settings.mjs';
import { root, setUp } from './setup.mjs';

setUp();

const appPort = await freePort(8081);
/**
 * If 8080 is taken, the search comes to 8081, finds it claimed by the call above and goes on to
 * 8082, so the two never share a port.
 */
const serverPort = await freePort(8080);
const SANDBOX = `http://localhost:${serverPort}`;
const APP = `http://localhost:${appPort}`;

const children = [];
function stop(code) {
  // Each command starts others of its own: the whole group goes.
  for (const { pid } of children) {
    try {
      // A negative number signals a whole process group. That works because `detached` makes each
      // child the leader of its own.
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
    env: {
      ...process.env,
      ...developmentEnv,
      SANDBOX_PORT: serverPort,
      EXPO_PUBLIC_SERVER_PORT: serverPort,
    },
    stdio: ['ignore', output, 'inherit'],
    detached: true,
  });
  child.on('exit', (code) => {
    console.error(`\n✗ ${name} ended${code ? ` with code ${code}` : ''}.`);
    stop(1);
  });
  children.push(child);
}

/**
 * An error page counts as an answer too; only a failed request gives false.
 */
async function answers(url) {
  return fetch(url).then(
    () => true,
    () => false,
  );
}
async function until(url) {
  // There is no time limit here: if a child ends before it answers, its exit handler ends the wait
  // along with the process.
  while (!(await answers(url))) await new Promise((resolve) => setTimeout(resolve, 300));
}

process.on('SIGINT', () => stop(0));
process.on('SIGTERM', () => stop(0));

launch('The sandbox server', 'npx', ['tsx', 'sandbox/main.ts'], 'ignore');
launch('The app', 'npx', ['expo', 'start', '--web', '--port', `${appPort}`]);
await Promise.all([until(SANDBOX), until(APP)]);
console.log(`
  Murn is up: open ${APP}

  Sign in with e-mail demo@murn.test and the code 424242.
  Any other address makes a new account. Stop with Ctrl+C.
`);
