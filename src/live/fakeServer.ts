/*
 * Plays the server for a feed under test. The feed opens sockets through openSocket and its frames
 * are recorded; the test speaks back through the events of the newest socket, and gets an error if
 * none was opened.
 */
import type { FeedSocket, SocketEvents } from './feedClient';

type Frame = { action: string; topics?: string[] };

/** The server's end of every socket that a feed opens; the last one is the one that talks. */
export function createFakeServer() {
  const sockets: { events: SocketEvents; open: boolean; sent: Frame[] }[] = [];
  const last = () => {
    const socket = sockets.at(-1);
    if (!socket) throw new Error('No socket was opened.');
    return socket;
  };
  // Named so that its methods can call one another, and so that a test can switch answersPings off
  // midway: it is read at each ping.
  const server = {
    sockets,
    answersPings: true,
    openSocket(events: SocketEvents): FeedSocket {
      const socket = { events, open: false, sent: [] as Frame[] };
      sockets.push(socket);
      return {
        isOpen: () => socket.open,
        send(text) {
          const frame: Frame = JSON.parse(text);
          socket.sent.push(frame);
          if (frame.action === 'ping' && server.answersPings) {
            // The pong arrives before send returns, with no delay in between.
            server.say({ type: 'pong', serverTime: Date.now() });
          }
        },
        // Closing from the feed's side reports no loss; a test calls drop for that.
        close: () => {
          socket.open = false;
        },
      };
    },
    say: (frame: unknown) => last().events.received(JSON.stringify(frame)),
    sayText: (text: string) => last().events.received(text),
    open() {
      last().open = true;
      last().events.opened();
    },
    welcome(serverTime = Date.now()) {
      server.open();
      server.say({ type: 'welcome', serverTime });
    },
    drop: (closeCode?: number) => last().events.lost(closeCode),
    sent: () => last().sent,
  };
  return server;
}
