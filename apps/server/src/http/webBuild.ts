import { serveStatic } from '@hono/node-server/serve-static';
import { Hono } from 'hono';
import { html } from 'hono/html';
import { secureHeaders } from 'hono/secure-headers';

/** Folders of built files: a missing one belongs to a former build, and must not be answered with the start page. */
const BUILT_FILES = /^\/(_expo|assets|@powersync|maplibre)\//;
/** Files whose names change with their content. */
const HASHED_FILES = /^\/(_expo\/static|assets)\/.*[.-]([0-9a-f]{12}|[0-9a-f]{32})[.@]/;

type Options = {
  /** The origin of the bucket for photos and papers, if there is one. */
  storageOrigin?: string;
  /** Whom people ask for help. The start page tells it, so that one build serves all servers. */
  supportEmail?: string;
};

/**
 * Serves the application's web build; addresses without a file are the application's own and get its start page.
 */
export const makeWebBuild = (root: string, { storageOrigin, supportEmail }: Options = {}) => {
  const storage = storageOrigin ? [storageOrigin] : [];
  const app = new Hono();

  app.use(
    secureHeaders({
      strictTransportSecurity: false,
      xFrameOptions: 'DENY',
      contentSecurityPolicy: {
        defaultSrc: ["'self'"],
        scriptSrc: ["'self'", "'wasm-unsafe-eval'"],
        workerSrc: ["'self'", 'blob:'],
        styleSrc: ["'self'", "'unsafe-inline'"],
        imgSrc: ["'self'", 'data:', 'blob:', ...storage],
        // Chosen pictures are read from addresses that the page has made itself.
        connectSrc: ["'self'", 'data:', 'blob:', ...storage],
        fontSrc: ["'self'", 'data:'],
        objectSrc: ["'none'"],
        baseUri: ["'self'"],
        formAction: ["'self'"],
        frameAncestors: ["'none'"],
      },
    }),
  );

  app.use(async (c, next) => {
    await next();
    const isKept = c.res.ok && HASHED_FILES.test(c.req.path);
    const isNews = c.req.path === '/version.json';
    if (supportEmail && c.res.headers.get('content-type')?.startsWith('text/html')) {
      const page = await c.res.text();
      const contact = html`name="quorvelane-support" content="${supportEmail}"`;
      c.res = new Response(
        page.replace('name="quorvelane-support" content=""', () => String(contact)),
        c.res,
      );
      c.res.headers.delete('content-length');
      // The page changes with this setting, too.
      c.res.headers.delete('last-modified');
    }
    c.header('vary', 'accept-encoding');
    c.header('cache-control', isKept ? 'public, max-age=31536000, immutable' : isNews ? 'no-store' : 'no-cache');

    // An unchanged file keeps its date, so that browsers keep its compiled form, above all of the database engine.
    const changedAt = c.res.headers.get('last-modified');
    if (changedAt && changedAt === c.req.header('if-modified-since')) {
      await c.res.body?.cancel();
      c.res = new Response(null, { status: 304 });
      for (const name of ['content-length', 'content-encoding']) c.res.headers.delete(name);
    }
  });

  // The build has packed copies of most files. A proxy that packs leaves them as they are.
  app.get('*', serveStatic({ root, precompressed: true }));
  app.get('*', async (c, next) => {
    if (BUILT_FILES.test(c.req.path) || /\.\w+$/.test(c.req.path)) return c.notFound();
    return serveStatic({ root, path: 'index.html' })(c, next);
  });

  return app;
};
