import { randomUUID } from 'node:crypto';
import { setImmediate } from 'node:timers/promises';
import { TRPCError } from '@trpc/server';

/** How `sync.upload` is sent, with one transaction. */
const LIST = '"changes":[';
const BETWEEN = '},{"operation":';
const END = ']}]}}';

/** Parsed at once: everybody else waits meanwhile. */
const PIECE_BYTES = 256 * 1024;
const MOST_AT_ONCE_BYTES = 32 * 1024 * 1024;
/** These take the time, not long texts: two hundred rows that are brought back have some thousands, and large pictures. */
const MOST_VALUES_AT_ONCE = 500_000;
// Each value comes after one of these.
const [COMMA, LIST_START, OBJECT_START] = Buffer.from(',[{');

const isTooMuchAtOnce = (bytes: Buffer): boolean => {
  if (bytes.length > MOST_AT_ONCE_BYTES) return true;
  if (bytes.length <= MOST_VALUES_AT_ONCE) return false;
  let values = 0;
  for (const byte of bytes) {
    if (byte === COMMA || byte === LIST_START || byte === OBJECT_START) values += 1;
    if (values > MOST_VALUES_AT_ONCE) return true;
  }
  return false;
};

/**
 * Reads a large upload piece by piece; undefined when it is written in another way. Where a piece ends inside of a change,
 * it is no JSON, so what is read is what all of it says.
 */
const readUpload = async (bytes: Buffer): Promise<unknown> => {
  const start = bytes.indexOf(LIST) + LIST.length;
  const end = bytes.length - END.length;
  if (start < LIST.length || start > PIECE_BYTES || bytes.toString('utf8', end) !== END) return undefined;
  const { json } = JSON.parse(bytes.toString('utf8', 0, start) + END);
  if (json?.transactions?.length !== 1) return undefined;
  const { changes } = json.transactions[0];
  for (let from = start; from < end; ) {
    const next = bytes.indexOf(BETWEEN, from + PIECE_BYTES);
    const to = next < 0 ? end : next + 1;
    if (isTooMuchAtOnce(bytes.subarray(from, to))) return undefined;
    for (const change of JSON.parse(`[${bytes.toString('utf8', from, to)}]`)) changes.push(change);
    from = to + 1;
    await setImmediate();
  }
  return json;
};

const read = new Map<string, unknown>();

/** The text of a request, or of a note that leads to what was read of it already (see `takeRead`). */
export const textOf = async (bytes: Buffer): Promise<string> => {
  const json = bytes.length > PIECE_BYTES ? await readUpload(bytes).catch(() => undefined) : undefined;
  if (!json && isTooMuchAtOnce(bytes)) throw new TRPCError({ code: 'PAYLOAD_TOO_LARGE' });
  if (!json) return bytes.toString('utf8');
  const note = randomUUID();
  read.set(note, json);
  // It is fetched at once or never: a call that looks for something else would leave it here for good.
  void setImmediate().then(() => read.delete(note));
  return JSON.stringify({ note });
};

export const takeRead = (note: string): unknown => {
  const json = read.get(note);
  read.delete(note);
  return json;
};
