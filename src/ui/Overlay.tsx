import { useIsFocused } from 'expo-router';
import { createContext, type ReactNode, useContext } from 'react';
// biome-ignore lint/style/noRestrictedImports: the one place that draws it.
import { Modal, type ModalProps, StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { OnTop } from './OnTop';

/** True for what is covered, be it one screen or the whole app: its layers are put away for that time. */
export const AppCovered = createContext(false);

function Covered({ children }: { children: ReactNode }) {
  const isAppCovered = useContext(AppCovered);
  const isFocused = useIsFocused();
  return <AppCovered value={isAppCovered || !isFocused}>{children}</AppCovered>;
}

/** For each stack: a layer is a window of its own, and would lie over a screen that opens later. */
export const coveredByNext = ({ children }: { children: ReactNode }) => (
  <Covered>{children}</Covered>
);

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
      <GestureHandlerRootView style={styles.fill}>
        <OnTop />
        {children}
      </GestureHandlerRootView>
    </Modal>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
