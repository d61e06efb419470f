import { Readable } from 'node:stream';
import type { ReadableStream } from 'node:stream/web';
import { getHTTPStatusCodeFromError } from '@trpc/server/http';
import { type Context, Hono } from 'hono';
import { answerBytes } from '../http/answerBytes.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Services } from '../services.ts';
import { fileHeaders } from './fileHeaders.ts';
import { cachingOf } from './fileKey.ts';
import type { FolderStorage } from './folderStorage.ts';
import { signedAddressesOf } from './signedAddresses.ts';

/** Answers the presigned URLs of the folder storage. Whoever has one needs no other permission. */
export const makeObjectRoutes = ({ store, objects }: Pick<Services, 'store' | 'objects'>, folder: FolderStorage) => {
  const app = new Hono();
  const addresses = signedAddressesOf(store);

  const refuse = (c: Context) => c.text('Forbidden', 403);

  app.get('*', (c) => {
    const claims = addresses.verify(c.req.url);
    if (!claims || claims.upload) return refuse(c);
    const object = objects.find(claims.key);
    if (!object) return c.notFound();
    const maxAge = Math.max(0, Number(claims.expires) - Math.floor(Date.now() / 1000));
    return answerBytes(c, {
      size: object.size_bytes,
      etag: object.etag,
      headers: { ...fileHeaders(object.content_type), 'cache-control': cachingOf(object.key, maxAge) },
      open: (range) => folder.open(object.key, range),
    });
  });

  app.put('*', async (c) => {
    const claims = addresses.verify(c.req.url);
    if (!claims?.upload) return refuse(c);
    if (c.req.header('transfer-encoding')) return c.text('Length Required', 411);
    const length = Number(c.req.header('content-length'));
    const size = Number(claims.size);
    if (length > size) return c.text('Payload Too Large', 413);
    if (length !== size || !c.req.raw.body) return c.text('Bad Request', 400);
    const part = { key: claims.key, uploadId: claims.upload, partNumber: Number(claims.part), size };
    try {
      const etag = await folder.receive(part, Readable.fromWeb(c.req.raw.body as ReadableStream));
      if (!etag) return c.notFound();
      await objects.partArrived(part);
      return c.body(null, 200, { etag: `"${etag}"` });
    } catch (error) {
      if (error instanceof ApiError) return c.text(error.code, getHTTPStatusCodeFromError(error) as 409);
      // The connection broke: nobody is left to be answered.
      if (c.req.raw.signal.aborted) return c.body(null, 400);
      throw error;
    }
  });

  return app;
};
