import { StyleSheet } from 'react-native';
import { ErrorText } from '../../ui/ErrorText';

/** Why the last press on a card failed, under the buttons that were pressed. */
export const CardError = ({ text }: { text?: string }) => (
  <ErrorText text={text} style={styles.place} />
);

const styles = StyleSheet.create({ place: { paddingHorizontal: 16, paddingBottom: 12 } });
