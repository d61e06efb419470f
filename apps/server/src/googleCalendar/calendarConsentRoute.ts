import { type Context, Hono } from 'hono';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import { challengesOf } from '../auth/challenges.ts';
import { returnAddress } from '../auth/returnAddress.ts';
import { testIdentities } from '../auth/testIdentities.ts';
import { localPageHeaders } from '../http/localPage.ts';
import type { Services } from '../services.ts';
import { calendarConsentPage } from './calendarConsentPage.ts';
import { linkCalendars } from './linkedCalendars.ts';

export const CALENDAR_CONSENT_PATH = '/google-calendar/consent';

/** Linking a Google account's calendars, by a page that stands in for Google's. */
export const makeCalendarConsentRoute = (services: Services) => {
  const { accounts, store, origin } = services;
  const challenges = challengesOf(store);

  const readRequest = (c: Context) => {
    const id = c.req.query('request') ?? '';
    const userId = challenges.find('calendar_link', id)?.subject;
    const isOpen = userId && accounts.findAccount({ id: userId });
    return { id, userId: isOpen ? userId : undefined, returnTo: returnAddress(c.req.query('redirect_to'), origin()) };
  };

  return new Hono<{ Variables: SecureHeadersVariables }>()
    .use(localPageHeaders)
    .get('/', (c) => {
      const { userId, returnTo } = readRequest(c);
      c.header('cache-control', 'no-store');
      return c.html(
        calendarConsentPage({
          nonce: c.get('secureHeadersNonce') ?? '',
          endedTo: userId ? undefined : returnTo,
        }),
      );
    })
    .post('/', async (c) => {
      const { id, userId, returnTo } = readRequest(c);
      // The page says that it has ended.
      if (!userId) return c.redirect(c.req.url, 303);
      const { subject } = await c.req.parseBody();
      const identity = testIdentities.find((known) => known.provider === 'google' && known.subject === subject);
      store.transaction(() => {
        challenges.end(id);
        if (identity) linkCalendars(services, userId, identity);
      });
      return c.redirect(returnTo, 303);
    });
};
