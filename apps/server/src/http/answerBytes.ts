import { Readable } from 'node:stream';
import type { Context } from 'hono';
import { readRange } from '../objects/readRange.ts';

type Bytes = {
  size: number;
  etag: string;
  headers: Record<string, string>;
  open(range: { start: number; end: number }): Readable;
};

/** Answers bytes, or the part of them that was asked for: a download can go on where it was cut off. */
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
