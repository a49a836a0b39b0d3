/**
 * Something that a person makes, such as a comment, until it is there or given up. Tried again, the
 * same draft makes nothing twice; another one, even in the same words, is made anew.
 */
export type Draft = { readonly key: string };

export const newDraft = (): Draft => ({
  // No secret: it only tells one person's drafts apart.
  key: `make-${Date.now().toString(36)}-${Math.random().toString(36).slice(2)}`,
});
