import type { HttpBindings } from '@hono/node-server';
import { fetchRequestHandler } from '@trpc/server/adapters/fetch';
import { Hono, type Context as HonoContext, type MiddlewareHandler } from 'hono';
import { except } from 'hono/combine';
import { HTTPException } from 'hono/http-exception';
import { makeAnalyticsRoutes } from '../analytics/analyticsRoutes.ts';
import { type AuthOptions, makeAuthRoutes } from '../auth/authRoutes.ts';
import { remoteAddress } from '../auth/routes/request.ts';
import { BACKUPS_PATH, makeDownloadRoute } from '../backups/downloadRoute.ts';
import { makeConsentRoutes } from '../consent/consentRoutes.ts';
import { makeUploadPace } from '../limits/makeUploadPace.ts';
import { MAP_PATH, makeMapRoutes } from '../map/mapRoutes.ts';
import { makeObjectRoutes } from '../objects/objectRoutes.ts';
import { OBJECTS_PATH } from '../objects/signedAddresses.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Context } from '../procedures/base.ts';
import { appRouter } from '../router.ts';
import type { Services } from '../services.ts';
import { makeUpdateFeeds } from '../updates/updateFeeds.ts';
import { makePhoneAppRoutes } from '../website/phoneAppRoutes.ts';
import { makeWebsiteRoutes } from '../website/websiteRoutes.ts';
import { bearerToken } from './bearerToken.ts';
import { readClientHeaders } from './clientHeaders.ts';
import { allowOwnPages, requestLimit, requireJson, strangersLimit, uploadLimit } from './guards.ts';
import { makeJoinPieces } from './joinPieces.ts';
import { SMALL_BYTES } from './receiveBody.ts';
import { reportFailure } from './reportFailure.ts';
import { makeStandIns } from './standIns.ts';
import { unpacked } from './unpacked.ts';
import { makeWebBuild } from './webBuild.ts';

/** Only where all calls are: strangers could send as much to another one in the same request. */
const isSync = (c: HonoContext) => /^\/trpc\/(sync\.\w+(,|%2C|$))+$/i.test(c.req.path);

/**
 * Calls of strangers that come in one request are answered in one go, and everybody else waits. The application sends half
 * as many at most.
 */
const MOST_CALLS_AT_ONCE = 20;

/**
 * Reads the rest of a refused body: a client that is cut off while it is still sending reports a network failure, and
 * never sees the answer.
 */
const readToEnd: MiddlewareHandler = async (c, next) => {
  await next();
  const { body, bodyUsed } = c.req.raw;
  if (!body || bodyUsed || body.locked) return;
  await body.pipeTo(new WritableStream()).catch(() => {
    // The client left before the end.
  });
};

const makeContext = async (
  { accounts }: Services,
  headers: Headers,
): Promise<Omit<Context, 'services' | 'address' | 'origin' | 'upload'>> => {
  const accessToken = bearerToken(headers);
  const session = accessToken ? await accounts.verifyAccessToken(accessToken) : undefined;
  const client = readClientHeaders(headers);
  if (session) accounts.noteRequest(session.sessionId, client);
  return { accessToken, session, client };
};

export type AppOptions = AuthOptions & {
  /** The folder of the application's web build. */
  webRoot?: string;
  /** Where the application is served instead while it is developed. Links to its pages are redirected to there. */
  webAddress?: string;
};

/** Everything that the server answers over HTTP but the sync stream. */
export const makeApp = (services: Services, { webRoot, webAddress, ...auth }: AppOptions = {}) => {
  const app = new Hono();
  const ownPages = allowOwnPages(services);

  app.onError((error, c) => {
    if (error instanceof HTTPException) return error.getResponse();
    reportFailure(`${c.req.method} ${c.req.path}`, error);
    return c.text('Internal Server Error', 500);
  });

  // These routes come before `readToEnd`: of a refused file, no more is read than Node must.
  if (services.folder) {
    app.use(`${OBJECTS_PATH}/*`, ownPages);
    app.route(OBJECTS_PATH, makeObjectRoutes(services, services.folder));
  }

  app.use(readToEnd);

  app.use('/auth/v1/*', ownPages, strangersLimit);
  // The page on which people choose an account of Google or Apple sends a form.
  app.use('/auth/v1/*', except('/auth/v1/authorize', requireJson));
  app.route('/auth/v1', makeAuthRoutes(services, auth));

  app.use('/trpc/*', ownPages, requireJson, (c, next) => (isSync(c) ? uploadLimit : requestLimit)(c, next));
  const takeBytes = makeUploadPace(services);
  const joinPieces = makeJoinPieces();
  app.all('/trpc/*', async (c) => {
    const caller = await makeContext(services, c.req.raw.headers);
    if (!caller.session && !isSync(c) && Number(c.req.header('content-length') ?? 0) > SMALL_BYTES) {
      return c.text('Payload Too Large', 413);
    }
    const userId = caller.session?.userId ?? '';
    const { incoming } = c.env as HttpBindings;
    const arrived = userId && isSync(c) ? joinPieces(userId, incoming) : undefined;
    if (arrived !== undefined) return c.json({ arrived }, 202);
    const upload = { isTooMuch: false };
    const admit = (bytes: number) => {
      const { retryAfterSeconds, isTooMuch, giveBack } = takeBytes(userId, bytes);
      if (retryAfterSeconds) throw new ApiError('TOO_MANY_REQUESTS', { retryAfterSeconds });
      upload.isTooMuch = isTooMuch;
      return giveBack;
    };
    return fetchRequestHandler({
      endpoint: '/trpc',
      req: isSync(c) ? unpacked(c.req.raw, incoming, { userId, admit }) : c.req.raw,
      router: appRouter,
      // Some queries are sent by POST, so that their input stays out of addresses.
      allowMethodOverride: true,
      maxBatchSize: MOST_CALLS_AT_ONCE,
      createContext: async () => ({
        services,
        address: remoteAddress(c, services),
        origin: new URL(c.req.url).origin,
        upload,
        ...caller,
      }),
      responseMeta: () => ({ headers: { 'cache-control': 'no-store' } }),
      onError: ({ path, error }) => {
        if (error.code !== 'INTERNAL_SERVER_ERROR' || c.req.raw.signal.aborted) return;
        reportFailure(`/trpc/${path}`, error.cause ?? error);
      },
    });
  });

  for (const path of ['/batch/', '/flags/', '/c15t/*']) app.use(path, ownPages, requestLimit, requireJson);
  app.route('/', makeAnalyticsRoutes(services));
  app.route('/c15t', makeConsentRoutes(services.store));

  app.route(BACKUPS_PATH, makeDownloadRoute(services));

  app.use(`${MAP_PATH}/*`, ownPages);
  app.route(MAP_PATH, makeMapRoutes());

  app.route('/', makeStandIns(services));
  app.route('/website', makeWebsiteRoutes(services));
  app.route('/.well-known', makePhoneAppRoutes(auth.phoneAppSigners));
  app.use('/hot-updater/*', requestLimit);
  app.route('/', makeUpdateFeeds());
  const supportEmail = services.publicly?.supportEmail;
  if (webRoot) app.route('/', makeWebBuild(webRoot, { storageOrigin: services.objects.origin, supportEmail }));
  if (webAddress) app.get('*', ({ req, redirect }) => redirect(req.url.replace(new URL(req.url).origin, webAddress)));
  return app;
};
