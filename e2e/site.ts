/*
 * Serves a folder of static files over HTTP on a port that the system picks. A request whose path
 * names a file gets that file, and the rest get index.html. The caller receives the address once
 * the server listens, and a function that shuts it down.
 */
import { createReadStream, existsSync, statSync } from 'node:fs';
import { createServer } from 'node:http';
import { extname, join, normalize } from 'node:path';

/** Where the exported app looks for its server. */
export const SERVER_PORT = Number(process.env.EXPO_PUBLIC_SERVER_PORT ?? 8080);

const TYPES: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.css': 'text/css',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.ico': 'image/x-icon',
};

/** Serves the exported app; every address that is no file is a screen of it. */
export async function serveSite(folder: string, host: string) {
  const server = createServer((request, response) => {
    const path = decodeURIComponent(new URL(request.url ?? '/', 'http://site').pathname);
    const named = join(folder, normalize(path));
    const file = existsSync(named) && statSync(named).isFile() ? named : join(folder, 'index.html');
    response.setHeader('Content-Type', TYPES[extname(file)] ?? 'application/octet-stream');
    // The page that stands in for a missing file must not be kept by the browser under that
    // address.
    if (file !== named) response.setHeader('Cache-Control', 'no-store');
    createReadStream(file).pipe(response);
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(0, host, resolve);
  });
  const address = server.address();
  if (typeof address !== 'object' || !address) throw new Error('The site has no address.');
  return {
    url: `http://${host}:${address.port}`,
    close: () =>
      new Promise<void>((resolve) => {
        server.close(() => resolve());
        // Connections kept open would hold back the callback of close, so they are cut here.
        server.closeAllConnections();
      }),
  };
}
