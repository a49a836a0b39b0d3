import { documents } from '../platform/files';
import {
  onOutcomeColorsChange,
  rememberedOutcomeColors,
  restoreOutcomeColors,
} from './outcomeColors';

const FILE = 'outcome-colors.json';
const WRITE_AFTER_MS = 2_000;

let started = false;

/** Carries the outcome colours from one launch to the next; what fails here costs only a colour. */
export async function startOutcomeColorMemory(): Promise<void> {
  if (started) return;
  started = true;
  let restored = false;
  let writeQueued = false;

  onOutcomeColorsChange(() => {
    if (!restored || writeQueued) return;
    writeQueued = true;
    setTimeout(() => {
      writeQueued = false;
      documents.write(FILE, JSON.stringify(rememberedOutcomeColors())).catch(() => {});
    }, WRITE_AFTER_MS);
  });

  try {
    const text = await documents.read(FILE);
    if (text !== null) restoreOutcomeColors(JSON.parse(text));
  } catch {
    // The next write replaces an unreadable file.
  }
  restored = true;
}

void startOutcomeColorMemory();
