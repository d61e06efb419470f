import { randomUUID } from 'node:crypto';
import { setImmediate } from 'node:timers/promises';
import { TRPCError } from '@trpc/server';

/** The JSON of `sync.upload` with one transaction: the start of its changes, what stands between them, and the end. */
const LIST = '"changes":[';
const BETWEEN = '},{"operation":';
const END = ']}]}}';

/** The size of a piece that is parsed at once, while everybody else waits. */
export const PIECE_BYTES = 256 * 1024;
const MOST_AT_ONCE_BYTES = 32 * 1024 * 1024;
/**
 * Parsing takes time for the number of values, not for long texts: two hundred rows that a device brings back have some
 * thousand values, and large pictures.
 */
const MOST_VALUES_AT_ONCE = 500_000;
/** What a value takes of the memory once it is parsed, however short it was: the changes of a device have longer ones. */
const VALUE_BYTES = 40;
// Each value follows one of these characters.
const [COMMA, LIST_START, OBJECT_START] = Buffer.from(',[{');

/** Is told of memory before it is used, and may throw. */
type Take = (bytes: number) => void;

const demandParsable = (text: Buffer, take: Take): void => {
  let values = 0;
  if (text.length <= MOST_AT_ONCE_BYTES) {
    for (const byte of text) if (byte === COMMA || byte === LIST_START || byte === OBJECT_START) values += 1;
    take(Math.max(0, values * VALUE_BYTES - text.length));
    if (values <= MOST_VALUES_AT_ONCE) return;
  }
  throw new TRPCError({ code: 'PAYLOAD_TOO_LARGE' });
};

/** The text of a request that is parsed as a whole. */
export const wholeText = (text: Buffer, take: Take): string => {
  demandParsable(text, take);
  return text.toString('utf8');
};

const parsed = new Map<string, unknown>();

const noteOf = (json: unknown): string => {
  const note = randomUUID();
  parsed.set(note, json);
  // The result is fetched at once or never: a call that doesn't take it would leave it here for good.
  void setImmediate().then(() => parsed.delete(note));
  return JSON.stringify({ note });
};

/**
 * Parses an upload while it is unpacked, so that the text of a large one is never there as a whole. Returns only a note,
 * with which `takeParsed` returns the result, or the text of a small one.
 */
export const parsePieces = async (pieces: AsyncIterable<Buffer>, take: Take): Promise<string> => {
  let text: Buffer = Buffer.alloc(0);
  let json: { transactions: [{ changes: unknown[] }] } | undefined;
  /** Parses the changes up to there. A change that is cut in two is no valid JSON, and fails. */
  const parseTo = (end: number) => {
    const changes = JSON.parse(`[${wholeText(text.subarray(0, end), take)}]`);
    for (const change of changes) json?.transactions[0].changes.push(change);
    text = text.subarray(end + 1);
  };
  for await (const piece of pieces) {
    text = Buffer.concat([text, piece]);
    if (text.length <= PIECE_BYTES) continue;
    if (!json) {
      const start = text.indexOf(LIST) + LIST.length;
      json = JSON.parse(text.toString('utf8', 0, Math.min(start, PIECE_BYTES)) + END).json;
      text = text.subarray(start);
    }
    const next = text.indexOf(BETWEEN, PIECE_BYTES);
    if (next >= 0) parseTo(next + 1);
    else if (text.length > MOST_AT_ONCE_BYTES) throw new TRPCError({ code: 'PAYLOAD_TOO_LARGE' });
    await setImmediate();
  }
  if (!json) return wholeText(text, take);
  const end = text.length - END.length;
  if (text.toString('utf8', end) !== END) throw new TRPCError({ code: 'BAD_REQUEST' });
  parseTo(end);
  return noteOf(json);
};

export const takeParsed = (note: string): unknown => {
  const json = parsed.get(note);
  parsed.delete(note);
  return json;
};
