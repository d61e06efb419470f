import type { WebSocket } from 'ws';

/**
 * The half of the RSocket protocol that a sync client speaks to: one set-up, and one stream at a time that flows no faster
 * than the client asks.
 */
const FrameType = {
  Setup: 1,
  Keepalive: 3,
  RequestStream: 6,
  RequestN: 8,
  Cancel: 9,
  Payload: 10,
  Error: 11,
} as const;
const Flag = { Metadata: 0x100, Respond: 0x80, Resume: 0x80, Follows: 0x80, Complete: 0x40, Next: 0x20 } as const;
const ErrorCode = { RejectedSetup: 0x003, ConnectionError: 0x101, ApplicationError: 0x201 } as const;

const CONNECTION = 0;
const HEADER_BYTES = 6;
/** Behind the header stands how much was received; whatever else a client sends with it would have to be sent back. */
const KEEPALIVE_BYTES = HEADER_BYTES + 8;

/** What a client asks for, as it was sent: it may be megabytes, and nothing of it is kept once it was read. */
type Asked = { bytes: number; read(): Buffer };

type Client = {
  /** Tells that it has left. */
  signal: AbortSignal;
  /** Closes its connection. */
  cutOff(): void;
  /** A good length for the next payload, in bytes. */
  payloadLength(): number;
};

type RSocketHandlers<Session> = {
  /** Throws to refuse the client. */
  setup(metadata: unknown): Promise<Session>;
  stream(session: Session, asked: Asked, client: Client): AsyncIterable<Uint8Array>;
};

/** The first frame holds a token and little more; who sent it is known only then. */
const MOST_SETUP_BYTES = 16 * 1024;

/** A connection without any stream is closed after this time. */
const ASK_WITHIN_MS = 10_000;

const header = (streamId: number, type: number, flags = 0, bodyBytes = 0) => {
  const frame = Buffer.alloc(HEADER_BYTES + bodyBytes);
  frame.writeUInt32BE(streamId, 0);
  frame.writeUInt16BE((type << 10) | flags, 4);
  return frame;
};

const readPayload = (frame: Buffer, start: number, flags: number) => {
  if (!(flags & Flag.Metadata)) return { metadata: Buffer.alloc(0), data: frame.subarray(start) };
  const length = frame.readUIntBE(start, 3);
  const end = start + 3 + length;
  return { metadata: frame.subarray(start + 3, end), data: frame.subarray(end) };
};

/** `signal` tells that the client has left before it was read. */
const makeAsked = (sent: Buffer, signal: AbortSignal): Asked => {
  let kept: Buffer | undefined = sent;
  const take = () => {
    const data = kept;
    kept = undefined;
    return data;
  };
  signal.addEventListener('abort', take);
  return { bytes: sent.length, read: () => take() ?? Buffer.alloc(0) };
};

/**
 * Clients close a connection on which no whole message came for 30 seconds, and what was cut off on its way is sent anew.
 * So payloads are short until a client has read one within the second time, and longer ones come in parts. Also the slowest
 * connection on which people still work, of 8 kB a second, carries twice this in half a minute, packed or not.
 */
const SHORT_PAYLOAD_BYTES = 64 * 1024;
const READ_AT_ONCE_MS = 1000;

/** How many more payloads a client wants, and the wait for more. It asks for another one whenever it has read one. */
class Credit {
  #wake = () => {};
  #unread: { sentAt: number; length: number }[] = [];
  payloadLength = SHORT_PAYLOAD_BYTES;

  constructor(
    private granted: number,
    signal: AbortSignal,
  ) {
    signal.addEventListener('abort', () => this.grant(Number.POSITIVE_INFINITY));
  }

  grant(count: number) {
    this.granted += count;
    this.#wake();
    const read = this.#unread.splice(0, count).at(-1);
    if (!read || read.length < this.payloadLength) return;
    if (performance.now() - read.sentAt < READ_AT_ONCE_MS) this.payloadLength *= 2;
  }

