/** An identifier as a secure-store key part: six hex digits per code point, whatever it holds. */
export function userIdHex(id: string): string {
  return Array.from(id, (char) => (char.codePointAt(0) ?? 0).toString(16).padStart(6, '0')).join(
    '',
  );
}
