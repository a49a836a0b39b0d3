/*
 * Lays out the screen on which a photo is framed, captioned and shared, while the state lives in
 * `useStudio`. The phase in `progress` decides what is on screen: the tools and a visible share
 * bar while making, a cover with a spinner while sharing, and a check mark once shared. The frame,
 * the caption and its spot flow from the hook into one view, whose ref goes back to the hook so
 * that sharing can turn that view into a picture. Leaving runs through one function, whose effect
 * depends on the phase.
 */
import { StatusBar } from 'expo-status-bar';
import { useMemo, useState } from 'react';
import { Animated as Drawn, Image, StyleSheet, Text, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ActionDialog } from '../../ui/ActionDialog';
import { AlertText } from '../../ui/AlertText';
import { Icon } from '../../ui/Icon';
import { IconButton } from '../../ui/IconButton';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { pageColumn } from '../../ui/pageWidth';
import { Spinner } from '../../ui/Spinner';
import { colors, textStyles } from '../../ui/theme';
import { useAndroidBack } from '../../ui/useAndroidBack';
import { useUpdateMotion } from '../../ui/useUpdateMotion';
import { withHaptic } from '../../ui/withHaptic';
import { useStageSize } from '../useStageSize';
import { CaptionEditor } from './CaptionEditor';
import { CaptionView } from './CaptionView';
import { useFrameStyle } from './useFraming';
import { type Photo, useStudio } from './useStudio';

/**
 * Points kept free below the stage. In a 390 × 844 window with insets of 47 and 34, 675 remain for
 * the stage, which becomes 379.7 × 675. The bar itself flexes, so when the window's width is the
 * limit it gets more than this.
 */
const BAR = 88;

/**
 * `photo` and `onShared` should keep their identity between renders: a new photo object rebuilds
 * the gestures and settles the frame again, and a new `onShared` restarts the wait that follows a
 * successful share.
 */
type Props = { photo: Photo; onBack: () => void; onShared: () => void };

