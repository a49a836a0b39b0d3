/*
 * Draws one outcome as a card: its mark, name, optional second line and percent, then a
 * collapsible list of holders, then the buy or sell buttons. One props object goes whole to
 * OutcomeMark and OutcomeBuyRow, which is why their types are joined in Props. The open state is
 * kept in useExpanded: it starts from the caller's default, a press on the top strip flips it, and
 * the callbacks tell the caller which way it went.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { MatchedVenues } from '../markets/MatchedVenues';
import { haptics } from '../platform/haptics';
import type { MarketOutcome } from '../server/records/markets';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { MotionCollapse } from '../ui/MotionCollapse';
import { murnAssets } from '../ui/murnAssets';
import { colors, marketCardTheme, textStyles } from '../ui/theme';
import { type MyPick, myPickBubble } from './hero/PickBubble';
import type { HolderRow } from './holders/HolderLine';
import { type HoldersStatus, TopHolders } from './holders/TopHolders';
import { OutcomeBuyRow, type OutcomeBuyRowProps } from './OutcomeBuyRow';
import { OutcomeMark, type OutcomeMarkProps } from './OutcomeMark';

type Props = OutcomeMarkProps &
  OutcomeBuyRowProps & {
    matches?: MarketOutcome;
    /** A second line under the name. */
    volume?: string;
    /** Formatted. */
    percent: string;
    holders?: readonly HolderRow[] | null;
    holdersStatus?: HoldersStatus | null;
    /** Called each time the holders open. */
    onExpand?: () => void;
    onCollapse?: () => void;
    defaultExpanded?: boolean;
    bubble?: MyPick;
  };

/**
 * One shared array, so that a card without holders hands on the same list at each drawing.
 */
const NO_HOLDERS: readonly HolderRow[] = [];

/** One outcome of a market with its price, its buttons and the people who hold it. */
export function OutcomeCard(props: Props) {
  const { name, matches, volume, percent, holdersStatus, bubble } = props;
  const holders = props.holders ?? NO_HOLDERS;
  // A status alone is enough, so the card can be opened before a single holder has come. With
  // neither, the top strip is a plain View: no arrow, no press and no button role.
  const hasHolders = holdersStatus != null || holders.length > 0;
  const { expanded, toggle } = useExpanded(props);
  const Top = hasHolders ? InteractionPressable : View;

  return (
    <View style={[styles.card, bubble && styles.underBubble]}>
      {bubble ? myPickBubble(bubble) : null}
      <Top
        {...(hasHolders && {
          accessibilityRole: 'button',
          accessibilityState: { expanded },
          onPress: toggle,
        })}
        style={styles.top}
      >
        <OutcomeMark {...props} />
        <View style={styles.texts}>
          <Text style={styles.name}>{name}</Text>
          {volume ? <Text style={styles.volume}>{volume}</Text> : null}
          <MatchedVenues matches={matches} />
        </View>
        <Text style={styles.percent}>{percent}</Text>
        {hasHolders ? (
          <View style={{ transform: [{ rotate: expanded ? '-90deg' : '90deg' }] }}>
            <Icon source={murnAssets.mIconChevronRight} size={16} />
          </View>
        ) : null}
      </Top>
      {hasHolders ? (
        <MotionCollapse open={expanded}>
          {() => <TopHolders holders={holders} status={holdersStatus ?? undefined} />}
        </MotionCollapse>
      ) : null}
      <OutcomeBuyRow {...props} />
    </View>
  );
}

/**
 * Opening through defaultExpanded calls no callback; only presses are reported.
 */
function useExpanded({ defaultExpanded = false, onExpand, onCollapse }: Props) {
  const [expanded, setExpanded] = useState(defaultExpanded);
  // Two presses may come before the card is drawn again.
  const latest = useRef(defaultExpanded);
  const set = (next: boolean) => {
    latest.current = next;
    setExpanded(next);
  };

  // Opens a card whose default turns true after its first drawing, before that change is painted.
  // A default that turns false closes nothing.
  useLayoutEffect(() => {
    if (!defaultExpanded) return;
    latest.current = true;
    setExpanded(true);
  }, [defaultExpanded]);

  const toggle = () => {
    haptics.selection();
    // Reads the ref, not the state. From closed, two quick presses give true, then false, and call
    // onExpand, then onCollapse; with the state of the last drawing both would open.
    set(!latest.current);
    if (latest.current) onExpand?.();
    else onCollapse?.();
  };
  return { expanded, toggle };
}

const styles = StyleSheet.create({
  card: { gap: 10 },
  underBubble: { paddingTop: 12 },
  top: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
  name: {
    ...textStyles.subheading,
    color: marketCardTheme.textHigh,
  },
  volume: {
    ...textStyles.caption,
    color: marketCardTheme.textMid,
  },
  percent: {
    ...textStyles.title,
    fontVariant: ['tabular-nums'],
    color: colors.textHigh,
  },
});
