/** The system draws its own alerts here; only the browser needs a host for them. */
export function DialogHost() {
  return null;
}
