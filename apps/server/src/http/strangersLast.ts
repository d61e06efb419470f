import { type IncomingMessage, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import { WIDGET_PATH } from '../helpdesk/widgetRoutes.ts';
import { widgetUserOf } from '../helpdesk/widgetUserOf.ts';
import { rest } from '../jobs/inSteps.ts';
import { beganLately } from '../limits/beganLately.ts';
import { makePace } from '../limits/makePace.ts';
import { makeTurns, TooManyWaiting, type Waiting } from '../limits/makeTurns.ts';
import { networkOf } from '../limits/networkOf.ts';
import { networksAtWorkOf } from '../limits/networksAtWork.ts';
import { makeOpenLimit } from '../limits/openLimit.ts';
import { OBJECTS_PATH, signedAddressesOf } from '../objects/signedAddresses.ts';
import type { Services } from '../services.ts';
import { streamTokensOf } from '../sync/stream/streamTokens.ts';
import { tokenHolds } from '../sync/stream/tokenHolds.ts';
import { atWork } from './atWork.ts';
import { bearerToken } from './bearerToken.ts';
import { callerAddress } from './callerAddress.ts';
import { reportFailure } from './reportFailure.ts';

/** Of each network, which may be a phone company's. Waiting for so many requests takes some seconds. */
const MOST_WAITING = 2000;
const TRY_AGAIN_SECONDS = 10;
/** Connections of each network on which nobody has shown a session. */
const MOST_CONNECTIONS = 4000;

/**
 * Calls that are answered at once to those who are signed in, and the pause until there is room for another one. Devices
 * ask for less, but for some moments.
 */
const CALLS_AT_ONCE = 200;
const ANOTHER_CALL_MS = 5;

/**
 * Requests that are unanswered on one connection. Browsers send the next one only after the answer, but it may be noticed
 * a moment before that answer's end.
 */
const MOST_UNANSWERED = 3;

/** Only the analytics take more from strangers. */
export const SMALL_BYTES = 64 * 1024;
const EVENTS_PATH = '/batch/';
const MOST_BYTES = 1024 * 1024;
const LARGE_BODIES_AT_ONCE = 20;

/** Several calls of /trpc may come in one request. */
const callsIn = (url: string): number => url.replace(/\?.*$/s, '').split(/,|%2C/i).length;

/** Of a session that may have expired overnight: its device has nothing else to show who it is. */
const isRenewal = ({ url = '' }: IncomingMessage): boolean => url.startsWith('/auth/v1/token?grant_type=refresh_token');

/** The place of those who don't wait. */
const AT_ONCE: Waiting = { key: '' };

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
 *
 * A stranger only needs an address for mail to be signed in. So whoever asks for more than a device does waits as well,
 * and accounts in their first two weeks are counted together if they come from one network.
 */
export const makeStrangersLast = (services: Services) => {
  const takeTurn = makeTurns('requests of strangers, one network', 1, MOST_WAITING);
  const receiveLarge = makeTurns('large requests of strangers, one network', LARGE_BODIES_AT_ONCE, MOST_WAITING);
  const connections = makeOpenLimit('connections of strangers, one network', MOST_CONNECTIONS);
  const callsAtOnce = makePace('calls that are answered at once', CALLS_AT_ONCE, ANOTHER_CALL_MS);
  /** Connections whose request has arrived whole: somebody waits there for an answer. */
  const awaited = new WeakSet<Duplex>();
  const unanswered = new WeakMap<Duplex, number>();
  const networksAtWork = networksAtWorkOf(services.store);
  const streamTokens = streamTokensOf(services.store);
  const addresses = signedAddressesOf(services.store);

  const networkFrom = (request: IncomingMessage) => networkOf(callerAddress(request, services));

  const accountIdOf = ({ url = '', headers }: IncomingMessage): string | undefined => {
    const token = headers.authorization?.replace(/^(Bearer|Token) /i, '');
    if (!token) return undefined;
    const holder = services.accounts.findHolder(token);
    if (holder) return holder;
    const stream = streamTokens.find(token);
    if (stream) return tokenHolds(services, stream) ? stream.userId : undefined;
    return url.startsWith(WIDGET_PATH) ? widgetUserOf(services, token)?.userId : undefined;
  };

  /** Where somebody who is at work waits, if they must; undefined for strangers. */
  const placeOf = (request: IncomingMessage): Waiting | undefined => {
    const { url = '', socket } = request;
    const network = networkFrom(request);
    // Pictures are fetched without a token, by addresses that only members get.
    const isPicture = url.startsWith(`${OBJECTS_PATH}/`);
    const accountId = isPicture ? undefined : accountIdOf(request);
    const account = accountId && services.accounts.findAccount({ id: accountId });
    if (isPicture ? !addresses.verify(`${services.origin()}${url}`) : !account) return undefined;
    atWork.add(socket);
    const isKnown = account && !beganLately(account);
    if (isKnown) networksAtWork.note(network);
    const counted = isKnown ? account.id : `${network} ${isPicture}`;
    if (!callsAtOnce.take(counted, callsIn(url))) return AT_ONCE;
    return { key: accountId ?? network, kind: isPicture ? 'pictures' : 'work' };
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

  /** False, and the connection closed, for whoever sends thousands of requests without waiting (HTTP pipelining). */
  const takesTurns = ({ socket }: IncomingMessage, answer: ServerResponse | Duplex): boolean => {
    const count = (change: number) => {
      const now = (unanswered.get(socket) ?? 0) + change;
      unanswered.set(socket, now);
      return now;
    };
    if (socket.destroyed || count(1) > MOST_UNANSWERED) socket.destroy();
    else answer.on('close', () => count(-1));
    return !socket.destroyed;
  };

  const refuse = (request: IncomingMessage, answer: ServerResponse | Duplex): void => {
    if (!(answer instanceof ServerResponse)) return void answer.destroy();
    // The sign-in client would sign its user out after any refusal but this, which it takes for a fault of the network.
    if (isRenewal(request)) return void answer.writeHead(503, { 'retry-after': String(TRY_AGAIN_SECONDS) }).end();
    const message = `Too many tries. Try again in ${TRY_AGAIN_SECONDS} seconds.`;
    answer
      .writeHead(429, { 'content-type': 'application/json', 'retry-after': String(TRY_AGAIN_SECONDS) })
      .end(JSON.stringify({ code: 'over_request_rate_limit', message }));
  };

  /** Closes the oldest idle connection of strangers when one network opens too many. `held` ends with the connection. */
  const countConnection = (socket: Duplex, network: string, held: Duplex | ServerResponse): void => {
    const close = () => atWork.has(socket) || awaited.has(socket) || socket.destroy();
    held.on('close', connections.enter(network, close));
  };

  return {
    connect: (socket: Socket): void => {
      // A proxy's connections carry one caller after the other: `receive` counts those.
      if (!services.publicly) countConnection(socket, networkOf(socket.remoteAddress ?? ''), socket);
    },

    /** Calls `serve` at once or in its turn, unless the client leaves before. `answer` is the socket of an upgrade. */
    receive: async (request: IncomingMessage, answer: ServerResponse | Duplex, serve: () => void): Promise<void> => {
      if (!takesTurns(request, answer)) return;
      if (services.publicly) {
        atWork.delete(request.socket);
        countConnection(request.socket, networkFrom(request), answer);
      }
      let place = placeOf(request);
      if (place === AT_ONCE) return serve();
      const gone = new AbortController();
      answer.on('close', () => {
        gone.abort();
        awaited.delete(request.socket);
      });
      const { signal } = gone;
      const kind = isRenewal(request) ? 'renewal' : /^\/(auth\/v1|trpc)\//.exec(request.url ?? '')?.[1];
      const stranger: Waiting = { key: networkFrom(request), kind, signal };
      try {
        const token = bearerToken(request.headers);
        if (!place && token) {
          // A genuine token may be unknown since the server's last start.
          await inTurn(stranger, () => services.accounts.readAccessToken(token));
          place = placeOf(request);
          if (place === AT_ONCE) return serve();
        }
        if (!place && answer instanceof ServerResponse) await readBody(request, stranger);
        awaited.add(request.socket);
        // Answers behind the first one on a connection aren't told of its end.
        await inTurn(place ? { ...place, signal } : stranger, () => request.socket.destroyed || serve());
      } catch (error) {
        if (gone.signal.aborted || request.errored) return;
        if (error instanceof TooManyWaiting) return refuse(request, answer);
        reportFailure(`${request.method} ${request.url}`, error as Error);
        answer.destroy();
      }
    },
  };
};
