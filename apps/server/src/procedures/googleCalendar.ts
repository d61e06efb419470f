/*
 * Gives a signed-in user the address at which to link Google calendars, tells the state of that
 * link and ends it. The address carries the user's id as its subject, and the link itself is made
 * elsewhere, by the consent route at that path. Status and disconnect both go by the session's
 * user, so nobody can name another person's link.
 */
import { z } from 'zod';
import { CALENDAR_CONSENT_PATH } from '../googleCalendar/calendarConsentRoute.ts';
import { calendarLinksOf } from '../googleCalendar/calendarLinks.ts';
import { unlinkCalendars } from '../googleCalendar/linkedCalendars.ts';
import { consentAddress } from '../googleConsent/makeConsentRoute.ts';
import { router, signedIn } from './base.ts';

export type GoogleCalendarStatus =
  | { connected: false }
  | {
      connected: true;
      /** The calendars could not be read the last time. */
      needsReauth: boolean;
      googleAccountEmail: string;
    };

/** The calendars that a user has with Google. */
export const googleCalendarRouter = router({
  getConnectUrl: signedIn.input(z.object({ redirectUrl: z.string().max(2000) })).query(({ ctx, input }) => ({
    url: consentAddress(ctx.services, {
      ...input,
      path: CALENDAR_CONSENT_PATH,
      purpose: 'calendar_link',
      subject: ctx.session.userId,
      origin: ctx.origin,
    }),
  })),

  status: signedIn.query(({ ctx }): GoogleCalendarStatus => {
    const link = calendarLinksOf(ctx.services.store).find(ctx.session.userId);
    if (!link) return { connected: false };
    // The store keeps the flag as a number: 1 becomes true, anything else false.
    return { connected: true, needsReauth: link.needs_consent === 1, googleAccountEmail: link.email };
  }),

  disconnect: signedIn.mutation(({ ctx }) => {
    unlinkCalendars(ctx.services, ctx.session.userId);
    return { success: true };
  }),
});
