import { createReadStream } from 'node:fs';
import { Readable } from 'node:stream';
import type { Context } from 'hono';
import { readRange } from '../objects/readRange.ts';

/** Answers a zip file as a download that can go on where it was cut off; the page that asked stays. */
export const answerFile = (
  c: Context,
  { id, name, path, size }: { id: string; name: string; path: string; size: number },
) => {
  const headers = {
    'content-type': 'application/zip',
    'content-disposition': `attachment; filename="backup.zip"; filename*=UTF-8''${encodeURIComponent(name)}`,
    'cache-control': 'no-store',
    'accept-ranges': 'bytes',
    etag: `"${id}"`,
  };
  const range = readRange(c.req.header('range'), size);
  if (range === 'beyond') return c.body(null, 416, { ...headers, 'content-range': `bytes */${size}` });
  const { start, end } = range ?? { start: 0, end: size - 1 };
  const parts = {
    'content-length': String(end - start + 1),
    ...(range && { 'content-range': `bytes ${start}-${end}/${size}` }),
  };
  const status = range ? 206 : 200;
  if (c.req.method === 'HEAD') return c.body(null, status, { ...headers, ...parts });
  const content = Readable.toWeb(createReadStream(path, { start, end })) as globalThis.ReadableStream;
  return c.body(content, status, { ...headers, ...parts });
};
