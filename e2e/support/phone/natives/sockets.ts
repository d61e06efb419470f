/*
 * Gives React Native real connections through `ws`. The application chooses a number for each
 * socket; its calls find the socket by that number in `sockets`, and events carry it back through
 * `host.emit`. An entry lasts from `connect` until the close event, and calls for a number without
 * one do nothing.
 */
import { type ClientOptions, type RawData, WebSocket } from 'ws';
import type { Host, Members } from './host.ts';

/** React Native's WebSockets, by which the sync brings the clinic's data. */
export const socketModules = (host: Host): Record<string, Members> => {
  const sockets = new Map<number, WebSocket>();
  return {
    WebSocketModule: {
      connect: (url: string, protocols: string[] | null, { headers }: ClientOptions, id: number) => {
        const fail = (message: string) => host.emit('websocketFailed', { id, message });
        // The failure is emitted only after `connect` has returned, as a real one would be.
        if (!host.hasNetwork) return void setImmediate(fail, 'Unable to resolve host');
        const socket = new WebSocket(host.reach(url), [...(protocols ?? [])], {
          headers: { ...headers },
        });
        sockets.set(id, socket);
        socket.on('open', () => host.emit('websocketOpen', { id, protocol: socket.protocol }));
        // The cast to `Buffer` holds as long as the socket keeps the default `binaryType` of `ws`.
        socket.on('message', (data: RawData, isBinary: boolean) =>
          host.emit('websocketMessage', {
            id,
            type: isBinary ? 'binary' : 'text',
            data: (data as Buffer).toString(isBinary ? 'base64' : 'utf8'),
          }),
        );
        socket.on('close', (code, reason) => {
          sockets.delete(id);
          host.emit('websocketClosed', { id, code, reason: String(reason) });
        });
        // `ws` emits close after an error, so a refused connection gives `websocketFailed` and
        // then `websocketClosed`, which removes the entry.
        socket.on('error', ({ message }) => fail(message));
      },
      send: (text: string, id: number) => sockets.get(id)?.send(text),
      sendBinary: (base64: string, id: number) => sockets.get(id)?.send(Buffer.from(base64, 'base64')),
      // The code of a normal end is the only one that an application may give.
      close: (_code: number, _reason: string, id: number) => sockets.get(id)?.close(),
      ping: (id: number) => sockets.get(id)?.ping(),
    },
  };
};
