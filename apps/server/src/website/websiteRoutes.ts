import { Hono } from 'hono';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import { localPageHeaders } from '../http/localPage.ts';
import { frontPage } from './frontPage.ts';
import { type LegalPageName, legalPage, legalPages } from './legalPages.ts';

/** Stands in for the public website, to which the application and its invitations lead. */
export const makeWebsiteRoutes = (origin: () => string) => {
  const app = new Hono<{ Variables: SecureHeadersVariables }>().use(localPageHeaders);
  app.get('/', (c) => c.html(frontPage(origin(), c.get('secureHeadersNonce') ?? '')));
  for (const name of Object.keys(legalPages) as LegalPageName[]) {
    app.get(`/${name}`, (c) => c.html(legalPage(name, c.get('secureHeadersNonce') ?? '')));
  }
  return app;
};
