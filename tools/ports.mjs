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

export async function freePort(first, reserved) {
  for (let port = first; ; port += 1) {
    let free = port !== reserved;
    for (const host of HOSTS) free &&= !(await isTaken(port, host));
    if (free) return port;
  }
}

/** For what is built and run from here on: `npm start` may hold the usual port meanwhile. */
export async function chooseServerPort() {
  process.env.EXPO_PUBLIC_SERVER_PORT = `${await freePort(8080)}`;
}
