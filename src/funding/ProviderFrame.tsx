/*
 * Lays out a full-height page for one payment provider: a fixed header with title, caption and
 * close control, above a scrolling body that holds the children. The close button and the Android
 * back handler share one onClose, so both ways out behave alike. Safe area insets are split, the
 * top one padding the screen and the bottom one going to the scroll content. A change of news
 * brings the body back to its top.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { type ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { EdgeScrollView } from '../ui/EdgeScrollView';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { KeyboardRoom } from '../ui/KeyboardRoom';
import { murnAssets } from '../ui/murnAssets';
import { colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { useAndroidBack } from '../ui/useAndroidBack';

type Props = {
  title: string;
  caption: string;
  /**
   * Purely decorative: it is hidden from screen readers, since the title beside it already names
   * the provider.
   */
  mark?: { letter: string; color: string };
  /**
   * Spoken for the close control in both of its forms, as the cross has no text of its own.
   */
  closeLabel: string;
  /** Written out in place of the cross. */
  closeText?: string;
  onClose: () => void;
  /** Something new to read stands at the top of the page. */
  news?: string | null;
  children: ReactNode;
};

/** A payment with a provider of its own, which can be left at any moment. */
export function ProviderFrame({
  title,
  caption,
  mark,
  closeLabel,
  closeText,
  onClose,
  news,
  children,
}: Props) {
  const { top, bottom } = useSafeAreaInsets();
  // Routes the Android back action through onClose, so a caller's cleanup there also covers
  // leaving that way.
  useAndroidBack(onClose);
  const page = useRef<ScrollView>(null);
  // Runs on mount and whenever the news value changes. Null or an empty string leaves the scroll
  // position alone, and the same text twice in a row does not scroll again, because the dependency
  // compares equal. To repeat it, news has to pass through another value first.
  useEffect(() => {
    if (news) page.current?.scrollTo({ y: 0, animated: true });
  }, [news]);
  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      <View style={styles.head}>
        {mark ? (
          <View {...unspoken} style={[styles.mark, { backgroundColor: mark.color }]}>
            <Text allowFontScaling={false} style={styles.letter}>
              {mark.letter}
            </Text>
          </View>
        ) : null}
        <View style={styles.titles}>
          <Text accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
          <Text style={styles.caption}>{caption}</Text>
        </View>
        <InteractionPressable
          accessibilityRole="button"
          accessibilityLabel={closeLabel}
          onPress={onClose}
          style={styles.close}
        >
          {closeText ? (
            <Text style={styles.closeText}>{closeText}</Text>
          ) : (
            <Icon source={murnAssets.gcClose} size={16} color={colors.textMid} />
          )}
        </InteractionPressable>
      </View>
      <EdgeScrollView
        scrollRef={page}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.content}
        paddingBottom={bottom + 14}
      >
        {children}
      </EdgeScrollView>
      <KeyboardRoom />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    minHeight: 64,
  },
  mark: {
    width: 40,
    height: 40,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  letter: { ...textStyles.heading, color: colors.white },
  titles: { flex: 1 },
  title: { ...textStyles.bodyStrong, color: colors.textHigh },
  caption: { ...textStyles.caption, color: colors.textMid },
  close: {
    minWidth: 44,
    minHeight: 44,
    marginRight: -10,
    alignItems: 'center',
    justifyContent: 'center',
  },
  closeText: { ...textStyles.button, paddingHorizontal: 10, color: colors.textHigh },
  content: { flexGrow: 1, gap: 20, paddingTop: 8, paddingHorizontal: 16 },
});
