import { Redirect } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { filtersDrawerOpen$ } from '#/screens/calendar/filters/filtersDrawer';
import { useGoogleCalendarConnection } from './useGoogleCalendarConnection';

/** The page to which Google's consent page redirects. It leads on to the calendar, with the linked calendars open. */
export function CalendarConsentReturn() {
  const { refetchStatus } = useGoogleCalendarConnection({ subscribed: false });
  const arrive = useEffectEvent(() => {
    void refetchStatus();
    filtersDrawerOpen$.set(true);
  });
  useEffect(() => arrive(), []);
  return <Redirect href="/appointments" />;
}
