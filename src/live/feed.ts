/*
 * Joins the feed client to a WebSocket at the server's address, the device clock and the estimated
 * server time. The result is one shared feed, which also reconnects when the server connection
 * comes back.
 */
import { chance } from '../platform/chance';
import { heardServer, onConnectionBack } from '../server/connection';
import { API_BASE } from '../server/releaseProfile';
import { noteServerTime, serverNow } from '../server/serverClock';
import { deviceClock } from './clock';
import { createLiveFeed } from './feedClient';
import { openWebSocket } from './webSocket';

export { bookOutcomes, decidedBookSide, sameQuotes, tradeOutcomes } from './quotes';

/**
 * Replacing just the leading http keeps the s of https, which gives wss.
 */
const address = `${API_BASE.replace(/^http/, 'ws')}/ws`;

export const liveFeed = createLiveFeed({
  openSocket: (events) =>
    openWebSocket(address, {
      ...events,
      received(text) {
        heardServer();
        events.received(text);
      },
    }),
  clock: deviceClock,
  chance,
  serverClock: { serverNow, noteServerTime },
});
onConnectionBack(liveFeed.reconnect);