/** Where a photo becomes a story. */
export function Studio({ photo, onBack, onShared }: Props) {
  const insets = useSafeAreaInsets();
  const { width, height } = useStageSize(BAR);
  // `useStageSize` returns a new object on each render. Without this memo the effect in
  // `useFraming` would run every time too and set the frame, cutting short a glide in progress.
  const stage = useMemo(() => ({ width, height }), [width, height]);
  const studio = useStudio(photo, stage, onShared);
  const [isLeaving, setLeaving] = useState(false);
  const { framing, caption, progress, failure } = studio;
  const framed = useFrameStyle(framing.frame);
  const isMaking = progress === 'making';
  // The retry runs the same `share`. It clears the failure first, so the label is back to its
  // first wording while the new attempt runs.
  const shareLabel = failure ? 'Try again' : 'Share story';
  // Once shared, this goes on at once instead of waiting for the timer; the tools are gone by
  // then, so it is the Android back button that gets here. While sharing it gives up the attempt
  // and stays on the screen. While making, a caption brings up the question first, but a photo
  // that was merely moved or zoomed doesn't.
  const leave = () => {
    if (progress === 'shared') onShared();
    else if (progress === 'sharing') studio.giveUp();
    else if (caption.text) setLeaving(true);
    else onBack();
  };
  // While the editor is open, back closes it and hands in the caption as it already stood, so
  // words the editor hasn't passed to `onDone` aren't kept.
  useAndroidBack(studio.isWriting ? () => studio.finishWriting(caption) : leave);

  // What is drawn inside the `studio.picture` view ends up in the shared picture: the blurred
  // backdrop, the photo and the caption. The alert, the cover and the tools are its siblings for
  // that reason, and the rounded corners belong to the stage around it. `collapsable={false}`
  // keeps Android from flattening away the native view that the ref needs.
  return (
    <View style={[styles.page, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
      <StatusBar style="light" />
      <View style={[styles.stage, stage]}>
        <View
          ref={studio.picture}
          collapsable={false}
          testID="story-picture"
          style={styles.picture}
        >
          <Image source={photo} blurRadius={24} style={styles.behind} />
          <GestureDetector gesture={framing.gesture}>
            <View
              accessible
              accessibilityRole="image"
              accessibilityLabel="Your photo"
              style={styles.photo}
            >
              <Animated.Image source={photo} style={[framing.cover, framed]} />
            </View>
          </GestureDetector>
          {caption.text && !studio.isWriting ? (
            <CaptionView caption={caption} spot={studio.spot} stage={stage} onEdit={studio.write} />
          ) : null}
        </View>
        <AlertText text={failure ?? (studio.isTooLate && TOO_LATE)} style={styles.failure} />
        {isMaking ? null : <SharingCover isShared={progress === 'shared'} />}
        {progress === 'shared' || studio.isWriting ? null : (
          <View style={styles.tools}>
            <Tool icon={murnAssets.studioBack} label="Back" job={progress} onPress={leave} />
            {isMaking ? (
              <>
                <View style={styles.gap} />
                <Tool icon={murnAssets.studioText} label="Write a caption" onPress={studio.write} />
                <Tool
                  icon={murnAssets.studioFrame}
                  label={framing.isWhole ? 'Fill the story' : 'Show the whole photo'}
                  onPress={framing.toggleWhole}
                />
              </>
            ) : null}
          </View>
        )}
      </View>
      <View style={[styles.bar, pageColumn, (studio.isWriting || !isMaking) && styles.away]}>
        <InteractionPressable
          accessibilityRole="button"
          accessibilityLabel={shareLabel}
          accessibilityState={{ busy: !isMaking }}
          onPress={withHaptic(studio.share)}
          style={styles.share}
        >
          <Text style={styles.shareLabel}>{shareLabel}</Text>
        </InteractionPressable>
      </View>
      {studio.isWriting ? <CaptionEditor caption={caption} onDone={studio.finishWriting} /> : null}
      <ActionDialog
        dialog={isLeaving ? { ...LEAVING, actions: [{ ...DISCARD, onPress: onBack }, STAY] } : null}
        onClose={() => setLeaving(false)}
      />
    </View>
  );
}

const TOO_LATE = 'It was too late to stop it: your story is up.';
/**
 * Has no actions yet: they are added during render, because discarding needs the `onBack` of that
 * moment.
 */
const LEAVING = { title: 'Discard this story?', message: 'What you made of it will be gone.' };
const DISCARD = { label: 'Discard', tone: 'destructive' } as const;
const STAY = { label: 'Keep editing' };

/**
 * `job` is passed by Back alone, whose press does something else while making than while sharing.
 */
type ToolProps = { icon: number; label: string; job?: string; onPress: () => void };

const Tool = ({ icon, label, job, onPress }: ToolProps) => (
  <IconButton
    icon={icon}
    accessibilityLabel={label}
    size={44}
    iconSize={24}
    job={job}
    onPress={onPress}
    style={styles.tool}
  />
);

/**
 * Fills the stage above the photo, so the photo can't be dragged meanwhile, but is rendered before
 * the tools, so Back can still be pressed while sharing.
 */
function SharingCover({ isShared }: { isShared: boolean }) {
  // The cover stays mounted from sharing to shared, so the key changes from 'false' to 'true' on
  // the same instance, and the badge scales with the motion of that change.
  const arrival = useUpdateMotion(String(isShared));
  return (
    <View style={styles.cover}>
      {isShared ? (
        <Drawn.View style={[styles.badge, { transform: [{ scale: arrival }] }]}>
          <Icon source={murnAssets.studioCheck} size={40} color={colors.onBrand} />
        </Drawn.View>
      ) : (
        <Spinner size={40} color={colors.white} />
      )}
      <Text accessibilityLiveRegion="polite" style={styles.coverText}>
        {isShared ? 'It’s up!' : 'Sharing…'}
      </Text>
    </View>
  );
}

/**
 * `behind` is drawn at 1.2 so that its blurred edges fall outside the clipped picture: at a width
 * of 360 it spans 432, 36 over on either side. `tools` and `gap` let touches between the buttons
 * through to the photo. `away` changes opacity alone, so the bar keeps its room and the stage
 * doesn't shift.
 */
const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', backgroundColor: colors.black },
  stage: { borderRadius: 20, overflow: 'hidden' },
  picture: { flex: 1, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  behind: {
    ...StyleSheet.absoluteFill,
    width: '100%',
    height: '100%',
    transform: [{ scale: 1.2 }],
  },
  photo: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  tools: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    padding: 12,
    flexDirection: 'row',
    gap: 8,
    pointerEvents: 'box-none',
  },
  gap: { flex: 1, pointerEvents: 'none' },
  tool: { borderRadius: 22, backgroundColor: colors.alphaDark50 },
  failure: {
    position: 'absolute',
    left: 16,
    right: 16,
    bottom: 16,
    padding: 14,
    borderRadius: 16,
    overflow: 'hidden',
    ...textStyles.bodySmallStrong,
    color: colors.textHigh,
    textAlign: 'center',
    backgroundColor: colors.white,
  },
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 16,
    backgroundColor: 'rgba(3,7,18,0.78)',
  },
  badge: {
    width: 88,
    height: 88,
    borderRadius: 44,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.brand,
  },
  coverText: { ...textStyles.title, color: colors.white },
  bar: { flex: 1, justifyContent: 'center', paddingHorizontal: 16 },
  away: { opacity: 0 },
  share: {
    minHeight: 56,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.brand,
  },
  shareLabel: { ...textStyles.heading, color: colors.onBrand },
});
