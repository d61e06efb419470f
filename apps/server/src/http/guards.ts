import type { Context, MiddlewareHandler } from 'hono';
import { cors } from 'hono/cors';
import type { Services } from '../services.ts';
import { isOwnPage } from './isOwnPage.ts';
import { MEGABYTE, MOST_BYTES, SMALL_BYTES } from './receiveBody.ts';

/** Checks the Content-Length header: no client of ours sends a body without one. */
const limitBody =
  (maxBytes: number): MiddlewareHandler =>
  async (c, next) => {
    if (c.req.header('transfer-encoding')) return c.text('Length Required', 411);
    if (Number(c.req.header('content-length') ?? 0) > maxBytes) return c.text('Payload Too Large', 413);
    await next();
  };
export const requestLimit = limitBody(MEGABYTE);
export const strangersLimit = limitBody(SMALL_BYTES);
export const uploadLimit = limitBody(MOST_BYTES);
/** For answers of the support, with their files. */
export const answerLimit = limitBody(25 * MEGABYTE);

/**
 * Against requests from other sites (CSRF): a page may send forms and plain text anywhere, but for JSON the browser
 * asks the server first.
 */
export const requireJson: MiddlewareHandler = async (c, next) => {
  const hasBody = Number(c.req.header('content-length') ?? 0) > 0;
  if (hasBody && !/^application\/json\s*(;|$)/i.test(c.req.header('content-type') ?? '')) {
    return c.text('Unsupported Media Type', 415);
  }
  await next();
};

/** Lets our own pages read the answers: those of the application's development server come from another port. */
export const allowOwnPages = ({ origin: own }: Pick<Services, 'origin'>) =>
  cors({
    origin: (origin, c: Context) => (isOwnPage(origin, own(), c.req.header('host')) ? origin : null),
    // By "date", devices with a wrong clock tell how long something still holds.
    exposeHeaders: ['x-supabase-api-version', 'retry-after', 'date', 'etag'],
    maxAge: 600,
  });
