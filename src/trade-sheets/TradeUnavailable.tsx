/*
 * Shows a closable sheet with a message from the caller in place of a trade, and leads back to the
 * home tab.
 */
import { StyleSheet, Text } from 'react-native';
import { openTab } from '../ui/openTab';
import { colors, textStyles } from '../ui/theme';
import { SheetFooter } from './SheetFooter';
import { SheetHeading } from './SheetHeading';
import { TradeSheet } from './TradeSheet';

/**
 * Shared by the sheet, its heading and the footer button, so each of these ways out ends in the
 * same place.
 */
const goHome = () => openTab('/home');

/** Stands for an order that the address doesn't name. */
export const TradeUnavailable = ({ message }: { message: string }) => (
  <TradeSheet
    onClose={goHome}
    footer={<SheetFooter label="Back to Home" tone="dark" onPress={goHome} />}
  >
    <SheetHeading title="Trade unavailable" onClose={goHome} />
    <Text style={styles.message}>{message}</Text>
  </TradeSheet>
);

const styles = StyleSheet.create({ message: { ...textStyles.body, color: colors.textMid } });
