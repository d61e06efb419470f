import { MINUTE_MS } from '@quorvelane/domain/durations';
import { MAX_UPLOAD_BYTES } from '@quorvelane/domain/upload';
import { fetchRequestHandler } from '@trpc/server/adapters/fetch';
import { Hono, type Context as HonoContext, type MiddlewareHandler } from 'hono';
import { except } from 'hono/combine';
import { cors } from 'hono/cors';
import { HTTPException } from 'hono/http-exception';
import { makeAnalyticsPageRoute } from '../analytics/analyticsPageRoute.ts';
import { makeAnalyticsRoutes } from '../analytics/analyticsRoutes.ts';
import { type AuthOptions, makeAuthRoutes } from '../auth/authRoutes.ts';
import { remoteAddress } from '../auth/routes/request.ts';
import { BACKUPS_PATH, makeDownloadRoute } from '../backups/downloadRoute.ts';
import { DRIVE_CONSENT_PATH, makeDriveConsentRoute } from '../backups/driveConsentRoute.ts';
import { makeConsentRoutes } from '../consent/consentRoutes.ts';
import { CALENDAR_CONSENT_PATH, makeCalendarConsentRoute } from '../googleCalendar/calendarConsentRoute.ts';
import { DRIVE_PATH, makeDriveRoute } from '../googleDrive/driveRoute.ts';
import { HELPDESK_FILES_PATH, makeHelpdeskFileRoutes } from '../helpdesk/fileRoutes.ts';
import { OPERATOR_PATH } from '../helpdesk/operatorPage.ts';
import { makeOperatorRoutes } from '../helpdesk/operatorRoutes.ts';
import { makeWidgetRoutes, WIDGET_PATH } from '../helpdesk/widgetRoutes.ts';
import { makeTryLimit } from '../limits/tryLimit.ts';
import { MAP_PATH, makeMapRoutes } from '../map/mapRoutes.ts';
import { makeObjectRoutes } from '../objects/objectRoutes.ts';
import { OBJECTS_PATH } from '../objects/signedAddresses.ts';
import { makeOutboxRoute } from '../outbox/outboxRoute.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Context } from '../procedures/base.ts';
import { appRouter } from '../router.ts';
import type { Services } from '../services.ts';
import { makeUpdateFeeds } from '../updates/updateFeeds.ts';
import { makePhoneAppRoutes, type PhoneAppSigners } from '../website/phoneAppRoutes.ts';
import { makeWebsiteRoutes } from '../website/websiteRoutes.ts';
import { bearerToken } from './bearerToken.ts';
import { readClientHeaders } from './clientHeaders.ts';
import { isOwnOrigin } from './isOwnOrigin.ts';
import { reportFailure } from './reportFailure.ts';
import { SMALL_BYTES } from './strangersLast.ts';
import { unpacked } from './unpacked.ts';
import { makeWebBuild } from './webBuild.ts';

const MEGABYTE = 1024 * 1024;

/** Checks the Content-Length header: no client of ours sends a body without one. */
const limitBody =
  (maxBytes: number): MiddlewareHandler =>
  async (c, next) => {
    if (c.req.header('transfer-encoding')) return c.text('Length Required', 411);
    if (Number(c.req.header('content-length') ?? 0) > maxBytes) return c.text('Payload Too Large', 413);
    await next();
  };
const requestLimit = limitBody(MEGABYTE);
const strangersLimit = limitBody(SMALL_BYTES);
// A device that was offline for days uploads tens of thousands of changes at once.
const uploadLimit = limitBody(64 * MEGABYTE);
/** For answers of the support, with their files. */
const answerLimit = limitBody(25 * MEGABYTE);
/** The bytes that each user may upload: several imports of all that a large clinic has. Reading them takes time. */
const UPLOADED_IN_TEN_MINUTES = 3 * MAX_UPLOAD_BYTES;
/** Only where all calls are: strangers could send as much to another one in the same request. */
const isSync = (c: HonoContext) => /^\/trpc\/(sync\.\w+(,|%2C|$))+$/i.test(c.req.path);

/**
 * All calls of a request are answered in one go, and everybody else waits. The application sends half as many at most.
 */
const MOST_CALLS_AT_ONCE = 20;

/**
 * Against requests from other sites (CSRF): a page may send forms and plain text anywhere, but for JSON the browser
 * asks the server first.
 */
const requireJson: MiddlewareHandler = async (c, next) => {
  const hasBody = Number(c.req.header('content-length') ?? 0) > 0;
  if (hasBody && !/^application\/json\s*(;|$)/i.test(c.req.header('content-type') ?? '')) {
    return c.text('Unsupported Media Type', 415);
  }
  await next();
};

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

/** Only for the application's development server on another port of this machine. */
const localOrigins = cors({
  origin: (origin, c) => (isOwnOrigin(origin, c.req.header('host')) ? origin : null),
  // By "date", devices with a wrong clock tell how long something still holds.
  exposeHeaders: ['x-supabase-api-version', 'retry-after', 'date', 'etag'],
  maxAge: 600,
});

