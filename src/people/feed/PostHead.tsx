/*
 * Draws the top row of a card: avatar, name, rank, follow button, date and menu, with an optional
 * line of stats below. Whether the author can be opened decides how avatar and name are built: as
 * two pressables with the same action, or as plain views that leave the press to the card around
 * them. The other parts appear only when their prop is given.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { colors, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { type ModerationTarget, useModerationSlot } from '../moderationSlot';
import { RankChip } from '../RankChip';
import { FollowPlus } from './FollowPlus';

type Props = {
  author: string;
  avatar: ReactNode;
  badge?: string;
  /** The line under the name. */
  stats?: string;
  /**
   * An empty text leaves the date out.
   */
  date: string;
  moderation?: ModerationTarget;
  onOpenAuthor?: () => void;
  onFollow?: () => void;
};

/** Who posted or traded, and when. */
export function PostHead(props: Props) {
  const { author, avatar, badge, stats, date, moderation, onOpenAuthor, onFollow } = props;
  // The menu comes from the moderation slot rather than from an import, and is drawn only when
  // there is a target for it.
  const { Menu } = useModerationSlot();
  // Shared by avatar and name so that both act alike. It is built even without onOpenAuthor,
  // because the plain avatar takes its label from here.
  const opener = {
    accessibilityRole: 'button',
    accessibilityLabel: `Open ${author}'s profile`,
    feedback: 'opacity',
    onPress: withHaptic(onOpenAuthor),
  } as const;
  // Made once, since it stands either inside the pressable or bare in the row.
  const name = (
    <Text numberOfLines={1} style={styles.name}>
      {author}
    </Text>
  );
  return (
    <View style={styles.row}>
      {onOpenAuthor ? (
        <InteractionPressable {...opener}>{avatar}</InteractionPressable>
      ) : (
        // No pressable: its presses are for the card.
        <View
          accessible
          accessibilityRole="button"
          accessibilityLabel={opener.accessibilityLabel}
          accessibilityState={{ disabled: true }}
          tabIndex={-1}
        >
          {avatar}
        </View>
      )}
      <View style={styles.texts}>
        <View style={styles.line}>
          {onOpenAuthor ? (
            <InteractionPressable {...opener} hitSlop={12} style={styles.opener}>
              {name}
            </InteractionPressable>
          ) : (
            name
          )}
          {badge ? <RankChip label={badge} /> : null}
          {onFollow ? <FollowPlus name={author} onPress={onFollow} /> : null}
          <View style={styles.end}>
            {date ? <Text style={styles.date}>{date}</Text> : null}
            {moderation ? <Menu target={moderation} /> : null}
          </View>
        </View>
        {stats ? (
          <Text numberOfLines={1} style={styles.stats}>
            {stats}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

/**
 * Both opener and name may shrink, so a long name is cut to one line before it pushes out the chip
 * or the plus. The auto margin on end moves date and menu to the right edge.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  opener: { flexShrink: 1 },
  name: { flexShrink: 1, ...textStyles.bodyStrong, color: colors.textHigh },
  end: { marginLeft: 'auto', flexDirection: 'row', alignItems: 'center', gap: 8 },
  date: { ...textStyles.footnote, color: colors.textMid },
  stats: { ...textStyles.footnote, color: colors.textMid },
});
