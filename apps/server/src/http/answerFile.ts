import { createReadStream } from 'node:fs';
import type { Context } from 'hono';
import { answerBytes } from './answerBytes.ts';

/** Answers a zip file as a download; the page that asked stays. */
export const answerFile = (
  c: Context,
  { id, name, path, size }: { id: string; name: string; path: string; size: number },
) =>
  answerBytes(c, {
    size,
    etag: id,
    headers: {
      'content-type': 'application/zip',
      'content-disposition': `attachment; filename="backup.zip"; filename*=UTF-8''${encodeURIComponent(name)}`,
      'cache-control': 'no-store',
    },
    open: (range) => createReadStream(path, range),
  });