const makeContext = async (
  { accounts }: Services,
  headers: Headers,
): Promise<Omit<Context, 'services' | 'address' | 'origin'>> => {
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
  phoneAppSigners?: PhoneAppSigners;
};

/** Everything that the server answers over HTTP but the sync stream. */
export const makeApp = (
  services: Services,
  { webRoot, webAddress, phoneAppSigners = {}, ...auth }: AppOptions = {},
) => {
  const app = new Hono();

  app.onError((error, c) => {
    if (error instanceof HTTPException) return error.getResponse();
    reportFailure(`${c.req.method} ${c.req.path}`, error);
    return c.text('Internal Server Error', 500);
  });

  // These routes come before `readToEnd`: of a refused file, no more is read than Node must.
  if (services.folder) {
    app.use(`${OBJECTS_PATH}/*`, localOrigins);
    app.route(OBJECTS_PATH, makeObjectRoutes(services, services.folder));
  }

  app.use(readToEnd);

  app.use('/auth/v1/*', localOrigins, strangersLimit);
  // The page on which people choose an account of Google or Apple sends a form.
  app.use('/auth/v1/*', except('/auth/v1/authorize', requireJson));
  app.route('/auth/v1', makeAuthRoutes(services, auth));

  app.use('/trpc/*', localOrigins, requireJson, (c, next) => (isSync(c) ? uploadLimit : requestLimit)(c, next));
  const uploadedBytes = makeTryLimit(UPLOADED_IN_TEN_MINUTES, 10 * MINUTE_MS);
  app.all('/trpc/*', async (c) => {
    const caller = await makeContext(services, c.req.raw.headers);
    if (!caller.session && !isSync(c) && Number(c.req.header('content-length') ?? 0) > SMALL_BYTES) {
      return c.text('Payload Too Large', 413);
    }
    const admit = (bytes: number) => {
      const retryAfterSeconds = uploadedBytes.take(caller.session?.userId ?? '', bytes);
      if (retryAfterSeconds) throw new ApiError('TOO_MANY_REQUESTS', { retryAfterSeconds });
    };
    return fetchRequestHandler({
      endpoint: '/trpc',
      req: isSync(c) ? unpacked(c.req.raw, MAX_UPLOAD_BYTES, admit) : c.req.raw,
      router: appRouter,
      // Some queries are sent by POST, so that their input stays out of addresses.
      allowMethodOverride: true,
      maxBatchSize: MOST_CALLS_AT_ONCE,
      createContext: async () => ({
        services,
        address: remoteAddress(c),
        origin: new URL(c.req.url).origin,
        ...caller,
      }),
      responseMeta: () => ({ headers: { 'cache-control': 'no-store' } }),
      onError: ({ path, error }) => {
        if (error.code !== 'INTERNAL_SERVER_ERROR' || c.req.raw.signal.aborted) return;
        reportFailure(`/trpc/${path}`, error.cause ?? error);
      },
    });
  });

  for (const path of ['/batch/', '/flags/', '/c15t/*']) app.use(path, localOrigins, requestLimit, requireJson);
  app.route('/', makeAnalyticsRoutes(services.store));
  app.route('/c15t', makeConsentRoutes(services.store));

  app.use(CALENDAR_CONSENT_PATH, requestLimit);
  app.route(CALENDAR_CONSENT_PATH, makeCalendarConsentRoute(services));

  app.use(DRIVE_CONSENT_PATH, requestLimit);
  app.route(DRIVE_CONSENT_PATH, makeDriveConsentRoute(services));
  app.route(DRIVE_PATH, makeDriveRoute(services.store));
  app.route(BACKUPS_PATH, makeDownloadRoute(services));

  app.use(`${MAP_PATH}/*`, localOrigins);
  app.route(MAP_PATH, makeMapRoutes());

  app.use(`${WIDGET_PATH}/*`, localOrigins, requestLimit, requireJson);
  app.route(WIDGET_PATH, makeWidgetRoutes(services));
  app.use(`${HELPDESK_FILES_PATH}/*`, localOrigins);
  app.route(HELPDESK_FILES_PATH, makeHelpdeskFileRoutes(services.store));
  app.use(`${OPERATOR_PATH}/*`, answerLimit);
  app.route(OPERATOR_PATH, makeOperatorRoutes(services));

  app.route('/outbox', makeOutboxRoute(services.outbox));
  app.route('/analytics', makeAnalyticsPageRoute(services.store));
  app.route('/website', makeWebsiteRoutes(services.origin));
  app.route('/.well-known', makePhoneAppRoutes(phoneAppSigners));
  app.use('/hot-updater/*', requestLimit);
  app.route('/', makeUpdateFeeds());
  if (webRoot) app.route('/', makeWebBuild(webRoot, services.objects.origin));
  if (webAddress) app.get('*', ({ req, redirect }) => redirect(req.url.replace(new URL(req.url).origin, webAddress)));
  return app;
};
