/**
 * Fetches the local URI and returns the response's bytes unchanged.
 */
export async function readPicture(localUri: string): Promise<Uint8Array<ArrayBuffer>> {
  const picture = await fetch(localUri);
  return new Uint8Array(await picture.arrayBuffer());
}
