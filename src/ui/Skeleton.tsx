/*
 * Draws placeholder bones that share one pulsing opacity. `SkeletonGroup` starts the pulse and
 * hands it down through a context, and a `Bone` inside it reads that value and wears it as its own
 * opacity. `PulseWhile` does without the context and runs a pulse of its own over real children.
 */
import { createContext, type ReactNode, useContext } from 'react';
import {
  Animated,
  type DimensionValue,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { colors } from './theme';
import { unspoken } from './unspoken';
import { usePulse } from './usePulse';

/**
 * Null outside a group: a bone there still draws, but does not pulse.
 */
const PulseContext = createContext<Animated.Value | null>(null);

type GroupProps = {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
  /** What a screen reader says in place of the bones. */
  label?: string;
  fill?: boolean;
};

/** One pulse for all the bones inside it. */
export function SkeletonGroup({ children, style, contentStyle, label, fill = true }: GroupProps) {
  const pulse = usePulse();
  // Without a label, or with an empty one, null is spread and the outer view gets no role.
  const spoken = label
    ? ({
        accessible: true,
        accessibilityRole: 'progressbar',
        accessibilityLabel: label,
        'aria-busy': true,
      } as const)
    : null;
  return (
    <View {...spoken} style={style}>
      <View {...unspoken} style={[fill && styles.fill, contentStyle]}>
        <PulseContext.Provider value={pulse}>{children}</PulseContext.Provider>
      </View>
    </View>
  );
}

type BoneProps = {
  width: DimensionValue;
  height: number;
  radius?: number;
  soft?: boolean;
  style?: StyleProp<ViewStyle>;
};

/**
 * The default radius is half the height up to 7: a bone 10 high gets 5, one 40 high gets 7.
 */
export function Bone({
  width,
  height,
  radius = Math.min(7, height / 2),
  soft = false,
  style,
}: BoneProps) {
  // Stands last in the style list, so the pulse wins over an opacity given in `style`.
  const pulse = useContext(PulseContext);
  const backgroundColor = soft ? colors.neutral : colors.neutralTapped;
  return (
    <Animated.View
      style={[
        { width, height, borderRadius: radius, backgroundColor },
        style,
        pulse && { opacity: pulse },
      ]}
    />
  );
}

type PulseWhileProps = { active: boolean; children?: ReactNode; style?: StyleProp<ViewStyle> };

/** Pulses real content while it is being refreshed. */
export function PulseWhile({ active, children, style }: PulseWhileProps) {
  const opacity = usePulse(active);
  return <Animated.View style={[style, { opacity }]}>{children}</Animated.View>;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
