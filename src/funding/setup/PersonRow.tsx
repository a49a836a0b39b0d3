/*
 * Lays out one person as a picture, a name with an optional detail line, and whatever control the
 * caller passes as children; an empty detail takes no space.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { colors, textStyles } from '../../ui/theme';

type Props = { picture: ReactNode; name: string; detail: string; children: ReactNode };

/** Somebody to follow or to invite, with the button for it. */
export function PersonRow({ picture, name, detail, children }: Props) {
  return (
    <View style={styles.row}>
      {picture}
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        {detail ? (
          <Text numberOfLines={2} style={styles.detail}>
            {detail}
          </Text>
        ) : null}
      </View>
      {children}
    </View>
  );
}

/**
 * With flex 1 and minWidth 0 the text column can shrink below its content, so a long name is
 * truncated and does not push the button out.
 */
const styles = StyleSheet.create({
  row: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, minWidth: 0 },
  name: { ...textStyles.bodyStrong, color: colors.textHigh },
  detail: { ...textStyles.caption, color: colors.textMid },
});
