import { join } from 'node:path';
import { feedBench } from './feed';
import { firstScreenBench } from './firstScreen';
import { historyBench } from './history';

type Result = { name: string; ratio: number; limit?: number };

async function main() {
  const [built = join('dist', 'bench'), browser = 'chromium'] = process.argv.slice(2);
  const results: Result[] = [await firstScreenBench(built, browser), feedBench(), historyBench()];
  for (const { name, ratio, limit } of results) {
    const over = limit !== undefined && ratio > limit;
    const bound =
      limit === undefined ? '' : ` (${over ? 'OVER the limit of' : 'at most'} ${limit})`;
    console.log(`${ratio.toFixed(2)}  ${name}${bound}`);
    if (over) process.exitCode = 1;
  }
}

main().catch((error) => {
  console.error(error);
  process.exit(1);
});
