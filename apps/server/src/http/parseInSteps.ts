import { randomUUID } from 'node:crypto';
import { setImmediate } from 'node:timers/promises';
import { TRPCError } from '@trpc/server';

/** How `sync.upload` is sent, with one transaction. */
const LIST = '"changes":[';
const BETWEEN = '},{"operation":';
const END = ']}]}}';

/** Parsed at once: everybody else waits meanwhile. */
const PIECE_BYTES = 256 * 1024;
/** A single change may be longer than a piece, and so are rows that are brought back. Nothing honest comes near this. */
const MOST_AT_ONCE_BYTES = 8 * 1024 * 1024;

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
    if (to - from > MOST_AT_ONCE_BYTES) return undefined;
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
  if (!json && bytes.length > MOST_AT_ONCE_BYTES) throw new TRPCError({ code: 'PAYLOAD_TOO_LARGE' });
  if (!json) return bytes.toString('utf8');
  const note = randomUUID();
  read.set(note, json);
  return JSON.stringify({ note });
};

export const takeRead = (note: string): unknown => {
  const json = read.get(note);
  read.delete(note);
  return json;
};
