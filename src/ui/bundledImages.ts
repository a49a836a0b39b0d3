/*
 * Keeps decoded copies of built-in pictures so that views can share them. A caller takes a hold,
 * then asks `copyOf` for a copy; the first request starts the decode and gets null, and requests
 * after it has finished get the copy. Copies last until the final hold is released.
 */
import { Asset } from 'expo-asset';
import { Image, type ImageLoadOptions, type ImageRef } from 'expo-image';

const COPY_LIMIT = 144;

export type PictureFacts = Pick<Asset, 'type' | 'width' | 'height'>;
type LookUp = (picture: number) => PictureFacts;

const lookUpAsset: LookUp = (picture) => Asset.fromModule(picture);

function factsOf(picture: number, lookUp: LookUp): PictureFacts | null {
  // A lookup that throws becomes null, so the picture is refused a copy instead of breaking the
  // render that asked.
  try {
    return lookUp(picture);
  } catch {
    return null;
  }
}

/** How a built-in picture is decoded into a copy; null when it can have none. */
export function copyOptions(
  picture: number,
  tinted: boolean,
  lookUp: LookUp = lookUpAsset,
): ImageLoadOptions | null {
  const facts = factsOf(picture, lookUp);
  if (!facts) return null;
  if (facts.type.toLowerCase() !== 'svg') {
    // Empty options set no bound, so an untinted raster picture is decoded at its full size.
    return tinted ? { maxWidth: COPY_LIMIT, maxHeight: COPY_LIMIT } : {};
  }
  const width = facts.width ?? 0;
  const height = facts.height ?? 0;
  if (tinted || !(width > 0 && height > 0)) return null;
  // Fits the longer side to the limit, up or down: 300 by 100 becomes 144 by 48. The check above
  // rules out a division by zero.
  const scale = COPY_LIMIT / Math.max(width, height);
  return {
    maxWidth: Math.max(1, Math.round(width * scale)),
    maxHeight: Math.max(1, Math.round(height * scale)),
  };
}

interface Tools {
  lookUp: LookUp;
  decode: (picture: number, options: ImageLoadOptions) => Promise<ImageRef>;
}

export function createBundledImages({ lookUp, decode }: Tools) {
  // Keyed by picture number, with a suffix for tinted copies, as the two are decoded with
  // different options.
  const copies = new Map<string, ImageRef>();
  const loading = new Set<string>();
  // Pictures that can have no copy; unlike a failed decode, they are not tried again.
  const refused = new Set<string>();
  let holders = 0;

  async function load(key: string, picture: number, options: ImageLoadOptions) {
    loading.add(key);
    try {
      const copy = await decode(picture, options);
      // The last holder may have left during the decode; a copy stored then would stay with nobody
      // to release it.
      if (holders > 0) copies.set(key, copy);
    } catch {
      // The view keeps drawing its source, and a later one may try again.
    } finally {
      loading.delete(key);
    }
  }

  return {
    hold() {
      // Each hold has its own flag, so that releasing it twice lowers the count once.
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
        const options = copyOptions(source, tinted, lookUp);
        if (options) void load(key, source, options);
        else refused.add(key);
      }
      return null;
    },
  };
}

const bundledImages = createBundledImages({
  lookUp: lookUpAsset,
  decode: (picture, options) => Image.loadAsync(picture, options),
});

// While anything holds them, built-in pictures are drawn from copies decoded once and shared.
export const holdBundledImages = bundledImages.hold;
/**
 * Both functions work detached from their object because they use the closure's variables, not
 * `this`.
 */
export const bundledCopy = bundledImages.copyOf;
