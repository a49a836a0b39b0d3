/*
 * Checks the decoding options for each kind of picture, then the life of shared copies from first
 * hold to last release. `setUp` replaces lookup and decoding with stubs, so a test decides when
 * each decode ends and how.
 */
import type { ImageRef } from 'expo-image';
import { copyOptions, createBundledImages, type PictureFacts } from './bundledImages';

/**
 * An immediate runs after the pending promise callbacks, so `load` has stored its copy and cleared
 * its key by then.
 */
const settled = () => new Promise((resolve) => setImmediate(resolve));
const PNG: PictureFacts = { type: 'PNG', width: 512, height: 256 };
const ICON: PictureFacts = { type: 'svg', width: 24, height: 16 };

// The 24 by 16 icon is scaled by 144 / 24 = 6 to 144 by 96. At 600 by 1 the height would round to
// 0 and is raised to 1.
test.each<[string, PictureFacts, boolean, unknown]>([
  ['a raster picture at full size', PNG, false, {}],
  ['a tinted raster picture bounded', PNG, true, { maxWidth: 144, maxHeight: 144 }],
  [
    'a vector picture with its longer side at the limit',
    ICON,
    false,
    { maxWidth: 144, maxHeight: 96 },
  ],
  [
    'a very flat vector picture at least one pixel high',
    { ...ICON, width: 600, height: 1 },
    false,
    { maxWidth: 144, maxHeight: 1 },
  ],
  ['no tinted vector picture', ICON, true, null],
  ['no vector picture without a size', { ...ICON, height: null }, false, null],
])('decodes %s', (_, picture, tinted, options) => {
  expect(copyOptions(1, tinted, () => picture)).toEqual(options);
});

function setUp() {
  const decodes: { picture: number; finish: () => void; fail: () => void }[] = [];
  const images = createBundledImages({
    lookUp: (picture) => {
      if (picture === 404) throw new Error('unknown picture');
      return PNG;
    },
    decode: (picture) =>
      new Promise<ImageRef>((resolve, reject) => {
        const copy = { picture } as unknown as ImageRef;
        decodes.push({ picture, finish: () => resolve(copy), fail: () => reject(new Error('no')) });
      }),
  });
  return { images, decodes };
}

test('copies are decoded once, only while held, and shared until the last release', async () => {
  const { images, decodes } = setUp();
  expect(images.copyOf(1, false)).toBeNull();
  expect(decodes).toHaveLength(0);

  const releases = [images.hold(), images.hold()];
  images.copyOf(1, false);
  images.copyOf(1, false);
  images.copyOf(1, true);
  images.copyOf({ uri: 'https://example.com/a.png' }, false);
  images.copyOf(404, false);
  // Five requests make two decodes: the repeat finds its key loading, the tinted one has its own
  // key, and the address and the unknown picture are never decoded.
  expect(decodes.map(({ picture }) => picture)).toEqual([1, 1]);

  decodes[0]?.finish();
  decodes[1]?.fail();
  await settled();
  expect(images.copyOf(1, false)).toEqual({ picture: 1 });
  expect(images.copyOf(1, true)).toBeNull();
  // A failed decode is not remembered as refused, so the request just above started a third one.
  expect(decodes).toHaveLength(3);

  releases[0]?.();
  // Calling the same release twice must count once, or the copies would go while the other holder
  // remains.
  releases[0]?.();
  expect(images.copyOf(1, false)).not.toBeNull();
  releases[1]?.();
  // This decode ends after the last release, so its copy must not be kept.
  decodes[2]?.finish();
  await settled();
  expect(images.copyOf(1, false)).toBeNull();
  expect(images.copyOf(1, true)).toBeNull();
});
