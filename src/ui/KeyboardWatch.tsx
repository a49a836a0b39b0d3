import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { KeyboardProvider, useKeyboardHandler } from 'react-native-keyboard-controller';
import { createListeners } from '../lib/listeners';
import { keyboardMotion } from './keyboardMotion';

const changed = createListeners();
let wanted = false;

/** The library behind it is a large one, so it waits for the first touch, or the first field. */
export function watchKeyboard() {
  if (wanted) return;
  wanted = true;
  changed.emit();
}

/** Follows the keyboard for the whole app, sheets included. Mounted once. */
export function KeyboardWatch() {
  const watching = useSyncExternalStore(
    changed.add,
    () => wanted,
    () => false,
  );
  if (!watching) return null;
  return (
    <View style={styles.nowhere}>
      <KeyboardProvider>
        <Follower />
      </KeyboardProvider>
    </View>
  );
}

function Follower(): null {
  const follow = ({ height }: { height: number }) => {
    'worklet';
    keyboardMotion.set(height);
  };
  useKeyboardHandler({ onMove: follow, onInteractive: follow, onEnd: follow }, []);
  return null;
}

const styles = StyleSheet.create({ nowhere: { position: 'absolute', pointerEvents: 'none' } });
