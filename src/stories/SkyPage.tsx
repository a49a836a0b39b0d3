/*
 * Lays out a full page with a sky behind it, a close button at the top, a picture with title and
 * text in the middle, and the caller's own controls at the foot. An urgent page is also handed to
 * the spoken alert, and its title takes the role of an alert instead of a header. It keeps no
 * state: closing is left to `onClose`.
 */
import { StatusBar } from 'expo-status-bar';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSpokenAlert } from '../ui/AlertText';
import { IconButton } from '../ui/IconButton';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { pageColumn } from '../ui/pageWidth';
import { colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';

type Props = {
  title: string;
  text: string;
  /** Read out at once. */
  urgent?: boolean;
  onClose: () => void;
  /**
   * Placed at the foot in a column, 12 apart.
   */
  children?: ReactNode;
};

/** Murn in the sky, wherever there is no picture to show. */
export function SkyPage({ title, text, urgent = false, onClose, children }: Props) {
  // Passes false unless the page is urgent, and otherwise title and text as one sentence pair.
  useSpokenAlert(urgent && `${title}. ${text}`);
  // The foot keeps at least 32 below its controls: an inset of 0 gives 16 + 16, and one of 34
  // gives 50.
  const { top, bottom } = useSafeAreaInsets();
  return (
    <View style={styles.page}>
      <StatusBar style="dark" />
      <Image {...unspoken} source={murnAssets.welcomeSky} contentFit="cover" style={styles.sky} />
      <View style={[styles.bar, { marginTop: top }]}>
        <IconButton
          icon={murnAssets.studioClose}
          accessibilityLabel="Close"
          size={44}
          iconSize={22}
          onPress={onClose}
          style={styles.close}
        />
      </View>
      <View style={styles.middle}>
        <Image
          {...unspoken}
          source={murnAssets.pnl2MurnBig}
          contentFit="contain"
          style={styles.murn}
        />
        <Text accessibilityRole={urgent ? 'alert' : 'header'} style={styles.title}>
          {title}
        </Text>
        <Text style={styles.text}>{text}</Text>
      </View>
      <View style={[styles.actions, pageColumn, { paddingBottom: Math.max(bottom, 16) + 16 }]}>
        {children}
      </View>
    </View>
  );
}

/**
 * `sky` fills the page and is drawn first, so everything after it lies on top. The picture may
 * shrink below 220 where long text or many controls leave little height.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.skyHeroTop },
  sky: StyleSheet.absoluteFill,
  bar: { alignItems: 'flex-end', padding: 12 },
  close: { borderRadius: 22, backgroundColor: colors.alphaDark50 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 32 },
  murn: { flexShrink: 1, width: 220, height: 220 },
  title: { marginTop: 16, ...textStyles.display, color: colors.textHigh, textAlign: 'center' },
  text: {
    marginTop: 8,
    maxWidth: 300,
    ...textStyles.body,
    color: colors.slate600,
    textAlign: 'center',
  },
  actions: { paddingHorizontal: 16, gap: 12 },
});
