/*
 * Sums the bytes of the Hermes bytecode files (.hbc) at any depth, and gives the app's total as a
 * multiple of an empty app's.
 */
import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';

const codeSize = (folder: string): number =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith('.hbc'))
    .reduce((sum, name) => sum + statSync(join(folder, name)).size, 0);

export const codeSizeBench = (built: string) => ({
  name: 'size of the Android code, against an empty app',
  value: codeSize(join(built, 'murn-android')) / codeSize(join(built, 'empty-android')),
  limit: 8,
});
