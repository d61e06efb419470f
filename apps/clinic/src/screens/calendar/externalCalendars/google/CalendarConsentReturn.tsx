import { Redirect } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { filtersDrawerOpen$ } from '#/screens/calendar/filters/filtersDrawer';
import { useGoogleCalendarConnection } from './useGoogleCalendarConnection';

/** Where Google's consent leads back to: on to the calendar, with the linked calendars in sight. */
export function CalendarConsentReturn() {
  const { refetchStatus } = useGoogleCalendarConnection({ subscribed: false });
  const arrive = useEffectEvent(() => {
    void refetchStatus();
    filtersDrawerOpen$.set(true);
  });
  useEffect(() => arrive(), []);
  return <Redirect href="/appointments" />;
}
