import { Switch as PlainSwitch } from 'react-native';
import { colors } from './theme';

type Props = {
  /** Spoken; what is written beside the switch is `unspoken`. */
  label: string;
  value: boolean;
  onChange: (next: boolean) => void;
  disabled?: boolean;
};

// The browser build colours a switched-on thumb by a name of its own.
const browserThumb = { activeThumbColor: colors.white };

export const Switch = ({ label, value, onChange, disabled }: Props) => (
  <PlainSwitch
    accessibilityLabel={label}
    value={value}
    onValueChange={onChange}
    disabled={disabled}
    trackColor={{ true: colors.success, false: colors.slate300 }}
    thumbColor={colors.white}
    {...browserThumb}
  />
);
