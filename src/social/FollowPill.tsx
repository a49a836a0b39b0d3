import type { StyleProp, ViewStyle } from 'react-native';
import { PillButton } from '../ui/PillButton';

type Props = {
  name: string;
  following: boolean;
  busy?: boolean;
  onPress: () => unknown;
  style?: StyleProp<ViewStyle>;
};

export function FollowPill({ name, following, busy, onPress, style }: Props) {
  const label = following ? 'Unfollow' : 'Follow';
  return (
    <PillButton
      label={label}
      spoken={`${label} ${name}`}
      dark={!following}
      busy={busy}
      onPress={onPress}
      style={style}
    />
  );
}
