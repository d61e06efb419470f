import type { IncomingMessage } from 'node:http';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { TooManyWaiting } from '../limits/makeTurns.ts';
import { OBJECTS_PATH } from '../objects/signedAddresses.ts';
import { arriveInTurn } from './arriveInTurn.ts';

export const MEGABYTE = 1024 * 1024;

/** Only the analytics take more from strangers. */
export const SMALL_BYTES = 16 * 1024;
const EVENTS_PATH = '/batch/';
/** Of somebody at work: a device that was offline for days uploads tens of thousands of changes at once. */
export const MOST_BYTES = 64 * MEGABYTE;

const STRANGERS_SEND_WITHIN_MS = 30_000;
/** On a slow line, a large body may take an hour, but it hardly stands still for so long. */
const LONGEST_SILENCE_MS = 2 * MINUTE_MS;

/** Counted beside each body: what the server notes about its request takes half of that. */
export const BESIDE_BODY_BYTES = 64 * 1024;
/** What Node keeps beside each piece of a body, also of one that is sent byte by byte. */
const BESIDE_PIECE_BYTES = 256;

/** Room in the memory, which a request has until it is answered. */
type Place = { take(bytes: number): boolean; leave(): void };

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

const readWhole = async (request: IncomingMessage, place: Place, sender: string): Promise<Buffer> => {
  const pieces: Buffer[] = [];
  // Whoever finds no room is still to be told: the iterator would else destroy the request without its connection.
  for await (const piece of request.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>) {
    if (!place.take(piece.length + BESIDE_PIECE_BYTES)) throw new TooManyWaiting();
    pieces.push(piece);
    // Most bodies come in one piece, and needn't wait. The last one of many does, too, before they are joined.
    if (pieces.length > 1) await arriveInTurn(sender);
  }
  return Buffer.concat(pieces);
};

/**
 * Reads the body of a request into `rawBody`. Room is taken for what has arrived, since anybody can announce megabytes and
 * send nothing. Larger bodies are left to the routes, which refuse them, and read no more of them than they must.
 */
export const receiveBody = async (
  request: ReceivedRequest,
  place: Place,
  sender: string,
  isStranger: boolean,
): Promise<void> => {
  watchOver(request, isStranger);
  if (!place.take(BESIDE_BODY_BYTES)) throw new TooManyWaiting();
  const length = Number(request.headers['content-length']);
  if (length <= mostBytesFor(request, isStranger)) request.rawBody = await readWhole(request, place, sender);
};
