import { createServer } from 'node:net';

/** Each way to take a port, because a program may hold it on one of them alone. */
const HOSTS = ['127.0.0.1', '::1', '0.0.0.0', '::'];

const isTaken = (port, host) =>
  new Promise((resolve) => {
    const server = createServer();
    // A machine without IPv6 fails in other ways.
    server.once('error', ({ code }) => resolve(code === 'EADDRINUSE'));
    server.listen({ port, host }, () => server.close(() => resolve(false)));
  });

const CLAIMS_FROM = 20_000;

/** Whoever chose a port holds another far above it: the chosen one is used only seconds later. */
const isClaimed = (port) =>
  new Promise((resolve) => {
    const claim = createServer().unref();
    claim.once('error', () => resolve(true));
    claim.listen(CLAIMS_FROM + port, '127.0.0.1', () => resolve(false));
  });

/** Nobody else who asks gets the same one, however soon after. */
export async function freePort(first) {
  for (let port = first; ; port += 1) {
    let free = true;
    for (const host of HOSTS) free &&= !(await isTaken(port, host));
    if (free && !(await isClaimed(port))) return port;
  }
}

/** For what is built and run from here on: `npm start` may hold the usual port meanwhile. */
export async function chooseServerPort() {
  process.env.EXPO_PUBLIC_SERVER_PORT = `${await freePort(8080)}`;
}
