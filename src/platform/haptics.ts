import * as Haptics from 'expo-haptics';

// A device without a motor refuses; feedback is never worth an error.
const quietly = (play: () => Promise<void>) => () => void play().catch(() => undefined);

export const haptics = {
  tap: quietly(() => Haptics.impactAsync(Haptics.ImpactFeedbackStyle.Light)),
  selection: quietly(() => Haptics.selectionAsync()),
  /** A swipe that went all the way, or choices that count from now on. */
  confirm: quietly(() => Haptics.impactAsync(Haptics.ImpactFeedbackStyle.Heavy)),
  success: quietly(() => Haptics.notificationAsync(Haptics.NotificationFeedbackType.Success)),
  warning: quietly(() => Haptics.notificationAsync(Haptics.NotificationFeedbackType.Warning)),
  error: quietly(() => Haptics.notificationAsync(Haptics.NotificationFeedbackType.Error)),
};
