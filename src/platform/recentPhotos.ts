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
  return Promise.all(assets.map((asset) => asset.getUri()));
}
