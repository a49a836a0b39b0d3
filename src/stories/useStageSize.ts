import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/** Of every story's picture, in pixels. */
export const STORY_PICTURE = { width: 1080, height: 1920 };

/** The largest story that fits the window, with room for what stands below it. */
export function useStageSize(below = 0) {
  const window = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  const room = window.height - top - bottom - below;
  const width = Math.min(window.width, (room * STORY_PICTURE.width) / STORY_PICTURE.height);
  return { width, height: (width * STORY_PICTURE.height) / STORY_PICTURE.width };
}
