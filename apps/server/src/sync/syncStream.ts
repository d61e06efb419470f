import { once } from 'node:events';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { HOUR_MS } from '@quorvelane/domain/durations';
import { type WebSocket, WebSocketServer } from 'ws';
import { z } from 'zod';
import { arriveInTurn } from '../http/arriveInTurn.ts';
import { callerAddress } from '../http/callerAddress.ts';
import { isOwnPage } from '../http/isOwnPage.ts';
import type { ReceivedRequest } from '../http/receiveBody.ts';
import { reportFailure } from '../http/reportFailure.ts';
import { makeRoom } from '../limits/makeRoom.ts';
import { makeShares } from '../limits/makeShares.ts';
import { networkOf } from '../limits/networkOf.ts';
import { makeOpenLimit } from '../limits/openLimit.ts';
import { serverStarts } from '../restore/serverStarts.ts';
import type { Services } from '../services.ts';
import { checkpointsOf } from './stream/checkpoints.ts';
import { gzipped, packMessages } from './stream/packing.ts';
import { clientIdSchema, readStreamRequest } from './stream/readStreamRequest.ts';
import { serveRSocket } from './stream/rsocket.ts';
import { type StreamToken, streamTokensOf } from './stream/streamTokens.ts';
import { syncLines } from './stream/syncLines.ts';
import { tidyLog } from './stream/tidyLog.ts';
import { toBson } from './stream/toBson.ts';
import { tokenHolds } from './stream/tokenHolds.ts';

const STREAM_PATH = '/sync/stream';
const BSON_STREAM = 'application/vnd.powersync.bson-stream';
const MAX_REQUEST_BYTES = 4_000_000;
/** For all messages together that have begun to arrive or wait to be read, and for connections on which none has come yet. */
const UNFINISHED_BYTES = 8 * MAX_REQUEST_BYTES;
const NEW_CONNECTION_BYTES = 16 * 1024;
/** What Node reads of a connection at once, if there is as much: then more is likely to wait. */
const MOST_READ_AT_ONCE = 64 * 1024;
const TIDY_EVERY_MS = HOUR_MS;
/** Over HTTP, nothing tells how fast a device gets them, and one that is cut off on its way was sent for nothing. */
const HTTP_LINE_BYTES = 500_000;
/** A clinic's computers may all be signed in as one person. */
const STREAMS_OF_EACH_USER = 50;

const checkpointRequest = z.object({
  client_id: clientIdSchema,
  checkpoint_request_id: z.coerce.number().int().nonnegative(),
});

/** Somebody who opens many streams at once holds up only their own. */
const inShareOf = makeShares();

/** The client asks for a new token when it reads `PSYNC_S2101`. */
const REFUSED = '[PSYNC_S2101] The token is not valid';

class InvalidRequest extends Error {}

const check = <T>(read: () => T): T => {
  try {
    return read();
  } catch {
    throw new InvalidRequest('The request is not valid');
  }
};

const readRequest = <T>({ rawBody }: ReceivedRequest, read: (text: Buffer) => T): T =>
  check(() => {
    if (!rawBody || rawBody.length > MAX_REQUEST_BYTES) throw new InvalidRequest();
    return read(rawBody);
  });

/**
 * Reads the request of a stream, which may name megabytes of buckets, and drops its body: a stream stays open for hours.
 * That of a client who leaves before is dropped at once, since its memory is no longer counted.
 */
const readInTurn = async (request: ReceivedRequest, userId: string) => {
  const { socket } = request;
  const drop = () => {
    request.rawBody = undefined;
  };
  socket.once('close', drop);
  try {
    return await inShareOf(userId, () => readRequest(request, readStreamRequest));
  } finally {
    socket.off('close', drop);
    drop();
  }
};

const answerJson = (response: ServerResponse, status: number, body: object) =>
  response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(body));

