/*
 * Gives a tiny picture a GPS entry in its EXIF data and checks that `withoutCameraNotes` drops
 * that data from both formats while the picture still decodes.
 */
import sharp from 'sharp';
import { withoutCameraNotes } from './cameraNotes';

test.each(['jpeg', 'png'] as const)(
  'a %s is sent without the place where it was taken',
  async (format) => {
    const photo = await sharp({
      create: { width: 9, height: 5, channels: 3, background: '#9ac2e6' },
    })
      .withExif({ IFD3: { GPSLatitude: '52/1 31/1 0/1' } })
      .toFormat(format)
      .toBuffer();
    expect((await sharp(photo).metadata()).exif).toBeDefined();
    const sent = withoutCameraNotes(new Uint8Array(photo));
    expect((await sharp(sent).metadata()).exif).toBeUndefined();
    // Decoded pixels are compared, because the file bytes differ.
    expect(await sharp(sent).raw().toBuffer()).toEqual(await sharp(photo).raw().toBuffer());
  },
);
