/*
 * Reads the sign-in kit's built source and checks that the bundled chains export each name it
 * imports from viem/chains.
 */
import { readFileSync } from 'node:fs';
import * as bundled from 'viem/tempo/chains';

test('the bundle has every chain that the sign-in kit names', () => {
  const kit = readFileSync('node_modules/@privy-io/js-sdk-core/dist/esm/index.mjs', 'utf8');
  const [, imported = ''] = kit.match(/import\{([^}]*)\}from"viem\/chains"/) ?? [];
  // An entry such as "base as x" counts as "base", the exported name.
  const names = imported.split(',').map((name) => name.split(' as ')[0]);
  expect(Object.keys(bundled)).toEqual(expect.arrayContaining(names));
});
