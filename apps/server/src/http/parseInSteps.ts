import { randomUUID } from 'node:crypto';
import { setImmediate } from 'node:timers/promises';
import { TRPCError } from '@trpc/server';

/** The JSON of `sync.upload` with one transaction: the start of its changes, what stands between them, and the end. */
const LIST = '"changes":[';
const BETWEEN = '},{"operation":';
const END = ']}]}}';

/** The size of a piece that is parsed at once, while everybody else waits. */
const PIECE_BYTES = 256 * 1024;
const MOST_AT_ONCE_BYTES = 32 * 1024 * 1024;
/**
 * Parsing takes time for the number of values, not for long texts: two hundred rows that a device brings back have some
 * thousand values, and large pictures.
 */
const MOST_VALUES_AT_ONCE = 500_000;
// Each value follows one of these characters.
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
 * Parses a large upload piece by piece; undefined when it is written in another way. A piece that ends inside of a
 * change is no valid JSON, and fails. So the result is always that of parsing the whole.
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

const parsed = new Map<string, unknown>();

/** The text of a request. If it was parsed here already, only a note, with which `takeParsed` returns the result. */
export const textOf = async (bytes: Buffer): Promise<string> => {
  const json = bytes.length > PIECE_BYTES ? await readUpload(bytes).catch(() => undefined) : undefined;
  if (!json && isTooMuchAtOnce(bytes)) throw new TRPCError({ code: 'PAYLOAD_TOO_LARGE' });
  if (!json) return bytes.toString('utf8');
  const note = randomUUID();
  parsed.set(note, json);
  // The result is fetched at once or never: a call that doesn't take it would leave it here for good.
  void setImmediate().then(() => parsed.delete(note));
  return JSON.stringify({ note });
};

export const takeParsed = (note: string): unknown => {
  const json = parsed.get(note);
  parsed.delete(note);
  return json;
};
