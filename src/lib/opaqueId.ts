const MAX_LENGTH = 256;

/** An id that another system made up: kept and sent back as it stands, never read. */
export function isOpaqueId(value: unknown): value is string {
  return (
    typeof value === 'string' &&
    value.length > 0 &&
    value.length <= MAX_LENGTH &&
    !hasControlCharacter(value)
  );
}

export function hasControlCharacter(text: string): boolean {
  for (let at = 0; at < text.length; at++) {
    const unit = text.charCodeAt(at);
    if (unit < 32 || unit === 127) return true;
  }
  return false;
}
