import { authBrowser } from '#/device/authBrowser';
import { openTabStore } from '#/device/keyValue';
import { trpc } from '#/library/api/trpc';
import { isWorkingOffline$ } from '#/library/session/offline';
import { persistedDevice$ } from '#/library/storage/persisted';

type CalendarLinkStatus = Awaited<ReturnType<typeof trpc.googleCalendar.status.query>>;

/** Whether Google's consent page was opened, without a result yet. Persisted: in a browser it replaces this page. */
const awaitsConsent$ = persistedDevice$('awaitsCalendarConsent', false, openTabStore);

/** Opens Google's consent page. Resolves to true when the user has returned from it to this very page. */
export const openCalendarConsent = async (): Promise<boolean> => {
  if (isWorkingOffline$.peek()) throw new Error('Working offline');
  const redirectUrl = authBrowser.returnAddress('/settings/calendars');
  const { url } = await trpc.googleCalendar.getConnectUrl.query({ redirectUrl });
  awaitsConsent$.set(true);
  return (await authBrowser.open(url)) !== 'redirected';
};

/** Whether this status is the first one that confirms the consent. */
export const takeConsent = (status: CalendarLinkStatus): boolean => {
  const isGiven = awaitsConsent$.peek() && status.connected && !status.needsReauth;
  if (isGiven) awaitsConsent$.set(false);
  return isGiven;
};
