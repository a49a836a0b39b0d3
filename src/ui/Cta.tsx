import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { FitText } from './FitText';
import { Icon, type Picture } from './Icon';
import { InteractionPressable } from './InteractionPressable';
import { Spinner } from './Spinner';
import { colors, textStyles } from './theme';
import { withHaptic } from './withHaptic';

type Props = {
  label: string;
  onPress: () => void;
  /** Where it moves money: what would be sent. */
  figures?: string;
  disabled?: boolean;
  /** Shows that work is under way; it does not stop presses, the caller guards those. */
  loading?: boolean;
  ghost?: boolean;
  icon?: Picture;
  style?: StyleProp<ViewStyle>;
};

/** The full-width call to action of step flows and money screens. */
export function Cta({
  label,
  onPress,
  figures,
  disabled = false,
  loading = false,
  ghost = false,
  icon,
  style,
}: Props) {
  return (
    <InteractionPressable
      job={label}
      figures={figures}
      // While “Send code” works, whoever looks for the label “Code” means the field that comes next.
      accessibilityLabel={loading ? undefined : label}
      accessibilityRole="button"
      accessibilityState={{ disabled, busy: loading }}
      onPress={disabled ? undefined : withHaptic(onPress)}
      style={[
        styles.pill,
        icon ? styles.row : null,
        ghost && styles.ghost,
        disabled && styles.disabled,
        style,
      ]}
    >
      {loading ? (
        <Spinner color={ghost ? colors.textMid : colors.bg} style={styles.spinner} />
      ) : null}
      {icon ? <Icon source={icon} size={20} color={colors.white} /> : null}
      <FitText
        style={[
          styles.label,
          icon ? styles.besideIcon : loading && styles.besideSpinner,
          ghost && styles.ghostLabel,
        ]}
      >
        {label}
      </FitText>
    </InteractionPressable>
  );
}

const styles = StyleSheet.create({
  pill: {
    alignSelf: 'stretch',
    minHeight: 56,
    borderRadius: 88,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primary,
  },
  row: { paddingHorizontal: 16, flexDirection: 'row', gap: 8 },
  ghost: { backgroundColor: 'transparent' },
  disabled: { backgroundColor: colors.onDisabled },
  label: {
    maxWidth: '100%',
    paddingHorizontal: 16,
    ...textStyles.heading,
    color: colors.white,
  },
  besideIcon: { flexShrink: 1, paddingHorizontal: 0 },
  besideSpinner: { paddingHorizontal: 40 },
  ghostLabel: { color: colors.textMid, textDecorationLine: 'underline' },
  spinner: { position: 'absolute', left: 16, top: 18 },
});