/** For the application's development server on another port of this machine. */
const allowOwnPages = ({ headers: { origin, host } }: IncomingMessage, response: ServerResponse, own: string) => {
  if (!origin || !isOwnPage(origin, own, host)) return;
  response.setHeader('access-control-allow-origin', origin);
  response.setHeader('access-control-allow-headers', 'authorization, content-type, x-user-agent');
  response.setHeader('vary', 'origin');
};

type Route = (request: ReceivedRequest, response: ServerResponse, token: StreamToken) => unknown;

/** The stream of changes to the devices, over WebSocket and over plain HTTP. */
export const makeSyncStream = (services: Services) => {
  const tokens = streamTokensOf(services.store);
  const checkpoints = checkpointsOf(services.store);
  const sockets = new WebSocketServer({
    noServer: true,
    maxPayload: MAX_REQUEST_BYTES,
    perMessageDeflate: { serverNoContextTakeover: true, clientNoContextTakeover: true },
  });
  const responses = new Set<AbortController>();
  const streams = makeOpenLimit('sync streams of one account', STREAMS_OF_EACH_USER);
  const unfinished = makeRoom('memory for messages to the sync stream', UNFINISHED_BYTES);

  /** Bounds what arrives of messages that never end, also from strangers: they show who they are in the first one. */
  const countArrivals = (client: WebSocket, socket: Duplex, network: string) => {
    const enter = () => unfinished.enter(network, () => socket.destroy());
    let place = enter();
    if (!place.take(NEW_CONNECTION_BYTES)) return socket.destroy();
    // Before the client's own listener, which may find the message's end in the same bytes.
    socket.prependListener('data', ({ length }: Buffer) => {
      if (!place.take(length)) return void socket.destroy();
      if (length < MOST_READ_AT_ONCE) return;
      client.pause();
      void arriveInTurn(network).then(() => client.resume());
    });
    client.on('message', () => {
      place.leave();
      place = enter();
    });
    client.on('close', () => place.leave());
  };

  const closing = new AbortController();
  const tidy = () =>
    tidyLog(services.store, closing.signal).catch((error: Error) => reportFailure('Tidying the sync log', error));
  void tidy();
  const tidying = setInterval(tidy, TIDY_EVERY_MS).unref();

  const admit = async (authorization: unknown): Promise<StreamToken | undefined> => {
    const token = await tokens.verify(String(authorization).replace(/^(Token|Bearer) /, ''));
    if (!token || !tokenHolds(services, token)) return undefined;
    // A device looks at the start that its token names before it uses the token; that of a banned user doesn't.
    if (!token.isForBanned) serverStarts(services.store).noteMet(token.sessionId);
    return token;
  };

  const streamOver: Route = async (request, response, token) => {
    const wanted = await readInTurn(request, token.userId);
    const isBson = request.headers.accept?.includes(BSON_STREAM);
    const isPacked = /\bgzip\b(?!\s*;\s*q=0)/.test(String(request.headers['accept-encoding']));
    response.writeHead(200, {
      'content-type': isBson ? BSON_STREAM : 'application/x-ndjson',
      // Else nginx would keep what is short until more has come.
      'x-accel-buffering': 'no',
      ...(isPacked ? { 'content-encoding': 'gzip' } : {}),
    });
    response.flushHeaders();
    const abort = new AbortController();
    responses.add(abort);
    response.on('close', () => abort.abort());
    const leave = streams.enter(token.userId, () => response.destroy());
    request.place?.leave();
    if (closing.signal.aborted) abort.abort();
    const write = isBson ? toBson : (line: object) => Buffer.from(`${JSON.stringify(line)}\n`);
    const lines = async function* () {
      for await (const line of syncLines(services, token, wanted, abort.signal, () => HTTP_LINE_BYTES))
        yield write(line);
    };
    try {
      for await (const piece of isPacked ? gzipped(lines()) : lines()) {
        const isTaken = response.write(piece);
        if (!isTaken && !abort.signal.aborted) await once(response, 'drain', { signal: abort.signal });
      }
    } finally {
      leave();
      responses.delete(abort);
      response.end();
    }
  };

  const routes: Record<string, Record<string, Route>> = {
    [STREAM_PATH]: { POST: streamOver },
    '/write-checkpoint2.json': {
      GET: (request, response, token) => {
        const clientId = new URL(request.url ?? '', services.origin()).searchParams.get('client_id') ?? '';
        const number = checkpoints.confirmUploads(token.userId, clientId);
        answerJson(response, 200, { data: { write_checkpoint: String(number) } });
      },
    },
    '/sync/checkpoint-request': {
      POST: async (request, response, token) => {
        const wanted = readRequest(request, (text) => checkpointRequest.parse(JSON.parse(String(text))));
        const number = checkpoints.confirmUploads(token.userId, wanted.client_id, wanted.checkpoint_request_id);
        answerJson(response, 200, { data: { checkpoint_request_id: String(number) } });
      },
    },
  };

  return {
    /** Returns false for requests that are not about the stream. */
    handleRequest: (request: IncomingMessage, response: ServerResponse): boolean => {
      const methods = routes[request.url?.replace(/\?.*$/, '') ?? ''];
      if (!methods) return false;
      allowOwnPages(request, response, services.origin());
      const route = methods[request.method ?? ''];
      if (!route) {
        response.writeHead(request.method === 'OPTIONS' ? 204 : 405).end();
        return true;
      }
      const answer = async () => {
        const token = await admit(request.headers.authorization);
        if (!token) return answerJson(response, 401, { error: { code: 'PSYNC_S2101', description: REFUSED } });
        await route(request, response, token);
      };
      answer().catch((error: Error) => {
        if (error.name === 'AbortError') return;
        const isInvalid = error instanceof InvalidRequest;
        if (!isInvalid) reportFailure(`${request.method} ${request.url}`, error);
        if (response.headersSent) response.destroy();
        else
          answerJson(response, isInvalid ? 400 : 500, { error: { code: isInvalid ? 'PSYNC_S2001' : 'PSYNC_S2000' } });
      });
      return true;
    },

    handleUpgrade: (request: ReceivedRequest, socket: Duplex, head: Buffer): boolean => {
      // Nobody would close a socket that is opened while the server ends, and the server would wait for it for ever.
      if (closing.signal.aborted || request.url?.replace(/\?.*$/, '') !== STREAM_PATH) return false;
      sockets.handleUpgrade(request, socket, head, (client) => {
        const network = networkOf(callerAddress(request, services));
        countArrivals(client, socket, network);
        packMessages(client, network, MAX_REQUEST_BYTES);
        serveRSocket<StreamToken>(client, {
          setup: async (metadata) => {
            const token = await admit((metadata as { token?: unknown } | undefined)?.token);
            if (!token || client.readyState !== client.OPEN) throw new Error(REFUSED);
            // Only now is it no stranger's any more: these could else keep thousands of connections open.
            client.on(
              'close',
              streams.enter(token.userId, () => client.terminate()),
            );
            request.place?.leave();
            return token;
          },
          async *stream(token, asked, { signal, cutOff, payloadLength }) {
            const place = unfinished.enter(token.userId, cutOff);
            try {
              if (!place.take(asked.bytes)) return cutOff();
              const wanted = await inShareOf(token.userId, () => check(() => readStreamRequest(asked.read())));
              place.leave();
              for await (const line of syncLines(services, token, wanted, signal, payloadLength)) {
                yield toBson(line);
              }
            } catch (error) {
              if (error instanceof InvalidRequest) throw error;
              if (!closing.signal.aborted) reportFailure(STREAM_PATH, error);
              throw new Error('The stream failed');
            } finally {
              place.leave();
            }
          },
        });
      });
      return true;
    },

    close: () => {
      closing.abort();
      clearInterval(tidying);
      for (const client of sockets.clients) client.terminate();
      for (const response of responses) response.abort();
    },
  };
};
