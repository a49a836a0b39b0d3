import { createContext, useContext } from 'react';
// biome-ignore lint/style/noRestrictedImports: the one place that draws it.
import { Modal, type ModalProps, StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';

/** True for what is covered, be it one screen or the whole app: its layers are put away for that time. */
export const AppCovered = createContext(false);

/** A layer over the whole window, system bars included. */
export function Overlay({ visible = true, children, ...rest }: ModalProps) {
  const covered = useContext(AppCovered);
  return (
    <Modal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      {...rest}
      visible={visible && !covered}
    >
      {/* Android gives the layer a window of its own, which gestures don't reach otherwise. */}
      <GestureHandlerRootView style={styles.fill}>{children}</GestureHandlerRootView>
    </Modal>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
