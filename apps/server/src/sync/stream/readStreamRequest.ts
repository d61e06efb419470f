import { z } from 'zod';
import { valuesIn } from '../../http/parseInSteps.ts';

/** Devices send a UUID. It is kept for as long as a stream is open. */
export const clientIdSchema = z.string().max(200);

const streamRequest = z.object({
  buckets: z.array(z.object({ name: z.string(), after: z.string() })).optional(),
  client_id: clientIdSchema.optional(),
});

export type StreamRequest = z.infer<typeof streamRequest> & {
  /** The device has more buckets than those that were read. */
  hasMore?: boolean;
};

/** Most devices have about a hundred. In ten years, a clinic of fifty doctors comes to some thousand. */
export const MOST_BUCKETS = 10_000;
/** Of each bucket its name and its last operation; the rest is a handful. */
const MOST_VALUES = 4 * MOST_BUCKETS;

const LIST = '"buckets":[';
const LIST_END = ']'.charCodeAt(0);
const BUCKET_END = '}'.charCodeAt(0);

/** From the end of the last bucket that is read to that of the list. No name has a bracket. Undefined if all are read. */
const findSurplus = (text: Buffer): [start: number, end: number] | undefined => {
  const list = text.indexOf(LIST);
  if (list < 0) return undefined;
  let start = list;
  for (let count = 0; count < MOST_BUCKETS; count++) {
    start = text.indexOf(BUCKET_END, start) + 1;
    if (start === 0) return undefined;
  }
  const end = text.indexOf(LIST_END, list);
  return start < end ? [start, end] : undefined;
};

/**
 * Reads what a device asks of the stream. Everybody else waits meanwhile, so buckets beyond `MOST_BUCKETS` are cut off
 * before they are parsed. No device is refused for them: `syncLines` sends them anew.
 */
export const readStreamRequest = (text: Buffer): StreamRequest => {
  const surplus = findSurplus(text);
  const read = surplus ? Buffer.concat([text.subarray(0, surplus[0]), text.subarray(surplus[1])]) : text;
  if (valuesIn(read) > MOST_VALUES) throw new Error('No device asks for so much');
  return { ...streamRequest.parse(JSON.parse(read.toString('utf8'))), hasMore: surplus !== undefined };
};
