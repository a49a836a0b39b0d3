/*
 * Checks that `Image` hands the platform view stable inputs and settles on a source once per
 * mount. The platform image is replaced by a plain view, so the props it was given can be read
 * back.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { holdBundledImages } from './bundledImages';
import { Image } from './Image';

const mockLoad = jest.fn();
jest.mock('expo-image', () => {
  const { View } = jest.requireActual('react-native');
  const Platform = (props: object) => <View {...props} />;
  // `mockLoad` is wrapped in a function because this factory runs while the imports load, before
  // the constant has its value.
  return {
    Image: Object.assign(Platform, { loadAsync: (...all: unknown[]) => mockLoad(...all) }),
  };
});
jest.mock('expo-asset', () => ({
  Asset: { fromModule: () => ({ type: 'png', width: 64, height: 64 }) },
}));

const drawn = () => screen.getByTestId('picture').props;

test('equal inputs keep their identity across renders', () => {
  const picture = (width: number) => (
    <Image testID="picture" source={{ uri: 'https://example.com/a.png' }} style={{ width }} />
  );
  render(picture(20));
  const first = drawn();
  screen.rerender(picture(20));
  // Identity, not equality: each call of `picture` builds new but equal records.
  expect(drawn().style).toBe(first.style);
  expect(drawn().source).toBe(first.source);
  screen.rerender(picture(30));
  expect(drawn().style).toEqual({ width: 30 });
});

test('a view keeps what it first drew; later ones draw the copy, handed over again when tinted', async () => {
  const copy = { copy: true };
  mockLoad.mockResolvedValue(copy);
  const release = holdBundledImages();
  const picture = <Image testID="picture" source={7} style={{ tintColor: 'red' }} />;

  render(picture);
  // Now the copy has loaded, yet the mounted view must go on drawing 7.
  await mockLoad.mock.results[0]?.value;
  screen.rerender(<Image testID="picture" source={7} style={{ tintColor: 'blue' }} />);
  expect(drawn().source).toBe(7);
  // Unmounting drops the held choice, so the next render chooses again and finds the copy.
  screen.unmount();

  render(picture);
  expect(drawn()).toMatchObject({ source: copy });
  expect(drawn().priority).toBeUndefined();
  // The first layout of a tinted copy renders again with a priority, which is the changed input
  // that the platform view needs.
  fireEvent(screen.getByTestId('picture'), 'layout', { nativeEvent: {} });
  expect(drawn().priority).toBe('normal');
  expect(mockLoad).toHaveBeenCalledTimes(1);
  release();
});
