/*
 * Translates between two opposite ways of writing one choice: the filters name the calendars that
 * are selected, the visibility names those that are hidden. Both directions need the list of known
 * calendars, which a live query supplies once `useIsPainted` allows it. The switch for the
 * device's own calendar bypasses the filters and goes into a stored user setting.
 */
import { useValue } from '@legendapp/state/react';
import { useCallback, useMemo } from 'react';
import { useIsPainted } from '#/components/useIsPainted';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { userSetting$ } from '#/library/storage/userSetting';
import { useUser } from '#/library/user/userContext';
import { hiddenFromSelection, selectionFromHidden } from '../externalCalendars/calendarSelections';
import type { AppointmentFilters } from './calendarFilters';
import { type CalendarVisibility, defaultCalendarVisibility } from './calendarScopes';
import { createBuildCalendarOwnersQuery } from './createBuildCalendarOwnersQuery';

/** Whether the device's own calendar is shown. Not in the address, which other people may open. */
const showsDeviceCalendar$ = userSetting$(
  'calendar.showDeviceCalendar',
  defaultCalendarVisibility.showLocalDeviceCalendar,
);

type Filters = Pick<AppointmentFilters, 'ownCalendars' | 'memberCalendars'>;

/** Which external calendars are hidden according to the address, and a function that changes it. */
export const useCalendarVisibility = (
  { ownCalendars, memberCalendars }: Filters,
  setFilters: (patch: Partial<Filters>) => void,
) => {
  const { userId } = useUser();
  const isPainted = useIsPainted();
  const { data } = useLiveQuery(isPainted ? createBuildCalendarOwnersQuery : skipToken, 'calendar:external-calendars');
  const showLocalDeviceCalendar = useValue(showsDeviceCalendar$);

  // The viewer's calendars are known by their own ids, those of others by their owner, once each.
  // If the viewer has `a` and `b`, and a colleague has `c` and `d`, `own` is `[a, b]` and
  // `members` holds just the colleague's user id. Calendars of others without an owner are
  // dropped.
  const known = useMemo(() => {
    const calendars = data ?? [];
    return {
      own: calendars.filter(({ user_id }) => user_id === userId).map(({ id }) => id),
      members: [...new Set(calendars.flatMap(({ user_id }) => (user_id && user_id !== userId ? [user_id] : [])))],
    };
  }, [data, userId]);
  const visibility = useMemo<CalendarVisibility>(
    () => ({
      showLocalDeviceCalendar,
      hiddenOwnExternalCalendarIds: hiddenFromSelection(ownCalendars, known.own),
      hiddenRemoteCalendarUserIds: hiddenFromSelection(memberCalendars, known.members),
    }),
    [showLocalDeviceCalendar, ownCalendars, memberCalendars, known],
  );

  const setVisibility = useCallback(
    (next: CalendarVisibility) => {
      showsDeviceCalendar$.set(next.showLocalDeviceCalendar);
      // Write only what was changed: the address may name calendars that haven't arrived on this device yet.
      const { hiddenOwnExternalCalendarIds: own, hiddenRemoteCalendarUserIds: members } = next;
      // The lists are compared by identity, not by content. A caller must therefore pass on the
      // untouched list from `visibility` itself: a copy counts as a change and is written.
      const patch = {
        ...(own !== visibility.hiddenOwnExternalCalendarIds && { ownCalendars: selectionFromHidden(own, known.own) }),
        ...(members !== visibility.hiddenRemoteCalendarUserIds && {
          memberCalendars: selectionFromHidden(members, known.members),
        }),
      };
      // If only the device calendar was switched, the patch is empty and the address stays as it
      // is.
      if (Object.keys(patch).length > 0) setFilters(patch);
    },
    [visibility, known, setFilters],
  );
  return { visibility, setVisibility };
};
