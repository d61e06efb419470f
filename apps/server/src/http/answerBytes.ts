import { Readable } from 'node:stream';
import type { Context } from 'hono';

type Bytes = {
  size: number;
  etag: string;
  headers: Record<string, string>;
  open(range: { start: number; end: number }): Readable;
};

/**
 * The bytes that a Range header asks for, both ends included; undefined: all of them, also for what is no single range.
 *
 *     readRange('bytes=-5', 20) // { start: 15, end: 19 }
 */
const readRange = (header: string | undefined, size: number): { start: number; end: number } | 'beyond' | undefined => {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (!from && !to) return undefined;
  const start = from ? Number(from) : Math.max(0, size - Number(to));
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
  return start > end ? 'beyond' : { start, end };
};

/** Answers bytes, or only the requested range of them: a download can go on where it was cut off. */
export const answerBytes = (c: Context, { size, open, ...file }: Bytes) => {
  const etag = `"${file.etag}"`;
  const headers = { ...file.headers, etag, 'accept-ranges': 'bytes' };
  const isSame = [undefined, etag].includes(c.req.header('if-range'));
  const range = isSame ? readRange(c.req.header('range'), size) : undefined;
  if (range === 'beyond') return c.body(null, 416, { ...headers, 'content-range': `bytes */${size}` });
  const { start, end } = range ?? { start: 0, end: size - 1 };
  const parts = {
    'content-length': String(end - start + 1),
    ...(range && { 'content-range': `bytes ${start}-${end}/${size}` }),
  };
  const status = range ? 206 : 200;
  if (c.req.method === 'HEAD') return c.body(null, status, { ...headers, ...parts });
  const content = Readable.toWeb(open({ start, end })) as globalThis.ReadableStream;
  return c.body(content, status, { ...headers, ...parts });
};
