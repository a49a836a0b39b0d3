/*
 * Shows a card scaled to fit a sheet, with buttons that save, copy or share it as an image. A tap
 * goes to press, which admits one run at a time, hands the card's ref to the chosen entry of WAYS
 * and turns the outcome into a note that clears itself. The ref sits on the inner view and the
 * scaling on its parent, so the view to be captured keeps its full layout size whatever the
 * preview's scale.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import {
  copyViewImage,
  type ShownView,
  saveViewImage,
  shareViewImage,
} from '../../platform/viewImage';
import { DimPressable } from '../../ui/DimPressable';
import { Icon } from '../../ui/Icon';
import { murnAssets } from '../../ui/murnAssets';
import { usePageWidth } from '../../ui/pageWidth';
import { SHEET_HEIGHT, Sheet } from '../../ui/Sheet';
import { Spinner } from '../../ui/Spinner';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { SHARE_CARD } from './ShareCardFrame';

const NOTE_MS = 2500;
/**
 * The size handed to each export, 1486 by 986, doesn't depend on how small the preview is.
 */
const PICTURE = { width: 2 * SHARE_CARD.width, height: 2 * SHARE_CARD.height };

/** Each gives what to say when it is done. */
const WAYS = [
  {
    label: 'Save',
    icon: murnAssets.prDeposit,
    failure: 'The image couldn’t be saved. Try again.',
    // A false result is told as a missing permission; a rejection becomes the failure text in
    // press.
    run: async (card: ShownView) =>
      (await saveViewImage(card, PICTURE))
        ? 'Image saved'
        : 'Allow Murn to add photos in your phone’s settings.',
  },
  {
    label: 'Copy',
    icon: murnAssets.prCopy,
    failure: 'The image couldn’t be copied. Try again.',
    run: async (card: ShownView) => {
      await copyViewImage(card, PICTURE);
      return 'Image copied';
    },
  },
  {
    label: 'Share',
    icon: murnAssets.mIconShareTop,
    failure: 'The image couldn’t be shared. Try again.',
    // Any result but 'copied' gives null, which shows no note.
    run: async (card: ShownView) =>
      (await shareViewImage(card, PICTURE)) === 'copied' ? 'Image copied' : null,
  },
];

/** What a sheet needs beside the picture, for its title and the ways to hand it on. */
const ROOM_BESIDE = 290;
const LEAST_SCALE = 0.5;

/**
 * Takes the smaller of the fits by width and by height. The floor of 0.5 guards the height alone,
 * so a narrow page can still go below it: 375 across gives (375 − 48) / 743, about 0.44.
 */
function usePreviewScale() {
  const across = (usePageWidth() - 48) / SHARE_CARD.width;
  // In a low window this can fall to zero or below, which the floor then catches.
  const down = (useWindowDimensions().height * SHEET_HEIGHT - ROOM_BESIDE) / SHARE_CARD.height;
  return Math.min(across, Math.max(LEAST_SCALE, down));
}

type Props = { title: string; onClose: () => void; children: ReactNode };

/** Shows a shared picture as it will be posted, and hands it on. */
export function ShareSheet({ title, onClose, children }: Props) {
  const scale = usePreviewScale();
  const card = useRef<View>(null);
  // A ref changes at once, while state waits for the next render, so a second tap in between is
  // still turned away. The state names the button that shows the spinner.
  const isBusy = useRef(false);
  const [busy, setBusy] = useState<string | null>(null);
  // An object, so that the same text twice is still a new value: the effect runs again and the
  // later note gets its full time.
  const [note, setNote] = useState<{ text: string } | null>(null);
  useEffect(() => {
    if (!note) return;
    const timer = setTimeout(() => setNote(null), NOTE_MS);
    // Without this, the timer of an earlier note would wipe a newer one too soon.
    return () => clearTimeout(timer);
  }, [note]);

  const press = async ({ label, run, failure }: (typeof WAYS)[number]) => {
    if (isBusy.current) return;
    isBusy.current = true;
    setBusy(label);
    // A rejection becomes text here, so the lines below run in either case and the buttons work
    // again.
    const text = await run(card).catch(() => failure);
    isBusy.current = false;
    setBusy(null);
    setNote(text === null ? null : { text });
  };

  return (
    <Sheet title={title} onClose={onClose} bodyStyle={styles.body}>
      <View
        style={[
          styles.preview,
          { width: scale * SHARE_CARD.width, height: scale * SHARE_CARD.height },
        ]}
      >
        <View style={[styles.scaled, { transform: [{ scale }] }]}>
          <View ref={card} collapsable={false} testID="share-card" style={SHARE_CARD}>
            {children}
          </View>
        </View>
      </View>
      <View style={styles.ways}>
        {WAYS.map((way) => (
          <DimPressable
            pressedOpacity={0.6}
            key={way.label}
            accessibilityRole="button"
            accessibilityLabel={way.label}
            accessibilityState={{ busy: busy === way.label }}
            onPress={withHaptic(() => void press(way))}
            style={styles.way}
          >
            <View style={styles.circle}>
              {busy === way.label ? (
                <Spinner color={colors.textHigh} />
              ) : (
                <Icon source={way.icon} size={24} color={colors.textHigh} />
              )}
            </View>
            <Text style={styles.label}>{way.label}</Text>
          </DimPressable>
        ))}
      </View>
      <Text accessibilityLiveRegion="polite" style={styles.note}>
        {note?.text}
      </Text>
    </Sheet>
  );
}

/**
 * The origin keeps the shrunken card in the preview's top left corner. Scaled about its centre, it
 * would drift away from the smaller box that clips it.
 */
const styles = StyleSheet.create({
  body: { gap: 24 },
  preview: { borderRadius: 20, overflow: 'hidden', ...CARD_SURFACE, borderWidth: 0 },
  scaled: { ...SHARE_CARD, transformOrigin: 'top left' },
  ways: { flexDirection: 'row', gap: 32 },
  way: { width: 64, alignItems: 'center', gap: 8 },
  circle: {
    ...CARD_SURFACE,
    width: 56,
    height: 56,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.white,
  },
  label: { ...textStyles.captionStrong, color: colors.textHigh },
  note: { minHeight: 20, marginTop: -8, ...textStyles.bodySmall, color: colors.textMid },
});
