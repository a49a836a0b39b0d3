/*
 * Wraps a platform WebSocket for the feed, passing open, message and loss on to three callbacks.
 * Closing replaces or clears those handlers first, so a socket given up reports nothing more, not
 * even its own end.
 */
import type { FeedSocket, SocketEvents } from './feedClient';

export function openWebSocket(
  address: string,
  { opened, received, lost }: SocketEvents,
): FeedSocket {
  const socket = new WebSocket(address);
  socket.onopen = opened;
  socket.onmessage = ({ data }) => received(data);
  socket.onclose = ({ code }) => lost(code);
  socket.onerror = () => lost();
  return {
    isOpen: () => socket.readyState === WebSocket.OPEN,
    send: (text) => socket.send(text),
    close() {
      // Android can't close one that is still connecting.
      socket.onopen = () => socket.close();
      socket.onmessage = null;
      socket.onclose = null;
      socket.onerror = null;
      socket.close();
    },
  };
}
