import { authBrowser } from '#/device/authBrowser';
import { openTabStore } from '#/device/keyValue';
import { trpc } from '#/library/api/trpc';
import { isWorkingOffline$ } from '#/library/session/offline';
import { persistedDevice$ } from '#/library/storage/persisted';

export type CalendarLinkStatus = Awaited<ReturnType<typeof trpc.googleCalendar.status.query>>;

/** Google's consent was asked for, and has not been seen to be given. Stored: in a browser its page ends this one. */
const awaitsConsent$ = persistedDevice$('awaitsCalendarConsent', false, openTabStore);

/** Shows the page on which a person lets their calendars be read. True when they came back from it, to this very page. */
export const openCalendarConsent = async (): Promise<boolean> => {
  if (isWorkingOffline$.peek()) throw new Error('Working offline');
  const redirectUrl = authBrowser.returnAddress('/settings/calendars');
  const { url } = await trpc.googleCalendar.getConnectUrl.query({ redirectUrl });
  awaitsConsent$.set(true);
  return (await authBrowser.open(url)) !== 'redirected';
};

/** Whether this status is the first to tell that the consent was given. */
export const takeConsent = (status: CalendarLinkStatus): boolean => {
  const isGiven = awaitsConsent$.peek() && status.connected && !status.needsReauth;
  if (isGiven) awaitsConsent$.set(false);
  return isGiven;
};
