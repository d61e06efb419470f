/** The stream's question whether the other side is still there (a keepalive of RSocket): a server answers it at once. */
const QUESTION = new Uint8Array([0, 0, 0, 0, 0x0c, 0x80, 0, 0, 0, 0, 0, 0, 0, 0]);
const ANSWER_LIMIT_MS = 8000;

/** Whether a server hears and answers on a WebSocket. Some filters open one, and then let nothing through. */
export const doWebSocketsPass = (server: string): Promise<boolean> =>
  new Promise((resolve) => {
    const socket = new WebSocket(`${server.replace(/^http/, 'ws')}/sync/stream`);
    const end = (passes: boolean) => {
      clearTimeout(timer);
      resolve(passes);
      socket.close();
    };
    const timer = setTimeout(end, ANSWER_LIMIT_MS, false);
    socket.onopen = () => socket.send(QUESTION);
    socket.onmessage = () => end(true);
    socket.onerror = () => end(false);
    socket.onclose = () => end(false);
  });
