/*
 * Stacks the orb, a title with its text, and whatever the caller adds, in one centred column. The
 * tone reaches only the orb, so the caller has to choose words that match it. A card with a
 * balance is offered beside the column, for use among its children.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Row } from '../Row';
import { colors, textStyles } from '../theme';
import { Orb, type OrbTone } from './Orb';

type Props = {
  tone: OrbTone;
  /**
   * Moves the orb alone; title and text change at once.
   */
  animate: boolean;
  title: string;
  text: string;
  /** A screen reader tells of a new title by itself. */
  isLive?: boolean;
  children: ReactNode;
};

/** How money on its way is doing, and under it what is known of that. */
export function StatusColumn({ tone, animate, title, text, isLive = false, children }: Props) {
  // The orb's key mounts it anew when the tone changes, which lets the disc land on `received`. A
  // new title or text under the same tone leaves its pulse running.
  return (
    <View style={styles.column}>
      <Orb key={tone} tone={tone} animate={animate} />
      <View style={styles.heading}>
        <Text
          accessibilityRole="header"
          accessibilityLiveRegion={isLive ? 'polite' : 'none'}
          style={styles.title}
        >
          {title}
        </Text>
        <Text style={styles.text}>{text}</Text>
      </View>
      {children}
    </View>
  );
}

/**
 * Shows `amount` as it comes, so the caller formats it. The card stretches itself, since a column
 * that centres its children would otherwise shrink it to its content.
 */
export const BalanceNow = ({ amount }: { amount: string }) => (
  <View style={styles.balance}>
    <Row label="Murn balance" value={amount} />
  </View>
);

const styles = StyleSheet.create({
  column: { alignItems: 'center', gap: 20, paddingTop: 8 },
  heading: { alignItems: 'center', gap: 6 },
  title: { ...textStyles.title, textAlign: 'center', color: colors.textHigh },
  text: { ...textStyles.body, maxWidth: 330, textAlign: 'center', color: colors.textMid },
  balance: {
    alignSelf: 'stretch',
    paddingHorizontal: 16,
    borderRadius: 20,
    backgroundColor: colors.neutral,
  },
});
