/**
 * Tests how colours travel between memory and the saved file, with an object in place of the file
 * that also counts writes. Its name starts with 'mock' because Jest lifts jest.mock above the
 * other code and accepts just such names in the factory.
 */
const mockFile = { text: null as string | null, writes: 0 };
jest.mock('../platform/files', () => ({
  documents: {
    read: async () => mockFile.text,
    write: async (_: string, text: string) => {
      mockFile.text = text;
      mockFile.writes += 1;
    },
  },
}));

/**
 * Advancing by zero lets pending promises run, so the file has been read before colours are asked
 * for.
 */
const settle = () => jest.advanceTimersByTimeAsync(0);

/** A launch of the app: modules start afresh, the file stays. */
async function launch() {
  jest.resetModules();
  const colors: typeof import('./outcomeColors') = require('./outcomeColors');
  require('./outcomeColorFile');
  await settle();
  return (key: string) =>
    colors.outcomeColors({ key, outcomes: [{ name: 'Ann', probability: 1 }] })[0]?.hue;
}

beforeEach(() => jest.useFakeTimers());

// No file, JSON of the wrong shape and broken JSON must each leave the memory usable.
test.each([null, '{"a":1}', '[["a",'])(
  'after %j a burst of changes is written once',
  async (text) => {
    Object.assign(mockFile, { text, writes: 0 });
    const color = await launch();
    color('a');
    // The delay of 2,000 ms runs from the first change and is not restarted, so 'b' still makes
    // the same write.
    jest.advanceTimersByTime(1_900);
    color('b');
    expect(mockFile.writes).toBe(0);
    jest.advanceTimersByTime(5_000);
    expect(mockFile).toEqual({ text: '[["a",{"ann":"blue"}],["b",{"ann":"blue"}]]', writes: 1 });
  },
);

test('colours outlast the app', async () => {
  mockFile.text = '[["a",{"ann":"purple"}]]';
  const color = await launch();
  expect([color('a'), color('b')]).toEqual(['purple', 'blue']);
});
