/*
 * Draws one price at the left of a line and, if there is one, its change at the right. The strings
 * arrive already formatted and are shown as they are.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { HeroPrice } from '../../markets/types';
import { Icon } from '../../ui/Icon';
import { murnAssets } from '../../ui/murnAssets';
import { colors, textStyles } from '../../ui/theme';

/** What the coin of a market costs now. */
export function HeroPriceLine({ price: { value, change, changeLabel } }: { price: HeroPrice }) {
  // `change` gates the whole right side, so a `changeLabel` without a `change` is not shown. With
  // both, the label stands under the change and the icon is left out; with `change` alone, the
  // icon stands before it.
  return (
    <View style={styles.line}>
      <Text style={styles.value}>{value}</Text>
      {change ? (
        <View style={styles.changes}>
          <View style={styles.change}>
            {changeLabel ? null : (
              <Icon source={murnAssets.mIconPlusAdd} size={12} color={colors.alphaDark60} />
            )}
            <Text style={styles.changeText}>{change}</Text>
          </View>
          {changeLabel ? <Text style={styles.changeLabel}>{changeLabel}</Text> : null}
        </View>
      ) : null}
    </View>
  );
}

/**
 * Tabular digits have equal widths, so the price does not jitter sideways when a digit changes.
 */
const styles = StyleSheet.create({
  line: {
    alignSelf: 'stretch',
    marginTop: 16,
    marginBottom: 4,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
  },
  value: {
    flexShrink: 1,
    ...textStyles.title,
    color: colors.textHigh,
    fontVariant: ['tabular-nums'],
  },
  changes: { alignItems: 'flex-end' },
  change: { flexDirection: 'row', alignItems: 'center', gap: 2 },
  changeText: {
    ...textStyles.bodySmall,
    color: colors.alphaDark60,
  },
  changeLabel: {
    ...textStyles.tiny,
    color: colors.alphaDark60,
  },
});
