/*
 * Writes the step names in a row, styled by the mark that bonusStepNames gave each of them.
 */
import { StyleSheet, Text, View } from 'react-native';
import { colors, fonts } from '../../ui/theme';
import type { BonusStepName } from './bonusProgress';
import { bonusStyles } from './bonusStyles';

/** The four steps in a word each: the done ones ticked, the next one underlined. */
export const StepNames = ({ names }: { names: readonly BonusStepName[] }) => (
  <View style={styles.row}>
    {names.map(({ key, word, mark }) => (
      <View key={key}>
        <Text style={[bonusStyles.line, mark !== 'todo' && styles[mark]]}>
          {mark === 'done' ? `${word} ✓` : word}
        </Text>
        {mark === 'now' ? <View style={styles.bar} /> : null}
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 9 },
  done: { fontFamily: fonts.semibold, color: colors.greenDark },
  now: { fontFamily: fonts.bold, color: colors.textHigh },
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: -1,
    height: 2.5,
    borderRadius: 2,
    backgroundColor: colors.textHigh,
  },
});
