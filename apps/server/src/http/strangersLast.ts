import { type IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { MAX_UPLOAD_BYTES } from '@quorvelane/domain/upload';
import { WIDGET_PATH } from '../helpdesk/widgetRoutes.ts';
import { widgetUserOf } from '../helpdesk/widgetUserOf.ts';
import { rest } from '../jobs/inSteps.ts';
import { beganLately } from '../limits/beganLately.ts';
import { makePace } from '../limits/makePace.ts';
import { makeRoom, type Room } from '../limits/makeRoom.ts';
import { makeTurns, TooManyWaiting, type Waiting } from '../limits/makeTurns.ts';
import { networkOf } from '../limits/networkOf.ts';
import { networksAtWorkOf } from '../limits/networksAtWork.ts';
import { OBJECTS_PATH, signedAddressesOf } from '../objects/signedAddresses.ts';
import type { Services } from '../services.ts';
import { streamTokensOf } from '../sync/stream/streamTokens.ts';
import { tokenHolds } from '../sync/stream/tokenHolds.ts';
import { bearerToken } from './bearerToken.ts';
import { callerAddress } from './callerAddress.ts';
import { BESIDE_BODY_BYTES, MEGABYTE, type ReceivedRequest, receiveBody } from './receiveBody.ts';
import { reportFailure } from './reportFailure.ts';

/** Of each network, which may be a phone company's. Waiting for so many requests takes some seconds. */
const MOST_WAITING = 2000;
const TRY_AGAIN_SECONDS = 10;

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

/**
 * What the largest import takes beside its text: it also came packed, which phones do less tightly than browsers, and
 * short values take more once they are parsed.
 */
const BESIDE_LARGEST_TEXT = 24 * MEGABYTE;
/**
 * The memory for requests of people at work, and what is made of them: the largest import, and beside it what others save
 * meanwhile. Applying an upload takes some three times as much, and all must fit into a server with 1 GB.
 */
const ROOM_AT_WORK = MAX_UPLOAD_BYTES + BESIDE_LARGEST_TEXT + 16 * MEGABYTE;
/**
 * For what people at work are still sending: more than two of the largest imports, which come packed. On a slow line one
 * takes an hour. Meanwhile it keeps no room from those who have sent all of theirs, nor has to give way to them.
 */
const ROOM_TO_ARRIVE_AT_WORK = 64 * MEGABYTE;
/** For strangers who wait for an answer, and as much for bodies that have not arrived whole: many never do. */
const ROOM_OF_STRANGERS = 32 * MEGABYTE;
/** What a request without a body takes. */
const REQUEST_BYTES = 8 * 1024;

/** Several calls of /trpc may come in one request. */
const callsIn = (url: string): number => url.replace(/\?.*$/s, '').split(/,|%2C/i).length;

/** Of a session that may have expired overnight: its device has nothing else to show who it is. */
const isRenewal = ({ url = '' }: IncomingMessage): boolean => url.startsWith('/auth/v1/token?grant_type=refresh_token');

/**
 * Somebody who is at work, counted by their account or network; `waiting` is their place in the line, if they must wait.
 * `newAccountId` is set in the first two weeks.
 */
type Member = { counted: string; newAccountId?: string; waiting?: Waiting };

/**
 * Answers whoever is signed in at once, and strangers one after the other: between two of them, everybody who is at
 * work is served. A stranger's request is only received until its turn comes, not taken apart. So thousands of them
 * cost a clinic some milliseconds. The networks take turns, and so do signing in, calls and pages: what somebody does
 * behind the same address holds nobody up for long.
 *
 * All requests together have a bounded part of the memory, and so have those of strangers. Whoever finds none comes back:
 * the application then tries again, as after a failure of the network.
 *
 * A stranger only needs an address for mail to be signed in. So whoever asks for more than a device does waits as well,
 * and accounts in their first two weeks are counted together if they come from one network.
 */
export const makeStrangersLast = (services: Services) => {
  const takeTurn = makeTurns('requests of strangers, one network', 1, MOST_WAITING);
  const roomAtWork = makeRoom('memory for requests at work', ROOM_AT_WORK);
  const roomOfStrangers = makeRoom('memory for strangers who wait', ROOM_OF_STRANGERS);
  const arrivals = { isForArrivals: true };
  const toArriveAtWork = makeRoom('memory for what people at work are sending', ROOM_TO_ARRIVE_AT_WORK, arrivals);
  const toArriveOfStrangers = makeRoom('memory for what strangers are sending', ROOM_OF_STRANGERS, arrivals);
  const callsAtOnce = makePace('calls that are answered at once', CALLS_AT_ONCE, ANOTHER_CALL_MS);
  const unanswered = new WeakMap<Duplex, number>();
  const newSenders = new Map<string, { counted: string; requests: number }>();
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

  /** Undefined for strangers. */
  const findMember = (request: IncomingMessage): Member | undefined => {
    const { url = '' } = request;
    const network = networkFrom(request);
    // Pictures are fetched without a token, by addresses that only members get.
    const isPicture = url.startsWith(`${OBJECTS_PATH}/`);
    const accountId = isPicture ? undefined : accountIdOf(request);
    const account = accountId && services.accounts.findAccount({ id: accountId });
    if (isPicture ? !addresses.verify(`${services.origin()}${url}`) : !account) return undefined;
    const isKnown = account && !beganLately(account);
    if (isKnown) networksAtWork.note(network);
    const newAccountId = isKnown ? undefined : accountId;
    const counted = isKnown ? account.id : `${network} ${isPicture}`;
    if (!callsAtOnce.take(counted, callsIn(url))) return { counted, newAccountId };
    return { counted, newAccountId, waiting: { key: accountId ?? network, kind: isPicture ? 'pictures' : 'work' } };
  };

  /**
   * Whose memory a request takes. All of one new account are counted by the network where it began to send: else it could
   * keep everybody's imports out from ten networks, which one customer may have.
   */
  const holderOf = ({ counted, newAccountId }: Member, answer: ServerResponse | Duplex): string => {
    if (!newAccountId) return counted;
    const sender = newSenders.get(newAccountId) ?? { counted, requests: 0 };
    newSenders.set(newAccountId, sender);
    sender.requests++;
    answer.on('close', () => {
      sender.requests--;
      if (sender.requests === 0) newSenders.delete(newAccountId);
    });
    return sender.counted;
  };

  const inTurn = (waiting: Waiting, work: () => unknown) =>
    takeTurn(async () => {
      await work();
      await rest();
    }, waiting);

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
    // Else the rest of the body would still be awaited, and kept.
    answer.on('finish', () => request.complete || request.destroy());
    // The sign-in client would sign its user out after any refusal but this, which it takes for a fault of the network.
    if (isRenewal(request)) return void answer.writeHead(503, { 'retry-after': String(TRY_AGAIN_SECONDS) }).end();
    const message = `Too many tries. Try again in ${TRY_AGAIN_SECONDS} seconds.`;
    answer
      .writeHead(429, { 'content-type': 'application/json', 'retry-after': String(TRY_AGAIN_SECONDS) })
      .end(JSON.stringify({ code: 'over_request_rate_limit', message }));
  };

  return {
    /** Calls `serve` at once or in its turn, unless the client leaves before. `answer` is the socket of an upgrade. */
    receive: async (request: ReceivedRequest, answer: ServerResponse | Duplex, serve: () => void): Promise<void> => {
      if (!takesTurns(request, answer)) return;
      const { socket } = request;
      let member = findMember(request);
      const hasBody = Number(request.headers['content-length'] ?? 0) > 0;
      if (member && !member.waiting && !hasBody) return serve();

      const gone = new AbortController();
      answer.on('close', () => gone.abort());
      const { signal } = gone;
      let isServed = false;
      const begin = () => {
        isServed = true;
        serve();
      };
      const giveUp = () => {
        if (request.complete && !isServed) refuse(request, answer);
        else if (!(answer instanceof ServerResponse && answer.headersSent)) socket.destroy();
      };
      const enter = (room: Room, key: string) => {
        const place = room.enter(key, giveUp);
        answer.on('close', place.leave);
        if (!place.take(REQUEST_BYTES)) throw new TooManyWaiting();
        return place;
      };

      const kind = isRenewal(request) ? 'renewal' : /^\/(auth\/v1|trpc)\//.exec(request.url ?? '')?.[1];
      const stranger: Waiting = { key: networkFrom(request), kind, signal };
      try {
        let holder = member ? holderOf(member, answer) : stranger.key;
        let place = enter(member ? roomAtWork : roomOfStrangers, holder);
        const token = bearerToken(request.headers);
        if (!member && token) {
          // A genuine token may be unknown since the server's last start.
          await inTurn(stranger, () => services.accounts.readAccessToken(token));
          member = findMember(request);
          if (member) {
            place.leave();
            holder = holderOf(member, answer);
            place = enter(roomAtWork, holder);
          }
        }
        request.place = place;
        if (hasBody) {
          const arriving = enter(member ? toArriveAtWork : toArriveOfStrangers, holder);
          await receiveBody(request, arriving, holder, !member);
          if (member || request.rawBody) {
            arriving.leave();
            const beside = member ? BESIDE_BODY_BYTES : 0;
            if (!place.take(beside + (request.rawBody?.length ?? 0))) throw new TooManyWaiting();
          }
        }
        if (member && !member.waiting) return begin();
        // Answers behind the first one on a connection aren't told of its end.
        await inTurn(member?.waiting ? { ...member.waiting, signal } : stranger, () => socket.destroyed || begin());
      } catch (error) {
        const isCutOff = request.destroyed && !request.complete;
        if (signal.aborted || isCutOff) return;
        if (error instanceof TooManyWaiting) return refuse(request, answer);
        reportFailure(`${request.method} ${request.url}`, error as Error);
        answer.destroy();
      }
    },
  };
};
