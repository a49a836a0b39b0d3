import { StyleSheet } from 'react-native';
import { OnBalloon } from '../ui/BalloonAvatar';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';

type Props = { size: number; uri?: string | null };

/** A guild's picture, on a balloon. */
export const PfpBalloon = ({ size, uri }: Props) => (
  <OnBalloon size={size} balloon={murnAssets.prBubbleShell}>
    <Image source={murnAssets.avatarPkBg} contentFit="cover" style={StyleSheet.absoluteFill} />
    <Image
      source={uri ? { uri } : murnAssets.prAvatar}
      contentFit="cover"
      style={StyleSheet.absoluteFill}
    />
  </OnBalloon>
);
