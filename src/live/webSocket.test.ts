/*
 * Checks the give-up path with React Native's real WebSocket over a mocked native module.
 */
import { DeviceEventEmitter, NativeModules } from 'react-native';
import { openWebSocket } from './webSocket';

// Clearing the mock after the first close means the 1000 seen at the end can only come from the
// late open event, whose id must match the one given to connect.
test('a socket given up while it connects is closed once it opens', () => {
  const { default: WebSocket } = jest.requireActual('react-native/Libraries/WebSocket/WebSocket');
  Object.assign(globalThis, { WebSocket });
  const { WebSocketModule } = NativeModules;
  const opened = jest.fn();
  openWebSocket('wss://murn.test/ws', { opened, received: () => {}, lost: () => {} }).close();
  WebSocketModule.close.mockClear();
  const id = WebSocketModule.connect.mock.lastCall[3];
  DeviceEventEmitter.emit('websocketOpen', { id, protocol: '' });
  expect(WebSocketModule.close.mock.calls).toEqual([[1000, '', id]]);
  expect(opened).not.toHaveBeenCalled();
});
