import { Hono } from 'hono';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import { localPageHeaders } from '../http/localPage.ts';
import { type LegalPageName, legalPage, legalPages } from './legalPages.ts';

/** Stands in for the pages of the public website to which the application leads. */
export const makeLegalRoutes = () => {
  const app = new Hono<{ Variables: SecureHeadersVariables }>();
  for (const name of Object.keys(legalPages) as LegalPageName[]) {
    app.get(`/${name}`, localPageHeaders, (c) => c.html(legalPage(name, c.get('secureHeadersNonce') ?? '')));
  }
  return app;
};
