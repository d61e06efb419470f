import { once } from 'node:events';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { serialize } from 'bson';
import { WebSocketServer } from 'ws';
import { z } from 'zod';
import type { Services } from '../services.ts';
import { checkpointsOf } from './stream/checkpoints.ts';
import { compactLog } from './stream/compactLog.ts';
import { serveRSocket } from './stream/rsocket.ts';
import { makeStreamTokens, type StreamToken } from './stream/streamTokens.ts';
import { syncLines } from './stream/syncLines.ts';

const STREAM_PATH = '/sync/stream';
const BSON_STREAM = 'application/vnd.powersync.bson-stream';
const MAX_REQUEST_BYTES = 4_000_000;

const streamRequest = z.object({
  buckets: z.array(z.object({ name: z.string(), after: z.string() })).optional(),
  client_id: z.string().optional(),
});
const checkpointRequest = z.object({
  client_id: z.string(),
  checkpoint_request_id: z.coerce.number().int().nonnegative(),
});

/** The client asks for a new token when it reads this mark. */
const REFUSED = '[PSYNC_S2101] The token is not valid';

const readJson = async (request: IncomingMessage): Promise<unknown> => {
  const chunks: Buffer[] = [];
  let bytes = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    bytes += chunk.length;
    if (bytes > MAX_REQUEST_BYTES) throw new Error('The request is too large');
    chunks.push(chunk);
  }
  return JSON.parse(Buffer.concat(chunks).toString('utf8'));
};

const answerJson = (response: ServerResponse, status: number, body: object) =>
  response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(body));

/** The stream of changes to the devices, over WebSocket and over plain HTTP. */
export const makeSyncStream = (services: Services) => {
  const tokens = makeStreamTokens(services.store);
  const checkpoints = checkpointsOf(services.store);
  const sockets = new WebSocketServer({ noServer: true, maxPayload: MAX_REQUEST_BYTES });
  const responses = new Set<AbortController>();
  compactLog(services.store);

  const admit = async (authorization: unknown): Promise<StreamToken | undefined> => {
    const token = await tokens.verify(String(authorization).replace(/^(Token|Bearer) /, ''));
    return token && (token.isBanned || services.accounts.isSessionOpen(token.sessionId)) ? token : undefined;
  };

  const streamOver = async (request: IncomingMessage, response: ServerResponse, token: StreamToken) => {
    const wanted = streamRequest.parse(await readJson(request));
    const isBson = request.headers.accept?.includes(BSON_STREAM);
    response.writeHead(200, { 'content-type': isBson ? BSON_STREAM : 'application/x-ndjson' });
    response.flushHeaders();
    const abort = new AbortController();
    responses.add(abort);
    response.on('close', () => abort.abort());
    try {
      for await (const line of syncLines(services, token, wanted, abort.signal)) {
        const isTaken = response.write(isBson ? serialize(line) : `${JSON.stringify(line)}\n`);
        if (!isTaken && !abort.signal.aborted) await once(response, 'drain', { signal: abort.signal });
      }
    } finally {
      responses.delete(abort);
      response.end();
    }
  };

  const routes: Record<string, (request: IncomingMessage, response: ServerResponse, token: StreamToken) => unknown> = {
    [`POST ${STREAM_PATH}`]: streamOver,
    'GET /write-checkpoint2.json': (request, response, token) => {
      const clientId = new URL(request.url ?? '', services.origin()).searchParams.get('client_id') ?? '';
      const number = checkpoints.confirmUploads(token.userId, clientId);
      answerJson(response, 200, { data: { write_checkpoint: String(number) } });
    },
    'POST /sync/checkpoint-request': async (request, response, token) => {
      const wanted = checkpointRequest.parse(await readJson(request));
      const number = checkpoints.confirmUploads(token.userId, wanted.client_id, wanted.checkpoint_request_id);
      answerJson(response, 200, { data: { checkpoint_request_id: String(number) } });
    },
  };

  return {
    /** False: the request is somebody else's. */
    handleRequest: (request: IncomingMessage, response: ServerResponse): boolean => {
      const route = routes[`${request.method} ${request.url?.replace(/\?.*$/, '')}`];
      if (!route) return false;
      const answer = async () => {
        const token = await admit(request.headers.authorization);
        if (!token) return answerJson(response, 401, { error: { code: 'PSYNC_S2101', description: REFUSED } });
        await route(request, response, token);
      };
      answer().catch((error: Error) => {
        if (error.name === 'AbortError') return;
        if (response.headersSent) response.destroy();
        else answerJson(response, 400, { error: { code: 'PSYNC_S2001', description: 'The request is not valid' } });
      });
      return true;
    },

    handleUpgrade: (request: IncomingMessage, socket: Duplex, head: Buffer): boolean => {
      if (request.url?.replace(/\?.*$/, '') !== STREAM_PATH) return false;
      sockets.handleUpgrade(request, socket, head, (client) =>
        serveRSocket<StreamToken>(client, {
          setup: async (metadata) => {
            const token = await admit((metadata as { token?: unknown } | undefined)?.token);
            if (!token) throw new Error(REFUSED);
            return token;
          },
          async *stream(token, wanted, signal) {
            for await (const line of syncLines(services, token, streamRequest.parse(wanted), signal)) {
              yield serialize(line);
            }
          },
        }),
      );
      return true;
    },

    close: () => {
      for (const client of sockets.clients) client.terminate();
      for (const response of responses) response.abort();
    },
  };
};
