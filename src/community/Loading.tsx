import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { LeaderCardSkeleton } from '../people/ranking/LeaderCard';

type Props = { label: string; children: ReactNode };

/** Says to a screen reader what its bones stand for. */
export const Loading = ({ label, children }: Props) => (
  <View accessible accessibilityRole="progressbar" accessibilityLabel={label} aria-busy>
    {children}
  </View>
);

type LeadersProps = { label: string; count: number; amount?: boolean };

export const LeaderSkeleton = ({ label, count, amount }: LeadersProps) => (
  <Loading label={label}>
    <View style={styles.list}>
      {Array.from({ length: count }, (_, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same
        <LeaderCardSkeleton key={at} amount={amount} />
      ))}
    </View>
  </Loading>
);

const styles = StyleSheet.create({ list: { gap: 8 } });
