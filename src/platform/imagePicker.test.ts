/*
 * Checks that a photo is recovered when the app ends while the camera is open, and what a refused
 * camera gives. A mocked file system keeps written texts in mockDisk.notes and lists the photos of
 * mockDisk.photos, so what takePhoto notes down is there for photoLeftBehind to read.
 */
import { launchCameraAsync, requestCameraPermissionsAsync } from 'expo-image-picker';
import { photoLeftBehind, takePhoto } from './imagePicker';

jest.mock('expo-image-picker', () => ({
  launchCameraAsync: jest.fn(),
  requestCameraPermissionsAsync: jest.fn(async () => ({ granted: true })),
}));

const mockDisk = { notes: new Map<string, string>(), photos: [] as object[] };
jest.mock('expo-file-system', () => {
  class File {
    exists = true;
    name: string;
    constructor(_folder: unknown, name: string) {
      this.name = name;
    }
    text = async () => mockDisk.notes.get(this.name) ?? '';
    write = (text: string) => void mockDisk.notes.set(this.name, text);
  }
  class Directory {
    exists = true;
    /**
     * Made as File instances because newestCached drops everything else; the photo's uri, size and
     * time are then copied on.
     */
    list = () => mockDisk.photos.map((photo) => Object.assign(new File('', ''), photo));
  }
  return { File, Directory, Paths: { cache: 'cache' } };
});

const OPENED_AT = Date.UTC(2026, 0, 5, 12);
const photo = (uri: string, size: number, afterMs: number) => ({
  uri,
  size,
  lastModified: OPENED_AT + afterMs,
});

beforeEach(() => {
  mockDisk.notes.clear();
  // The second photo is dated 400 ms before the opening and still has to be found, so the search
  // must reach a little further back than that moment.
  mockDisk.photos = [
    photo('file:///before.jpeg', 9, -60_000),
    photo('file:///taken.jpeg', 9, -400),
  ];
  jest.useFakeTimers({ now: OPENED_AT });
});
afterEach(() => jest.useRealTimers());

/** The app ends while the camera is open: what it waits for never comes. */
async function endDuringPhoto() {
  // A promise that never settles leaves takePhoto waiting, as if its code had stopped with the
  // app.
  jest.mocked(launchCameraAsync).mockReturnValueOnce(new Promise(() => undefined));
  void takePhoto();
  await jest.advanceTimersByTimeAsync(30_000);
}

test('the photo for which Android ended the app is there afterwards, once', async () => {
  await endDuringPhoto();
  expect(await photoLeftBehind()).toEqual({ uri: 'file:///taken.jpeg' });
  // The first call uses the photo up, so asking again gives null.
  expect(await photoLeftBehind()).toBeNull();
});

test('nothing comes back of a photo that was not taken, or long ago, or handed over', async () => {
  // A size of 0 is a file that the camera never filled.
  mockDisk.photos = [photo('file:///empty.jpeg', 0, 0)];
  await endDuringPhoto();
  expect(await photoLeftBehind()).toBeNull();

  mockDisk.photos = [photo('file:///taken.jpeg', 9, 0)];
  await endDuringPhoto();
  // Two hours later the photo is too old to be offered.
  jest.setSystemTime(OPENED_AT + 2 * 3_600_000);
  expect(await photoLeftBehind()).toBeNull();

  // Once the camera has answered, even with a cancel, nothing is left to recover, although the
  // photo still lies in the folder.
  jest.mocked(launchCameraAsync).mockResolvedValueOnce({ canceled: true, assets: null });
  expect(await takePhoto()).toBeNull();
  expect(await photoLeftBehind()).toBeNull();
});

test('without access to the storage, an older phone refuses the camera', async () => {
  const refusal = Object.assign(new Error(), { code: 'ERR_USER_REJECTED_PERMISSIONS' });
  // The permission mock grants access, so 'denied' has to come from the code of this rejection.
  jest.mocked(launchCameraAsync).mockRejectedValueOnce(refusal);
  expect(await takePhoto()).toBe('denied');
  expect(requestCameraPermissionsAsync).toHaveBeenCalled();
});
