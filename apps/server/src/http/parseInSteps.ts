import { randomUUID } from 'node:crypto';
import { setImmediate } from 'node:timers/promises';
import { MAX_VALUE_LENGTH } from '@quorvelane/domain/tables';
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
const VALUE_BYTES = 32;
// Each value follows one of these characters.
const [COMMA, LIST_START, OBJECT_START] = Buffer.from(',[{');

/** Is told of memory before it is used, and may throw. */
type Take = (bytes: number) => void;

/** How many values a JSON text has at most. */
export const valuesIn = (text: Buffer): number => {
  let values = 0;
  for (const byte of text) if (byte === COMMA || byte === LIST_START || byte === OBJECT_START) values += 1;
  return values;
};

const demandParsable = (text: Buffer, take: Take): void => {
  if (text.length <= MOST_AT_ONCE_BYTES) {
    const values = valuesIn(text);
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

const [QUOTE, BACKSLASH, LETTER_U] = Buffer.from('"\\u');
/** Of a character that takes several bytes, all but the first begin with the bits 10. */
const isFirstByte = (byte: number) => (byte & 0b1100_0000) !== 0b1000_0000;

/**
 * Cuts texts that are longer than any column can hold, in place, while they arrive in pieces. They stay one character too
 * long, so that their change is refused for it, but nobody has to keep and copy many megabytes until then.
 */
const makeShortener = () => {
  let isInText = false;
  let length = 0;
  /** How many of the next bytes belong to an escaped character. */
  let escaped = 0;
  return (piece: Buffer): Buffer => {
    let end = 0;
    for (const byte of piece) {
      const isCharacter = escaped === 0 && isFirstByte(byte);
      if (escaped > 0) escaped = byte === LETTER_U ? 4 : escaped - 1;
      else if (byte === BACKSLASH) escaped = 1;
      else if (byte === QUOTE) {
        isInText = !isInText;
        length = 0;
      }
      if (isInText && isCharacter) length += 1;
      // The quote at its start counts as well.
      if (length <= MAX_VALUE_LENGTH + 2) piece[end++] = byte;
    }
    return piece.subarray(0, end);
  };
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
  let shorten: ReturnType<typeof makeShortener> | undefined;
  let arrived: Buffer[] = [];
  let arrivedBytes = 0;
  const join = () => {
    text = Buffer.concat([text, ...arrived]);
    arrived = [];
    arrivedBytes = 0;
  };
  for await (const piece of pieces) {
    arrived.push(shorten?.(piece) ?? piece);
    arrivedBytes += piece.length;
    // Else a long change would be copied again with every piece.
    if (arrivedBytes <= Math.max(PIECE_BYTES, text.length)) continue;
    join();
    if (!json) {
      const start = text.indexOf(LIST) + LIST.length;
      json = JSON.parse(text.toString('utf8', 0, Math.min(start, PIECE_BYTES)) + END).json;
      text = text.subarray(start);
    }
    for (let next = text.indexOf(BETWEEN, PIECE_BYTES); next >= 0; next = text.indexOf(BETWEEN, PIECE_BYTES)) {
      parseTo(next + 1);
      await setImmediate();
    }
    if (text.length > MOST_AT_ONCE_BYTES) throw new TRPCError({ code: 'PAYLOAD_TOO_LARGE' });
    // The start of a change that is longer than all honest ones but a few, and may have such a text.
    if (text.length <= MAX_VALUE_LENGTH) shorten = undefined;
    else if (!shorten) {
      shorten = makeShortener();
      text = shorten(text);
    }
  }
  join();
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
