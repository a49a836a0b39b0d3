/*
 * Draws a card with a row for each wallet address the account has, showing it through `shortId`
 * beside a button that copies the whole address. The rows come from a fixed list, EVM before
 * Solana, and an entry without an address is left out.
 */
import { StyleSheet, Text, View } from 'react-native';
import { copyText } from '../platform/clipboard';
import type { MeAccount } from '../server/records/people';
import { shortId } from '../ui/steps/steps';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { CopyButton } from './CopyButton';

/** The account's own wallets, for whoever wants to look them up. */
export function WalletAddresses({ wallets }: Pick<MeAccount, 'wallets'>) {
  // Optional chaining lets `wallets` be missing: both addresses are then undefined, no row is
  // drawn, and the card is left without content.
  const rows = [
    { label: 'EVM wallet', address: wallets?.evm },
    { label: 'Solana wallet', address: wallets?.solana },
  ];
  // The accessibility label carries the full address, since the visible text holds only its short
  // form.
  return (
    <View style={styles.card}>
      {rows.map(({ label, address }, place) =>
        address ? (
          <View key={label} style={[styles.row, place > 0 && styles.ruled]}>
            <View style={styles.texts}>
              <Text style={styles.label}>{label}</Text>
              <Text accessibilityLabel={address} role="group" style={styles.address}>
                {shortId(address)}
              </Text>
            </View>
            <CopyButton copy={() => copyText(address)} spoken={`Copy ${label} address`} />
          </View>
        ) : null,
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { ...CARD_SURFACE, borderRadius: 24, backgroundColor: colors.white },
  row: { padding: 16, flexDirection: 'row', alignItems: 'center', gap: 12 },
  ruled: { borderTopWidth: 1, borderTopColor: colors.borderLow },
  texts: { flex: 1, gap: 2 },
  label: { ...textStyles.subheading, color: colors.textHigh },
  address: { ...textStyles.caption, color: colors.textMid },
});
