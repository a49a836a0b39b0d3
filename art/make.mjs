/*
 * Redraws the pictures in assets whose recipe or drawing code has changed since the last run, and
 * deletes those that have left the table. The main thread compares digests with the JSON record,
 * draws the poses first because pictures are made from them, then the stale pictures. Each worker
 * loads this same module, takes the other branch at the end and sends every finished job back,
 * which is its request for the next.
 */
import { createHash } from 'node:crypto';
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { availableParallelism } from 'node:os';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { isMainThread, parentPort, Worker } from 'node:worker_threads';
import sharp from 'sharp';
import { drawPose, makePicture, POSES } from './draw/picture.mjs';
import { pictures } from './pictures.mjs';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const assets = join(root, 'assets');
const record = join(root, '.cache', 'pictures.json');

const digest = (text) => createHash('sha256').update(text).digest('hex').slice(0, 16);

async function make({ pose, file, poses }) {
  const path = pose ? join(poses, `${pose}.png`) : join(assets, file);
  const picture = pose ? await drawPose(pose) : await makePicture(file, pictures[file], poses);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, picture);
}

// Hands the jobs to as many threads as the machine has, one job at a time each.
async function share(jobs, done) {
  const waiting = [...jobs];
  const crew = Math.min(availableParallelism(), waiting.length);
  await Promise.all(
    Array.from(
      { length: crew },
      () =>
        new Promise((finish, fail) => {
          const worker = new Worker(fileURLToPath(import.meta.url));
          const next = (last) => {
            if (last) done(last);
            // Only the main thread touches this list, so workers cannot take the same job twice.
            const job = waiting.shift();
            if (job) worker.postMessage(job);
            else worker.terminate().then(finish);
          };
          worker.on('message', next);
          worker.on('error', fail);
          next();
        }),
    ),
  );
}

function readRecord() {
  try {
    return JSON.parse(readFileSync(record, 'utf8'));
  } catch {
    // With no readable record every picture counts as stale, and no old file is deleted, since the
    // names to delete come from the record.
    return {};
  }
}

async function main() {
  const started = Date.now();
  const drawing = join(root, 'art', 'draw');
  // An edit to any drawing source changes this digest, and through it every picture's digest and
  // the pose folder. Sorting keeps it independent of directory order.
  const hand = digest(
    readdirSync(drawing)
      .sort()
      .map((name) => readFileSync(join(drawing, name), 'utf8'))
      .join(),
  );
  const poses = join(root, '.cache', 'poses', hand);
  const made = readRecord();
  const wanted = Object.fromEntries(
    Object.entries(pictures).map(([file, recipe]) => [file, digest(hand + JSON.stringify(recipe))]),
  );
  for (const file of Object.keys(made)) {
    if (!(file in wanted)) rmSync(join(assets, file), { force: true });
  }
  const stale = Object.keys(wanted).filter(
    (file) => made[file] !== wanted[file] || !existsSync(join(assets, file)),
  );
  if (stale.length === 0) {
    console.log('Pictures are up to date.');
    return;
  }
  console.log(`Making ${stale.length} pictures…`);
  if (!existsSync(poses)) {
    // Poses go to a folder of this process's own and are renamed once complete, so a run that
    // stops halfway leaves nothing that passes the check above.
    const part = `${poses}.${process.pid}`;
    await share(
      Object.keys(POSES).map((pose) => ({ pose, poses: part })),
      () => {},
    );
    // Another run may have been quicker.
    if (existsSync(poses)) rmSync(part, { recursive: true });
    else renameSync(part, poses);
  }
  const current = Object.fromEntries(
    Object.entries(made).filter(([file, hash]) => wanted[file] === hash),
  );
  try {
    await share(
      stale.map((file) => ({ file, poses })),
      ({ file }) => {
        current[file] = wanted[file];
      },
    );
  } finally {
    // Written even after a failure, so the pictures already finished are not made again.
    writeFileSync(record, `${JSON.stringify(current, null, 1)}\n`);
  }
  console.log(`Made ${stale.length} pictures in ${((Date.now() - started) / 1000).toFixed(1)} s.`);
}

if (isMainThread) {
  await main();
} else {
  // The main thread already starts up to one worker per core.
  sharp.concurrency(1);
  parentPort.on('message', async (job) => {
    await make(job);
    parentPort.postMessage(job);
  });
}
