import { Hono } from 'hono';
import { z } from 'zod';

const installedSchema = z.object({
  abi: z.string().regex(/^[\w-]{1,40}$/),
  currentVersionCode: z.string().regex(/^\d{1,10}$/),
});

/** Where phones look for new versions. This server publishes none for them. */
export const makeUpdateFeeds = () => {
  const app = new Hono();
  app.get('/apk-updates/latest', (c) =>
    installedSchema.safeParse(c.req.query()).success ? c.body(null, 204) : c.text('Bad Request', 400),
  );
  // The library takes an empty answer for a failure.
  app.all('/hot-updater/*', (c) => c.json(null));
  return app;
};
