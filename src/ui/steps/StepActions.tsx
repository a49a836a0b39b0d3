/*
 * Draws the row under a step's line that holds its link and its copy buttons. A detail that comes
 * with a link is written here, because `StepLine` leaves it out in that case; it is hidden from
 * screen readers, as the card's spoken labels already contain it. Copy buttons show a shortened id
 * but copy the full value.
 */
import { StyleSheet, Text, View } from 'react-native';
import { openLink } from '../../platform/links';
import { Icon } from '../Icon';
import { InteractionPressable } from '../InteractionPressable';
import { murnAssets } from '../murnAssets';
import { colors, textStyles } from '../theme';
import { unspoken } from '../unspoken';
import { useCopied } from '../useCopied';
import { detailInk } from './stepInks';
import { type StatusStep, shortId } from './steps';

const COPIED_MS = 1600;

/** What a step offers to open or to copy; nothing for most. */
export function StepActions({ step }: { step: StatusStep }) {
  const { kind, detail, link, copies = [] } = step;
  // One state serves all buttons of the step and is matched by value, so copying a second id moves
  // "Copied" over to it, and two entries with the same value would change together.
  const { copied, copy } = useCopied(COPIED_MS);
  // Has to stay below `useCopied`, since hooks must run in every render. A detail alone draws
  // nothing here.
  if (!link && copies.length === 0) return null;
  return (
    <View style={styles.actions}>
      {link ? (
        <View style={styles.detail}>
          {detail ? (
            <Text {...unspoken} style={[styles.copy, { color: detailInk(kind) }]}>
              {`${detail} ·`}
            </Text>
          ) : null}
          <InteractionPressable
            accessibilityRole="link"
            accessibilityLabel={link.label}
            hitSlop={8}
            onPress={() => void openLink(link.url).catch(() => undefined)}
            style={styles.action}
          >
            <Text style={styles.link}>{link.label}</Text>
          </InteractionPressable>
        </View>
      ) : null}
      {copies.map(({ label, value }) => (
        <InteractionPressable
          key={label}
          accessibilityRole="button"
          accessibilityLabel={`Copy ${label} ID`}
          hitSlop={8}
          onPress={() => copy(value)}
          style={styles.action}
        >
          {copied === value ? (
            <Text style={styles.copy}>Copied</Text>
          ) : (
            <>
              <Text style={styles.copy}>{`${label} ${shortId(value)}`}</Text>
              <Icon source={murnAssets.co2Copy} size={13} color={colors.textMid} />
            </>
          )}
        </InteractionPressable>
      ))}
    </View>
  );
}

/**
 * The indent of 36 is the glyph's 24 plus the gap of 12 in the card's rows; change them together
 * or the actions no longer line up with the titles.
 */
const styles = StyleSheet.create({
  // Under the titles, right of the marks.
  actions: { paddingLeft: 36, flexDirection: 'row', flexWrap: 'wrap', columnGap: 16 },
  detail: {
    flexShrink: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 4,
  },
  action: { minHeight: 28, flexDirection: 'row', alignItems: 'center', gap: 6 },
  link: { ...textStyles.caption, textDecorationLine: 'underline', color: colors.sky700 },
  copy: { ...textStyles.caption, color: colors.textMid },
});
