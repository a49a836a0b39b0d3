import { Asset } from 'expo-asset';
import { Image, type ImageLoadOptions, type ImageRef } from 'expo-image';

const COPY_LIMIT = 144;

export type PictureFacts = Pick<Asset, 'type' | 'width' | 'height'>;

// How a built-in picture is decoded into a copy; null when it can have none.
export function copyOptions(picture: PictureFacts, tinted: boolean): ImageLoadOptions | null {
  if (picture.type.toLowerCase() !== 'svg') {
    return tinted ? { maxWidth: COPY_LIMIT, maxHeight: COPY_LIMIT } : {};
  }
  const width = picture.width ?? 0;
  const height = picture.height ?? 0;
  if (tinted || !(width > 0 && height > 0)) return null;
  const scale = COPY_LIMIT / Math.max(width, height);
  return {
    maxWidth: Math.max(1, Math.round(width * scale)),
    maxHeight: Math.max(1, Math.round(height * scale)),
  };
}

interface Tools {
  lookUp: (picture: number) => PictureFacts;
  decode: (picture: number, options: ImageLoadOptions) => Promise<ImageRef>;
}

export function createBundledImages({ lookUp, decode }: Tools) {
  const copies = new Map<string, ImageRef>();
  const loading = new Set<string>();
  const refused = new Set<string>();
  let holders = 0;

  function optionsFor(picture: number, tinted: boolean) {
    try {
      return copyOptions(lookUp(picture), tinted);
    } catch {
      return null;
    }
  }

  async function load(key: string, picture: number, options: ImageLoadOptions) {
    loading.add(key);
    try {
      const copy = await decode(picture, options);
      if (holders > 0) copies.set(key, copy);
    } catch {
      // The view keeps drawing its source, and a later one may try again.
    } finally {
      loading.delete(key);
    }
  }

  return {
    hold() {
      let held = true;
      holders += 1;
      return () => {
        if (!held) return;
        held = false;
        holders -= 1;
        if (holders === 0) copies.clear();
      };
    },
    copyOf(source: unknown, tinted: boolean): ImageRef | null {
      if (typeof source !== 'number') return null;
      const key = tinted ? `${source}:bitmap` : String(source);
      if (refused.has(key)) return null;
      const copy = copies.get(key);
      if (copy) return copy;
      if (holders > 0 && !loading.has(key)) {
        const options = optionsFor(source, tinted);
        if (options) void load(key, source, options);
        else refused.add(key);
      }
      return null;
    },
  };
}

const bundledImages = createBundledImages({
  lookUp: (picture) => Asset.fromModule(picture),
  decode: (picture, options) => Image.loadAsync(picture, options),
});

// While anything holds them, built-in pictures are drawn from copies decoded once and shared.
export const holdBundledImages = bundledImages.hold;
export const bundledCopy = bundledImages.copyOf;
