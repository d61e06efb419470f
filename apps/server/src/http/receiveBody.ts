import type { IncomingMessage } from 'node:http';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { TooManyWaiting } from '../limits/makeTurns.ts';
import { OBJECTS_PATH } from '../objects/signedAddresses.ts';

export const MEGABYTE = 1024 * 1024;

/** Only the analytics take more from strangers. */
export const SMALL_BYTES = 16 * 1024;
const EVENTS_PATH = '/batch/';
/** Of somebody at work: a device that was offline for days uploads tens of thousands of changes at once. */
export const MOST_BYTES = 64 * MEGABYTE;

const STRANGERS_SEND_WITHIN_MS = 30_000;
/** On a slow line, a large body may take an hour, but it hardly stands still for so long. */
const LONGEST_SILENCE_MS = 2 * MINUTE_MS;

/**
 * A smaller body counts as much: what the server notes about its request takes half of that. And of equal ones the oldest
 * goes first, so that those that never end keep no room from people behind the same address.
 */
const LEAST_BYTES = 64 * 1024;

/** Room in the memory, which a request has until it is answered. */
type Place = { take(bytes: number): boolean };

export type ReceivedRequest = IncomingMessage & { rawBody?: Buffer; place?: Place };

const mostBytesFor = ({ url = '' }: IncomingMessage, isStranger: boolean): number => {
  if (isStranger) return url === EVENTS_PATH ? MEGABYTE : SMALL_BYTES;
  // Files go to the disk while they arrive.
  return url.startsWith(`${OBJECTS_PATH}/`) ? 0 : MOST_BYTES;
};

/** Gives up the request, and its connection, when the body doesn't come in time. */
const watchOver = (request: IncomingMessage, isStranger: boolean): void => {
  const { socket } = request;
  if (isStranger) {
    const late = setTimeout(() => request.destroy(), STRANGERS_SEND_WITHIN_MS);
    request.once('close', () => clearTimeout(late));
  } else {
    socket.setTimeout(LONGEST_SILENCE_MS);
    request.once('end', () => socket.setTimeout(0));
  }
};

const readWhole = async (request: IncomingMessage): Promise<Buffer> => {
  const pieces: Buffer[] = [];
  for await (const piece of request as AsyncIterable<Buffer>) pieces.push(piece);
  return Buffer.concat(pieces);
};

/**
 * Reads the body of a request into `rawBody`, once there is room for all of it. Larger ones are left to the routes, which
 * refuse them, and read no more of them than they must.
 */
export const receiveBody = async (request: ReceivedRequest, place: Place, isStranger: boolean): Promise<void> => {
  const length = Number(request.headers['content-length'] ?? 0);
  if (!length) return;
  watchOver(request, isStranger);
  const isRead = length <= mostBytesFor(request, isStranger);
  if (!place.take(Math.max(isRead ? length : 0, LEAST_BYTES))) throw new TooManyWaiting();
  if (!isRead) return;
  Object.assign(request, { rawBody: await readWhole(request), place });
};
