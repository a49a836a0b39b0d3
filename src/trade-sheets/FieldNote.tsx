/*
 * Shows a short note under a field with a small icon beside it, and has errors spoken. The label
 * decides whether there is a note, the tone its text colour and whether it is announced, and the
 * icon which of three marks is drawn.
 */
import type { Ref } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { useSpokenAlert } from '../ui/AlertText';
import { Icon } from '../ui/Icon';
import { murnAssets } from '../ui/murnAssets';
import { SupportMail } from '../ui/SupportMail';
import { colors, textStyles } from '../ui/theme';
import { unspoken } from '../ui/unspoken';

type NoteIcon = 'clock' | 'blocked' | 'calendar';

type Props = {
  /** Nothing is drawn without it. */
  label: string | null;
  /**
   * Colours the text alone; each mark keeps its own colour.
   */
  tone?: 'mid' | 'error';
  icon?: NoteIcon;
  /** What failed is being tried again by itself. */
  retrying?: boolean;
  ref?: Ref<View>;
};

export function FieldNote({ label, tone = 'mid', icon = 'clock', retrying, ref }: Props) {
  // Stands before the early return because hooks must run in the same order on each render. It
  // gets false for a note that is no error.
  useSpokenAlert(tone === 'error' && label, retrying);
  if (!label) return null;
  // Android may flatten a plain layout view away; collapsable={false} keeps a native view for the
  // ref to point at.
  return (
    <View ref={ref} collapsable={false} style={styles.row}>
      <View style={styles.icon}>
        <Mark icon={icon} />
      </View>
      <View style={styles.texts}>
        <Text style={[styles.label, tone === 'error' && styles.error]}>{label}</Text>
        <SupportMail text={label} />
      </View>
    </View>
  );
}

/**
 * The marks for blocked and calendar are drawn here, and the clock is what remains. In the blocked
 * one, the slash is 13 long, just the inside of a ring 16 wide with borders of 1.5.
 */
function Mark({ icon }: { icon: NoteIcon }) {
  if (icon === 'blocked') {
    return (
      <View {...unspoken} style={styles.ring}>
        <View style={styles.slash} />
      </View>
    );
  }
  if (icon === 'calendar') {
    return (
      <View {...unspoken}>
        <Svg width={16} height={16} fill="none" stroke={colors.textMid} strokeWidth={1.5}>
          <Rect x={2} y={3} width={12} height={11} rx={2.5} />
          <Path d="M2 6.5H14M5.25 1.5V4M10.75 1.5V4" strokeLinecap="round" />
        </Svg>
      </View>
    );
  }
  return <Icon source={murnAssets.trClock} size={16} color={colors.textMid} />;
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  icon: { height: 18, justifyContent: 'center' },
  texts: { flex: 1, gap: 6 },
  label: { ...textStyles.captionStrong, color: colors.textMid },
  error: { color: colors.red500 },
  ring: {
    width: 16,
    height: 16,
    borderRadius: 8,
    borderWidth: 1.5,
    borderColor: colors.red500,
    alignItems: 'center',
    justifyContent: 'center',
  },
  slash: {
    width: 13,
    height: 1.5,
    backgroundColor: colors.red500,
    transform: [{ rotate: '-45deg' }],
  },
});
