import {
  AssetField,
  getPermissionsAsync,
  MediaType,
  Query,
  requestPermissionsAsync,
} from 'expo-media-library';

/** Addresses of the device's newest photos; null while the user doesn't allow it. */
export async function recentPhotos(count: number, { ask }: { ask: boolean }) {
  const { granted } = await (ask ? requestPermissionsAsync : getPermissionsAsync)(false, ['photo']);
  if (!granted) return null;
  const assets = await new Query()
    .eq(AssetField.MEDIA_TYPE, MediaType.IMAGE)
    .orderBy({ key: AssetField.CREATION_TIME, ascending: false })
    .limit(count)
    .exe();
  const found = await Promise.allSettled(assets.map((asset) => asset.getUri()));
  // One that was deleted meanwhile has no address any more.
  return found.flatMap((photo) => (photo.status === 'fulfilled' ? [photo.value] : []));
}
