import { connect, createServer, type Socket } from 'node:net';

/** A TCP proxy before a server on this machine, with connections that can be cut. */
export const openBadLine = async (serverPort: number) => {
  const sockets = new Set<Socket>();
  let isUp = true;
  let isAnswering = true;

  const line = createServer((near) => {
    if (!isUp) return near.destroy();
    const far = connect(serverPort, '127.0.0.1');
    for (const [socket, other] of [
      [near, far],
      [far, near],
    ] as const) {
      sockets.add(socket);
      // Whatever ends one half ends the other.
      socket.on('error', () => other.destroy());
      socket.on('close', () => {
        sockets.delete(socket);
        other.destroy();
      });
    }
    near.on('data', (bytes) => far.write(bytes));
    far.on('data', (bytes) => isAnswering && near.write(bytes));
  });
  await new Promise<void>((resolve) => line.listen(0, '127.0.0.1', resolve));
  const address = line.address();
  if (!address || typeof address === 'string') throw new Error('No port');

  const cut = () => {
    isUp = false;
    for (const socket of sockets) socket.destroy();
  };
  return {
    url: `http://localhost:${address.port}`,
    cut,
    /** What is sent now still arrives, but no answer comes back. */
    loseAnswers: () => {
      isAnswering = false;
    },
    mend: () => {
      isUp = true;
      isAnswering = true;
    },
    close: () => {
      cut();
      return new Promise<void>((resolve) => line.close(() => resolve()));
    },
  };
};

export type BadLine = Awaited<ReturnType<typeof openBadLine>>;
