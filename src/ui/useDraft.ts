import { useState } from 'react';
import { sameValue } from '../lib/sameValue';
import { type Draft, newDraft } from '../server/draft';

/** The draft that a form holds: a new one with every change of its content, and with the form. */
export function useDraft(content: unknown): Draft {
  const [held, hold] = useState(() => ({ content, draft: newDraft() }));
  if (sameValue(held.content, content)) return held.draft;
  const next = { content, draft: newDraft() };
  hold(next);
  return next.draft;
}
