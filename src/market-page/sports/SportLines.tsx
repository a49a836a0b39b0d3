import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { colors, textStyles } from '../../ui/theme';
import { MoreButton } from '../MoreButton';
import { GAMELINES } from '../samples';
import { LineCard, type LineTrades } from './LineCard';
import type { SportLineRow } from './sportLineRow';

type Props = LineTrades & {
  lines?: readonly SportLineRow[];
  sortLabel?: string;
  /** Of a longer list, so many lines show until it is unfolded. */
  foldAt?: number;
};

/** A card for each line; without any, those of the sample game. */
export function SportLines({
  lines = GAMELINES,
  sortLabel = 'By volume',
  foldAt = lines.length,
  ...trades
}: Props) {
  const [unfolded, setUnfolded] = useState(false);
  const further = lines.length - foldAt;
  return (
    <View style={styles.list}>
      <Text style={styles.sort}>{sortLabel}</Text>
      {lines.slice(0, unfolded ? undefined : foldAt).map((line) => (
        <LineCard key={line.id ?? line.title} line={line} {...trades} />
      ))}
      {further > 0 ? (
        <MoreButton further={further} expanded={unfolded} onPress={() => setUnfolded(!unfolded)} />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: 12 },
  sort: { ...textStyles.captionStrong, color: colors.textMid },
});
