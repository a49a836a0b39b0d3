import { PillButton } from '../ui/PillButton';

type Props = {
  name: string;
  following: boolean;
  busy?: boolean;
  onPress: () => unknown;
};

export function FollowPill({ name, following, busy, onPress }: Props) {
  const label = following ? 'Unfollow' : 'Follow';
  return (
    <PillButton
      label={label}
      spoken={`${label} ${name}`}
      dark={!following}
      busy={busy}
      onPress={onPress}
    />
  );
}
