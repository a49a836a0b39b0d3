/*
 * Layers a guild's picture over a background inside the balloon frame. Both layers fill the frame,
 * so the background shows wherever the picture is transparent or not yet drawn.
 */
import { StyleSheet } from 'react-native';
import { OnBalloon } from '../ui/BalloonAvatar';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { usePicture } from '../ui/usePicture';

type Props = { size: number; uri?: string | null };

/** A guild's picture, on a balloon. */
export function PfpBalloon({ size, uri }: Props) {
  // A guild without a usable picture gets the bundled one.
  const picture = usePicture(uri) ?? { source: murnAssets.prAvatar };
  return (
    <OnBalloon size={size} balloon={murnAssets.prBubbleShell} ratio={1.4026}>
      <Image source={murnAssets.avatarPkBg} contentFit="cover" style={StyleSheet.absoluteFill} />
      <Image {...picture} contentFit="cover" style={StyleSheet.absoluteFill} />
    </OnBalloon>
  );
}
