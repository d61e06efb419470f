/*
 * Sets up the consent route for linking calendars: it offers the test identities that have
 * calendars, and hands the chosen one to `linkCalendars`.
 */
import { testIdentities } from '../auth/testIdentities.ts';
import { makeConsentRoute } from '../googleConsent/makeConsentRoute.ts';
import type { Services } from '../services.ts';
import { linkCalendars } from './linkedCalendars.ts';
import { testCalendars } from './testCalendars.ts';

export const CALENDAR_CONSENT_PATH = '/google-calendar/consent';

/** Linking a Google account's calendars. */
export const makeCalendarConsentRoute = (services: Services) =>
  makeConsentRoute(services, {
    purpose: 'calendar_link',
    title: 'السماح بقراءة تقاويم Google',
    question: 'يُختار الحساب التجريبي الذي تُقرأ تقاويمه:',
    accounts: testIdentities
      .filter(({ subject }) => Object.hasOwn(testCalendars, subject))
      .map((identity) => ({
        identity,
        note: testCalendars[identity.subject]?.losesConsent && 'يفقد الإذن بعد أول ربط، ويحتاج إلى ربط ثانٍ',
      })),
    // Asked anew on each request, so an account that is deleted midway makes the page say that the
    // request has ended.
    isOpen: (userId) => services.accounts.findAccount({ id: userId }) !== undefined,
    // Runs in the same transaction that ends the challenge.
    agree: (userId, identity) => linkCalendars(services, userId, identity),
  });
