/*
 * Checks two things about the source tree: that imports between the folders of `src` lead only to
 * a lower floor, and that no two script files have names differing in case alone. Both passes read
 * the files as text and gather their findings first, so one run lists them all before it sets exit
 * code 1.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { root } from './setup.mjs';

/** A room imports only from those before it; features stand side by side and never meet. */
const shared =
  'lib platform money server push session wallet live ui charts markets rounds people trading rewards moderation';
const features =
  'market-page trade-sheets portfolio funding withdraw home community social guilds profile stories onboarding';
/**
 * A shared room has a floor to itself, so the order of the words above is the rule: `lib` is 0 and
 * `ui` is 8. The features all get 16, and as equal floors don't count as lower, none may import
 * another.
 */
const floors = [
  ...shared.split(' ').map((room) => [room]),
  features.split(' '),
  ['shell'],
  ['routes'],
];
const floorOf = new Map(floors.flatMap((rooms, floor) => rooms.map((room) => [room, floor])));

/**
 * Only paths in single quotes that begin with a dot match, so packages are left out.
 */
const IMPORT = /\b(?:from|import|import\(|require\(|mock\()\s*'(\.[^']+)'/g;

const filesIn = (folder) =>
  readdirSync(join(root, folder), { recursive: true }).map((file) => join(folder, file));

const files = filesIn('src').filter((file) => /[\\/].*[\\/].*\.tsx?$/.test(file));
const fromBelow = files.flatMap((file) => {
  const own = file.split(/[\\/]/)[1];
  if (!floorOf.has(own)) return [`${file} is in a room that has no place in the order`];
  return [...readFileSync(join(root, file), 'utf8').matchAll(IMPORT)].flatMap(([, path]) => {
    const [folder, room] = join(dirname(file), path).split(/[\\/]/);
    // For a file in `wallet` (6), `../lib/x` passes as 0 < 6, and `../ui/Card` is reported as 8 <
    // 6 is false. A room without a floor gives undefined, which compares as false and is reported
    // too.
    const isAbove = room === own || floorOf.get(room) < floorOf.get(own);
    return folder !== 'src' || isAbove ? [] : [`${file} imports from ${room}/`];
  });
});

/** Most Macs find `Card.tsx` under the name `./card` too, and would import the one for the other. */
const spelling = new Map();
const alike = ['src', 'sandbox', 'e2e', 'bench', 'art', 'tools']
  .flatMap(filesIn)
  .flatMap((file) => {
    // `Card.tsx` and `Card.web.tsx` both become `Card` and so don't clash. Folders and other kinds
    // of file keep their name and drop out on the next line.
    const name = file.replace(/(\.web)?\.[cm]?[jt]sx?$/, '');
    if (name === file) return [];
    const first = spelling.get(name.toLowerCase()) ?? name;
    spelling.set(name.toLowerCase(), first);
    return first === name ? [] : [`${name} and ${first} differ only in upper and lower case`];
  });

const wrong = [...fromBelow, ...alike];
for (const line of wrong) console.error(`✗ ${line}`);
process.exitCode = wrong.length > 0 ? 1 : 0;