  async take(length: number) {
    while (this.granted <= 0) await new Promise<void>((resolve) => (this.#wake = resolve));
    this.granted -= 1;
    this.#unread.push({ sentAt: performance.now(), length });
  }
}

export const serveRSocket = <Session>(socket: WebSocket, handlers: RSocketHandlers<Session>) => {
  const streams = new Map<number, { credit: Credit; abort: AbortController }>();
  let session: Promise<Session> | undefined;
  const cutOff = () => socket.terminate();
  let leaving = setTimeout(cutOff, ASK_WITHIN_MS);

  const fail = (streamId: number, code: number, message: string) => {
    const frame = header(streamId, FrameType.Error, 0, 4);
    frame.writeUInt32BE(code, HEADER_BYTES);
    if (socket.readyState === socket.OPEN) socket.send(Buffer.concat([frame, Buffer.from(message)]));
  };

  /**
   * Waits until a slow connection has taken the frame, or the client has gone: the payloads that a client may ask for
   * at once can be many megabytes.
   */
  const sendWhole = (frame: Buffer) => new Promise<void>((resolve) => socket.send(frame, () => resolve()));

  const sendPayload = async (streamId: number, payload: Uint8Array, mostBytes: number) => {
    let left = payload;
    do {
      const part = left.subarray(0, mostBytes);
      left = left.subarray(mostBytes);
      const flags = Flag.Next | (left.length > 0 ? Flag.Follows : 0);
      await sendWhole(Buffer.concat([header(streamId, FrameType.Payload, flags), part]));
    } while (left.length > 0);
  };

  const setUp = (frame: Buffer, flags: number) => {
    if (session || frame.length > MOST_SETUP_BYTES) throw new Error('Invalid set-up');
    let at = HEADER_BYTES + 12;
    if (flags & Flag.Resume) at += 2 + frame.readUInt16BE(at);
    // The types of what follows: clients send nothing but JSON.
    for (let type = 0; type < 2; type++) at += 1 + frame.readUInt8(at);
    session = handlers.setup(JSON.parse(readPayload(frame, at, flags).metadata.toString('utf8')));
    session.catch((error: Error) => {
      fail(CONNECTION, ErrorCode.RejectedSetup, error.message);
      socket.close();
    });
  };

  const openStream = (streamId: number, frame: Buffer, flags: number) => {
    if (streams.size > 0) throw new Error('Another stream is open');
    const abort = new AbortController();
    const { signal } = abort;
    const credit = new Credit(frame.readUInt32BE(HEADER_BYTES), signal);
    streams.set(streamId, { credit, abort });
    clearTimeout(leaving);
    const { data } = readPayload(frame, HEADER_BYTES + 4, flags);
    return answer(streamId, makeAsked(data, signal), credit, signal);
  };

  /** Apart from `openStream`, whose frame would else be kept for the hours that a stream stays open. */
  const answer = async (streamId: number, asked: Asked, credit: Credit, signal: AbortSignal) => {
    try {
      // The set-up and the first request arrive together.
      const opened = await session;
      if (opened === undefined) throw new Error('No set-up');
      const client = { signal, cutOff, payloadLength: () => credit.payloadLength };
      // The next payload is made while this one is packed.
      let sending = Promise.resolve();
      for await (const payload of handlers.stream(opened, asked, client)) {
        await credit.take(payload.length);
        if (signal.aborted) return;
        await sending;
        sending = sendPayload(streamId, payload, 2 * credit.payloadLength);
      }
      await sending;
      if (!signal.aborted) socket.send(header(streamId, FrameType.Payload, Flag.Complete));
    } catch (error) {
      if (signal.aborted) return;
      fail(streamId, ErrorCode.ApplicationError, error instanceof Error ? error.message : 'Failed');
    } finally {
      streams.delete(streamId);
      if (streams.size === 0 && socket.readyState === socket.OPEN) leaving = setTimeout(cutOff, ASK_WITHIN_MS);
    }
  };

  const receive = async (frame: Buffer) => {
    const streamId = frame.readUInt32BE(0);
    const typeAndFlags = frame.readUInt16BE(4);
    const flags = typeAndFlags & 0x3ff;
    switch (typeAndFlags >> 10) {
      case FrameType.Setup:
        return setUp(frame, flags);
      case FrameType.Keepalive: {
        if (!(flags & Flag.Respond)) return;
        const answer = Buffer.from(frame.subarray(0, KEEPALIVE_BYTES));
        answer.writeUInt16BE(FrameType.Keepalive << 10, 4);
        return socket.send(answer);
      }
      case FrameType.RequestStream:
        return openStream(streamId, frame, flags);
      case FrameType.RequestN:
        return streams.get(streamId)?.credit.grant(frame.readUInt32BE(HEADER_BYTES));
      case FrameType.Cancel:
        return streams.get(streamId)?.abort.abort();
    }
  };

  socket.on('message', (message) => {
    if (socket.readyState !== socket.OPEN) return;
    // Whatever a client sends, it ends its own connection at most.
    receive(message as Buffer).catch((error: Error) => {
      fail(CONNECTION, ErrorCode.ConnectionError, error.message);
      socket.close();
    });
  });
  socket.on('error', () => socket.terminate());
  socket.on('close', () => {
    clearTimeout(leaving);
    for (const { abort } of streams.values()) abort.abort();
  });
};
