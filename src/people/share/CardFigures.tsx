/*
 * Sets labelled figures side by side in a panel at the lower left of its parent, with a rule
 * before each one but the first.
 */
import { StyleSheet, View } from 'react-native';
import { colors } from '../../ui/theme';
import { CardText } from './CardText';

/**
 * The label is also the React key, so labels within one panel must differ.
 */
export type CardFigure = { label: string; value: string; color?: string };

export function CardFigures({ figures }: { figures: CardFigure[] }) {
  return (
    <View style={styles.panel}>
      {figures.map(({ label, value, color = colors.textHigh }, place) => (
        <View key={label} style={[styles.cell, place > 0 && styles.ruled]}>
          <CardText size={17} style={styles.label} text={label} />
          <CardText size={27} weight="bold" numberOfLines={1} style={{ color }} text={value} />
        </View>
      ))}
    </View>
  );
}

/**
 * With no width or top given, the panel grows to the right and upwards with what it holds.
 */
const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    left: 32,
    bottom: 32,
    paddingVertical: 14,
    flexDirection: 'row',
    borderRadius: 28,
    backgroundColor: colors.alphaWhite90,
  },
  cell: { minWidth: 124, paddingHorizontal: 24, gap: 2 },
  ruled: { borderLeftWidth: 1, borderLeftColor: colors.borderMid },
  label: { color: colors.slate600 },
});
