import { must } from './fields';

// Read by hand: the phone's own URL object leaves out user names and more.
const BARE_ORIGIN =
  /^(https?):\/\/([a-z0-9](?:[a-z0-9._-]*[a-z0-9])?|\[[0-9a-f:.]+\])(?::([0-9]{1,5}))?\/?$/;
const DEFAULT_PORTS: Record<string, number> = { https: 443, http: 80 };

export function normalizeOrigin(address: string): string {
  const [, scheme = '', host, digits] = BARE_ORIGIN.exec(String(address).toLowerCase()) ?? [];
  must(host !== undefined);
  if (digits === undefined) return `${scheme}://${host}`;
  const port = Number(digits);
  must(port <= 65535);
  return port === DEFAULT_PORTS[scheme] ? `${scheme}://${host}` : `${scheme}://${host}:${port}`;
}
