/*
 * Holds the whole state of the sandbox in one `world` object and saves it as JSON when a data file
 * is given. Code changes `world` in place and then calls `changed`, which plans a save. At the
 * start the saved world is read back, or a fresh one is seeded. Uploads are kept apart, as files
 * in a folder beside the data file.
 */
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { isRecord, parseJson } from '../src/lib/record';
import { freshWorld, type World } from './world';

export type Publish = (topic: string, data: unknown) => void;

export type Sandbox = {
  /** The sandbox's own clock in epoch ms, which tests can shift. */
  now(): number;
  shiftClock(ms: number): void;
  random(): number;
  world: World;
  /** Call after every change of `world`: it is saved soon after. */
  changed(): void;
  publish: Publish;
  /** Runs until the sandbox closes. */
  every(ms: number, work: () => void): void;
  uploads: Uploads;
  reset(): void;
  close(): void;
};

export type Upload = { type: string; bytes: Buffer };
type Uploads = { put(name: string, upload: Upload): void; get(name: string): Upload | null };

export type SandboxOptions = {
  dataFile: string | null;
  now?: () => number;
  random?: () => number;
  seed?: (sandbox: Sandbox) => void;
};

const SAVE_DELAY_MS = 200;

export function createSandbox({
  dataFile,
  now = Date.now,
  random = Math.random,
  seed = () => {},
}: SandboxOptions): Sandbox {
  const timers = new Set<NodeJS.Timeout>();
  const uploads = createUploads(dataFile === null ? null : join(dirname(dataFile), 'uploads'));
  // Null means that no save is pending.
  let saving: NodeJS.Timeout | null = null;

  const save = () => {
    if (saving) clearTimeout(saving);
    saving = null;
    if (dataFile === null) return;
    mkdirSync(dirname(dataFile), { recursive: true });
    // Written beside the old file and then renamed over it, so a crash halfway through writing
    // leaves the last whole save in place.
    writeFileSync(`${dataFile}.new`, JSON.stringify(sandbox.world));
    renameSync(`${dataFile}.new`, dataFile);
  };

  const sandbox: Sandbox = {
    // The shift is part of `world`, so it outlives a restart and is dropped by a reset.
    now: () => now() + sandbox.world.clockShiftMs,
    shiftClock: (ms) => {
      sandbox.world.clockShiftMs += ms;
      sandbox.changed();
    },
    random,
    world: freshWorld(),
    changed: () => {
      // The first change starts the timer and later ones ride along: changes at 0, 50 and 150 ms
      // give one save at 200 ms that holds all three. Steady changes can't put it off.
      if (dataFile !== null) saving ??= setTimeout(save, SAVE_DELAY_MS);
    },
    publish: () => {},
    every: (ms, work) => {
      timers.add(setInterval(work, ms));
    },
    uploads,
    reset: () => {
      // `world` becomes another object here, so code that holds on to the old one would change
      // what is no longer saved.
      sandbox.world = freshWorld();
      uploads.clear();
      seed(sandbox);
      sandbox.changed();
    },
    close: () => {
      for (const timer of timers) clearInterval(timer);
      timers.clear();
      // Writes a pending change at once instead of losing it with the timer.
      if (saving) save();
    },
  };

  const saved = dataFile === null ? null : readWorld(dataFile);
  if (saved) sandbox.world = saved;
  else sandbox.reset();
  return sandbox;
}

/** The saved world; what an older version of the sandbox didn't know yet begins afresh. */
function readWorld(file: string): World | null {
  if (!existsSync(file)) return null;
  const saved = parseJson(readFileSync(file, 'utf8'));
  if (!isRecord(saved)) {
    console.error(`${file} can't be read: the sandbox starts afresh.`);
    return null;
  }
  const world = freshWorld();
  // Saved fields win over fresh ones, one level deep: fresh `{ a: 0, b: 0 }` with saved `{ a: 5 }`
  // gives `{ a: 5, b: 0 }`. Areas that the fresh world doesn't have are left out.
  for (const [area, slice] of Object.entries(world)) {
    const known = saved[area];
    Object.assign(world, {
      [area]: isRecord(slice) && isRecord(known) ? { ...slice, ...known } : (known ?? slice),
    });
  }
  return world;
}

function createUploads(folder: string | null) {
  const held = new Map<string, Upload>();
  const fileOf = (name: string) => (folder === null ? null : join(folder, name));
  return {
    put(name: string, upload: Upload) {
      held.set(name, upload);
      const file = fileOf(name);
      if (folder === null || file === null) return;
      mkdirSync(folder, { recursive: true });
      writeFileSync(file, upload.bytes);
      writeFileSync(`${file}.type`, upload.type);
    },
    get(name: string): Upload | null {
      const known = held.get(name);
      const file = fileOf(name);
      // Memory answers first. After a restart it is empty, and the file is read once and then
      // held.
      if (known || file === null) return known ?? null;
      try {
        const upload = { type: readFileSync(`${file}.type`, 'utf8'), bytes: readFileSync(file) };
        held.set(name, upload);
        return upload;
      } catch {
        return null;
      }
    },
    clear() {
      held.clear();
      if (folder !== null) rmSync(folder, { recursive: true, force: true });
    },
  };
}
