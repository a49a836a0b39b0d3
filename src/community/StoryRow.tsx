/*
 * Lays out story entries in a scrolling row, in the order given. An entry marked `add` becomes a
 * plus that calls the row's `onAdd`; the others become ringed pictures that call their own
 * `onPress`, each wrapped in ModeratedContent under its author's id. Both kinds are built on the
 * same cell, which holds the press area and the name.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ModeratedContent } from '../people/ModeratedContent';
import { Icon, type Picture } from '../ui/Icon';
import { Image } from '../ui/Image';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { colors, textStyles } from '../ui/theme';
import { usePicture } from '../ui/usePicture';
import { withHaptic } from '../ui/withHaptic';
import { NestedRowScrollView } from './NestedRowScrollView';
import { pageInset, pageWide } from './PageShell';

/**
 * An add cell uses only `name`; its press goes to the row's `onAdd`, and an `onPress` set here
 * would be ignored.
 */
export type StoryRowEntry = {
  name: string;
  /** The cell in which the viewer adds a story. */
  add?: boolean;
  authorId?: string;
  artUri?: string | null;
  /**
   * Shown if `artUri` gives no picture.
   */
  art?: Picture;
  /**
   * Paints the ring in the brand colour and brightens the name.
   */
  unseen?: boolean;
  /**
   * Changes the spoken label and brightens the name, while the ring still goes by `unseen`.
   */
  own?: boolean;
  onPress?: () => void;
};

type Props = { stories: readonly StoryRowEntry[]; onAdd: () => void };

export function StoryRow({ stories, onAdd }: Props) {
  return (
    <NestedRowScrollView style={styles.row} contentContainerStyle={styles.cells}>
      {stories.map((story, at) => {
        const { add, name, authorId, unseen, own } = story;
        if (add) {
          return (
            <Cell key={`add-${name}`} name={name} label="Add a story" isBright onPress={onAdd}>
              <View style={[styles.circle, styles.add]}>
                <Icon source={murnAssets.co2Plus} size={20} color={colors.textHigh} />
              </View>
            </Cell>
          );
        }
        // The author's id as key lets a cell keep its identity when the order changes. Without an
        // id, the name is joined with the place, so that two entries of the same name don't clash.
        return (
          <ModeratedContent key={authorId ?? `${name}-${at}`} authorId={authorId}>
            <Cell
              name={name}
              label={own ? 'View your story' : `View ${name}'s story`}
              isBright={own || unseen}
              onPress={story.onPress}
            >
              <View style={[styles.ring, unseen && styles.unseen]}>
                <Face {...story} />
              </View>
            </Cell>
          </ModeratedContent>
        );
      })}
    </NestedRowScrollView>
  );
}

/**
 * The order is: the picture from `artUri`, the entry's `art`, the default avatar.
 */
function Face({ artUri, art = murnAssets.avatarPkBg }: StoryRowEntry) {
  const picture = usePicture(artUri) ?? { source: art };
  return <Image {...picture} contentFit="cover" style={styles.photo} />;
}

type CellProps = {
  name: string;
  /**
   * Spoken by screen readers in place of the visible name.
   */
  label: string;
  isBright?: boolean;
  onPress?: () => void;
  children: ReactNode;
};

const Cell = ({ name, label, isBright = false, onPress, children }: CellProps) => (
  <InteractionPressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={withHaptic(onPress)}
    style={styles.cell}
  >
    {children}
    <Text numberOfLines={1} style={[styles.name, isBright && styles.bright]}>
      {name}
    </Text>
  </InteractionPressable>
);

/**
 * The photo's radius follows from the ring: 52 less a border of 2 and a padding of 2 on both sides
 * leaves 44, and half of that is 22. Changing one of these means changing the others, or the photo
 * is no longer a circle.
 */
const styles = StyleSheet.create({
  row: { ...pageWide, borderBottomWidth: 1, borderBottomColor: colors.borderLow },
  cells: { ...pageInset, paddingBottom: 12, gap: 12 },
  cell: { width: 56, alignItems: 'center', gap: 4 },
  circle: {
    width: 52,
    height: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
  },
  add: { backgroundColor: '#f0fbc4' },
  ring: {
    width: 52,
    height: 52,
    padding: 2,
    borderRadius: 26,
    borderWidth: 2,
    borderColor: colors.neutral,
  },
  unseen: { borderColor: colors.brand },
  photo: { flex: 1, borderRadius: 22, overflow: 'hidden', backgroundColor: colors.neutral },
  name: { maxWidth: 64, ...textStyles.tiny, color: colors.textMid },
  bright: { color: colors.textHigh },
});
