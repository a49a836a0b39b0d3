import { StyleSheet } from 'react-native';
import { Pressable } from './Pressable';

/** "Close", for a layer without such a button: in the room above its sheet or card, so that it can be hit. */
export const CloseArea = ({ onPress }: { onPress: () => void }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel="Close"
    onPress={onPress}
    style={styles.area}
  />
);

const styles = StyleSheet.create({ area: { flex: 1, alignSelf: 'stretch' } });
