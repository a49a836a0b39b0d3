/*
 * Offers the ways to begin a story: a recent photo, the camera or the picker. All of them, and a
 * photo left behind that is looked for on opening, run through `choose`, which lets one through at
 * a time, measures the picture and only then hands it to `onChoose`. Refusals and failures end up
 * in one note above the buttons. The recent photos are read apart from this, and failing to get
 * them leaves the other ways open.
 */
import { useEffect, useRef, useState } from 'react';
import { Image as PlainImage, ScrollView, StyleSheet, Text, View } from 'react-native';
import {
  photoLeftBehind,
  pickImage,
  takePhoto,
  UNREADABLE_PICTURE,
} from '../../platform/imagePicker';
import { recentPhotos } from '../../platform/recentPhotos';
import { Cta } from '../../ui/Cta';
import { Icon } from '../../ui/Icon';
import { Image } from '../../ui/Image';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { SkyPage } from '../SkyPage';
import type { Photo } from './useStudio';

const RECENT = 12;
const NO_CAMERA = 'Allow Murn to take and store photos in your phone’s settings.';

/**
 * Wraps the callbacks of `getSize` in a promise, so a picture that can't be measured fails like
 * any other step in `choose`.
 */
const sized = (uri: string) =>
  new Promise<Photo>((resolve, reject) => {
    PlainImage.getSize(uri, (width, height) => resolve({ uri, width, height }), reject);
  });

type Props = { onChoose: (photo: Photo) => void; onClose: () => void };

export function PhotoChoice({ onChoose, onClose }: Props) {
  // Null brings up the button that asks for recent photos, an empty list shows nothing, and a
  // filled one shows the row. It starts empty, so the button doesn't flash up before the first
  // answer.
  const [recent, setRecent] = useState<string[] | null>([]);
  const [note, setNote] = useState('');
  const isChoosing = useRef(false);
  // Opening the page reads without asking; the button reads again with `ask` set. A failed read
  // counts as no photos.
  const readRecent = (ask: boolean) => {
    recentPhotos(RECENT, { ask }).then(setRecent, () => setRecent([]));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, without a question.
  useEffect(() => readRecent(false), []);

  async function choose(pick: () => Promise<{ uri: string } | 'denied' | null>) {
    // A ref, so that a second tap is stopped before any render. It stays set until the picture is
    // measured, and the look for a photo left behind holds it as well.
    if (isChoosing.current) return;
    isChoosing.current = true;
    setNote('');
    try {
      // There are three outcomes: a refusal leaves a note, null changes nothing, and a picture is
      // measured and passed on.
      const picked = await pick();
      if (picked === 'denied') setNote(NO_CAMERA);
      else if (picked) onChoose(await sized(picked.uri));
    } catch {
      setNote(UNREADABLE_PICTURE);
    } finally {
      // Released after a refusal or a failure too, or no further choice could be made.
      isChoosing.current = false;
    }
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: once.
  useEffect(() => void choose(photoLeftBehind), []);

  // A recent photo is wrapped as a pick that is already done, so it gets the same lock, measuring
  // and note as the others. Its label counts from 1. The note stays mounted while empty, as a live
  // region announces changes to its content.
  return (
    <SkyPage title="What’s happening?" text="Your story stays up for 24 hours." onClose={onClose}>
      {recent === null ? (
        <Cta ghost label="Show recent photos" onPress={() => readRecent(true)} />
      ) : null}
      {recent?.length ? (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          style={styles.row}
          contentContainerStyle={styles.recent}
        >
          {recent.map((uri, index) => (
            <InteractionPressable
              key={uri}
              accessibilityRole="button"
              accessibilityLabel={`Recent photo ${index + 1}`}
              onPress={withHaptic(() => choose(async () => ({ uri })))}
              style={styles.thumb}
            >
              <Image source={{ uri }} contentFit="cover" style={StyleSheet.absoluteFill} />
            </InteractionPressable>
          ))}
        </ScrollView>
      ) : null}
      <Text accessibilityLiveRegion="polite" style={styles.note}>
        {note}
      </Text>
      <View style={styles.ways}>
        <Way
          label="Take a photo"
          icon={murnAssets.studioCamera}
          onPress={() => choose(takePhoto)}
        />
        <Way
          label="Choose a photo"
          icon={murnAssets.prPhotoPlaceholder}
          onPress={() => choose(pickImage)}
        />
      </View>
    </SkyPage>
  );
}

type WayProps = { label: string; icon: number; onPress: () => void };

/**
 * One of the two large buttons, which share the width equally through `flex: 1`.
 */
const Way = ({ label, icon, onPress }: WayProps) => (
  <InteractionPressable accessibilityRole="button" onPress={withHaptic(onPress)} style={styles.way}>
    <View style={styles.disc}>
      <Icon source={icon} size={24} color={colors.onBrand} />
    </View>
    <Text style={styles.label}>{label}</Text>
  </InteractionPressable>
);

/**
 * The row's margin of -16 undoes the side padding of the foot of `SkyPage`, so photos scroll to
 * the screen's edge, and `recent` puts the 16 back inside. The note's least height keeps its line
 * free, so a short note doesn't push the buttons down.
 */
const styles = StyleSheet.create({
  row: { flexGrow: 0, marginHorizontal: -16 },
  recent: { flexGrow: 1, justifyContent: 'center', paddingHorizontal: 16, gap: 8 },
  thumb: {
    width: 72,
    height: 96,
    borderRadius: 16,
    borderWidth: 2,
    borderColor: colors.white,
    overflow: 'hidden',
    backgroundColor: colors.sky100,
  },
  note: {
    minHeight: 20,
    ...textStyles.bodySmallStrong,
    color: colors.textHigh,
    textAlign: 'center',
  },
  ways: { flexDirection: 'row', gap: 12 },
  way: {
    ...CARD_SURFACE,
    flex: 1,
    alignItems: 'center',
    gap: 12,
    paddingVertical: 20,
    borderRadius: 28,
    backgroundColor: colors.white,
  },
  disc: {
    width: 52,
    height: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.brand,
  },
  label: { ...textStyles.subheading, color: colors.textHigh },
});
