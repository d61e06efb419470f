import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { z } from 'zod';
import { makeOpenLimit } from '../limits/openLimit.ts';
import type { Services } from '../services.ts';
import { conversationsOf, type HelpdeskEvent } from './conversations.ts';
import { conversationToWire, messageToWire } from './toWire.ts';
import type { WidgetUser } from './widgetTokens.ts';
import { holds, widgetUserOf } from './widgetUserOf.ts';

const SOCKET_PATH = '/widget/ws';
const MAX_FRAME_BYTES = 4096;
/** A socket that doesn't join within this time is closed. */
const JOIN_WITHIN_MS = 10_000;
/** Devices send something every ten seconds. One that has lost its network stays silent, and closes nothing. */
const LONGEST_SILENCE_MS = 60_000;
/** Each window of the application has a socket of its own. */
const MOST_FOR_EACH_USER = 20;
/** A device that leaves more unread is cut off. */
const MAX_UNREAD_BYTES = 1_000_000;

const frameInput = z.discriminatedUnion('type', [
  z.object({ type: z.literal('join'), token: z.string() }),
  z.object({ type: z.literal('ping') }),
]);

const readFrame = (data: WebSocket.RawData) => {
  try {
    return frameInput.safeParse(JSON.parse(String(data))).data;
  } catch {
    return undefined;
  }
};

/** Tells each user's devices at once what happens in their conversations. */
export const makeWidgetSocket = (services: Services) => {
  const { store } = services;
  const conversations = conversationsOf(store);
  const sockets = new WebSocketServer({ noServer: true, maxPayload: MAX_FRAME_BYTES });
  const joined = new Map<WebSocket, WidgetUser>();
  const openSockets = makeOpenLimit('chats with the support of one account', MOST_FOR_EACH_USER);
  let isClosing = false;

  const send = (socket: WebSocket, frame: { type: string; data?: unknown }) => {
    if (socket.bufferedAmount > MAX_UNREAD_BYTES) socket.terminate();
    else socket.send(JSON.stringify(frame));
  };

  const toData = (event: HelpdeskEvent) =>
    event.type === 'new_message'
      ? messageToWire(event.message)
      : conversationToWire(event.conversation, conversations.lastMessageOf(event.conversation.id));

  const endListening = conversations.listen((event) => {
    const frame = { type: event.type, data: toData(event) };
    for (const [socket, { userId }] of joined) if (userId === event.userId) send(socket, frame);
  });
  const endWatching = store.afterCommit(() => {
    for (const [socket, user] of joined) {
      if (holds(services, user)) continue;
      // Removed before the socket has closed: a device that no longer answers would get everything until then.
      joined.delete(socket);
      socket.close();
    }
  });

  const serve = (socket: WebSocket) => {
    const endAfter = (ms: number) => setTimeout(() => socket.terminate(), ms);
    let leave = endAfter(JOIN_WITHIN_MS);
    socket.on('close', () => {
      clearTimeout(leave);
      joined.delete(socket);
    });
    // A frame that is too long or broken; the socket closes by itself.
    socket.on('error', () => {});
    socket.on('message', (data) => {
      if (socket.readyState !== socket.OPEN) return;
      const frame = readFrame(data);
      if (joined.has(socket)) {
        leave.refresh();
        if (frame?.type === 'ping') send(socket, { type: 'pong' });
        return;
      }
      // Strangers have one try: looking for their tokens takes time.
      const user = frame?.type === 'join' ? widgetUserOf(services, frame.token) : undefined;
      if (!user) {
        send(socket, { type: 'error' });
        return socket.close();
      }
      // Closed without an error, by which the device would take its session for ended. It tries again ever more slowly.
      if (openSockets.isFull(user.userId)) return socket.close();
      socket.on(
        'close',
        openSockets.enter(user.userId, () => socket.close()),
      );
      clearTimeout(leave);
      leave = endAfter(LONGEST_SILENCE_MS);
      joined.set(socket, user);
      send(socket, { type: 'joined' });
    });
  };

  return {
    handleUpgrade: (request: IncomingMessage, socket: Duplex, head: Buffer): boolean => {
      // Nobody would close a socket that is opened while the server ends, and the server would wait for it for ever.
      if (isClosing || request.url?.replace(/\?.*$/, '') !== SOCKET_PATH) return false;
      sockets.handleUpgrade(request, socket, head, serve);
      return true;
    },
    close: () => {
      isClosing = true;
      endListening();
      endWatching();
      for (const client of sockets.clients) client.terminate();
    },
  };
};
