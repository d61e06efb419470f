import { type IncomingMessage, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import { WIDGET_PATH } from '../helpdesk/widgetRoutes.ts';
import { widgetUserOf } from '../helpdesk/widgetUserOf.ts';
import { rest } from '../jobs/inSteps.ts';
import { makeTurns, TooManyWaiting, type Waiting } from '../limits/makeTurns.ts';
import { networkOf } from '../limits/networkOf.ts';
import { makeOpenLimit } from '../limits/openLimit.ts';
import { OBJECTS_PATH, signedAddressesOf } from '../objects/signedAddresses.ts';
import type { Services } from '../services.ts';
import { streamTokensOf } from '../sync/stream/streamTokens.ts';
import { tokenHolds } from '../sync/stream/tokenHolds.ts';
import { atWork } from './atWork.ts';
import { bearerToken } from './bearerToken.ts';
import { reportFailure } from './reportFailure.ts';

/** Of each network, which may be a phone company's. Waiting for so many requests takes some seconds. */
const MOST_WAITING = 2000;
const TRY_AGAIN_SECONDS = 10;
/** Connections of each network on which nobody has shown a session. */
const MOST_CONNECTIONS = 4000;

/** Only the analytics take more from strangers. */
export const SMALL_BYTES = 64 * 1024;
const EVENTS_PATH = '/batch/';
const MOST_BYTES = 1024 * 1024;
const LARGE_BODIES_AT_ONCE = 20;

const readWhole = async (request: IncomingMessage): Promise<Buffer> => {
  const chunks: Buffer[] = [];
  for await (const chunk of request as AsyncIterable<Buffer>) chunks.push(chunk);
  return Buffer.concat(chunks);
};

/**
 * Answers whoever is signed in at once, and strangers one after the other: between two of them, everybody who is at
 * work is served. A stranger's request is only received until its turn comes, not taken apart. So thousands of them
 * cost a clinic some milliseconds. The networks take turns, and so do signing in, calls and pages: what somebody does
 * behind the same address holds nobody up for long.
 */
export const makeStrangersLast = (services: Services) => {
  const takeTurn = makeTurns(1, MOST_WAITING);
  const receiveLarge = makeTurns(LARGE_BODIES_AT_ONCE, MOST_WAITING);
  const connections = makeOpenLimit(MOST_CONNECTIONS);
  /** Connections whose request has arrived whole: somebody waits there for an answer. */
  const awaited = new WeakSet<Duplex>();
  const streamTokens = streamTokensOf(services.store);
  const addresses = signedAddressesOf(services.store);

  const isKnown = ({ url = '', headers }: IncomingMessage): boolean => {
    // Pictures are fetched without a token, by addresses that only members get.
    if (url.startsWith(`${OBJECTS_PATH}/`)) return addresses.verify(`${services.origin()}${url}`) !== undefined;
    const token = headers.authorization?.replace(/^(Bearer|Token) /i, '');
    if (!token) return false;
    if (services.accounts.isKnown(token)) return true;
    const stream = streamTokens.find(token);
    if (stream) return tokenHolds(services, stream);
    return url.startsWith(WIDGET_PATH) && widgetUserOf(services, token) !== undefined;
  };

  const isAtWork = (request: IncomingMessage): boolean => {
    const isIt = isKnown(request);
    if (isIt) atWork.add(request.socket);
    return isIt;
  };

  const inTurn = (waiting: Waiting, work: () => unknown) =>
    takeTurn(async () => {
      await work();
      await rest();
    }, waiting);

  const readBody = async (request: IncomingMessage, waiting: Waiting): Promise<void> => {
    const length = Number(request.headers['content-length'] ?? 0);
    const isLarge = length > SMALL_BYTES;
    // The routes refuse other large ones, and read no more of them than they must.
    if (!length || length > MOST_BYTES || (isLarge && request.url !== EVENTS_PATH)) return;
    const read = async () => void Object.assign(request, { rawBody: await readWhole(request) });
    await (isLarge ? receiveLarge(read, waiting) : read());
  };

  const refuse = (answer: ServerResponse | Duplex): void => {
    if (!(answer instanceof ServerResponse)) return void answer.destroy();
    const message = `Too many tries. Try again in ${TRY_AGAIN_SECONDS} seconds.`;
    answer
      .writeHead(429, { 'content-type': 'application/json', 'retry-after': String(TRY_AGAIN_SECONDS) })
      .end(JSON.stringify({ code: 'over_request_rate_limit', message }));
  };

  return {
    /** Closes the oldest idle connection of strangers when one network opens too many. */
    connect: (socket: Socket): void => {
      const close = () => atWork.has(socket) || awaited.has(socket) || socket.destroy();
      socket.on('close', connections.enter(networkOf(socket.remoteAddress ?? ''), close));
    },

    /** Calls `serve` at once or in its turn, unless the client leaves before. `answer` is the socket of an upgrade. */
    receive: async (request: IncomingMessage, answer: ServerResponse | Duplex, serve: () => void): Promise<void> => {
      if (isAtWork(request)) return serve();
      const gone = new AbortController();
      answer.on('close', () => {
        gone.abort();
        awaited.delete(request.socket);
      });
      const waiting: Waiting = {
        key: networkOf(request.socket.remoteAddress ?? ''),
        kind: /^\/(auth\/v1|trpc)\//.exec(request.url ?? '')?.[1],
        signal: gone.signal,
      };
      try {
        const token = bearerToken(request.headers);
        // A genuine token may be unknown since the server's last start.
        if (token) await inTurn(waiting, () => services.accounts.readAccessToken(token));
        if (token && isAtWork(request)) return serve();
        if (answer instanceof ServerResponse) await readBody(request, waiting);
        awaited.add(request.socket);
        await inTurn(waiting, serve);
      } catch (error) {
        if (gone.signal.aborted || request.errored) return;
        if (error instanceof TooManyWaiting) return refuse(answer);
        reportFailure(`${request.method} ${request.url}`, error as Error);
        answer.destroy();
      }
    },
  };
};
