import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';

const PACKET_BYTES = 1400;

/** All that goes one way shares the line's speed. */
const makeLane = (bytesPerSecond: number) => {
  let freeAt = 0;
  return async (bytes: number) => {
    freeAt = Math.max(freeAt, performance.now()) + (bytes / bytesPerSecond) * 1000;
    await pause(freeAt - performance.now());
  };
};

/**
 * Opens a line as many clinics have it, which leads to a port of this machine. The delay is that of one way.
 *
 *     const line = await openSlowLine(server.url, { bytesPerSecond: 64_000, delayMs: 50 });
 *     await page.goto(line.url);
 *     line.close();
 */
export const openSlowLine = async (
  url: string,
  { bytesPerSecond, delayMs }: Record<'bytesPerSecond' | 'delayMs', number>,
) => {
  const [up, down] = [makeLane(bytesPerSecond), makeLane(bytesPerSecond)];
  const sockets = new Set<Socket>();

  const carry = async (from: Socket, to: Socket, lane: typeof up) => {
    sockets.add(from);
    try {
      for await (const data of from as AsyncIterable<Buffer>) {
        for (let start = 0; start < data.length; start += PACKET_BYTES) {
          const packet = data.subarray(start, start + PACKET_BYTES);
          await lane(packet.length);
          setTimeout(() => to.writable && to.write(packet), delayMs);
        }
      }
    } catch {
      // Either side may break off.
    }
    sockets.delete(from);
    setTimeout(() => to.end(), delayMs);
  };

  const server = createServer(async (client) => {
    client.on('error', () => {});
    // Before anything is said, both sides greet each other.
    await pause(2 * delayMs);
    const onward = connect(Number(new URL(url).port), '127.0.0.1').on('error', () => {});
    void carry(client, onward, up);
    void carry(onward, client, down);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return {
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    close: () => {
      server.close();
      for (const socket of sockets) socket.destroy();
    },
  };
};
