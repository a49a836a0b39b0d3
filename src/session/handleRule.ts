/**
 * Handles are checked trimmed and lowercased, so ' Ana_1 ' passes.
 */
export const HANDLE_FORMAT_HINT = 'Use 3–20 letters, numbers or underscores.';

export const isValidHandleFormat = (text: string): boolean =>
  /^[a-z0-9_]{3,20}$/.test(text.trim().toLowerCase());
