/*
 * Runs the benchmarks one after another, prints each figure beside its limit, and makes the
 * process fail if one is over.
 */
import { join } from 'node:path';
import { buySheetBench } from './buySheet';
import { codeSizeBench } from './codeSize';
import { feedBench } from './feed';
import { firstScreenBench } from './firstScreen';
import { historyBench } from './history';
import { insightsBench } from './insights';

async function main() {
  const [built = join('dist', 'bench'), browser = 'chromium'] = process.argv.slice(2);
  const results = [
    codeSizeBench(built),
    ...(await firstScreenBench(built, browser)),
    ...(await buySheetBench(built, browser)),
    feedBench(),
    historyBench(),
    insightsBench(),
  ];
  for (const { name, value, limit } of results) {
    // Negated so that NaN, for which the comparison is false, counts as over.
    const over = !(value <= limit);
    const figure = Number.isInteger(value) ? String(value) : value.toFixed(2);
    console.log(`${figure}  ${name} (${over ? 'OVER the limit of' : 'at most'} ${limit})`);
    // Setting the code without exiting lets the remaining figures be printed.
    if (over) process.exitCode = 1;
  }
}

main().catch((error) => {
  console.error(error);
  process.exit(1);
});
