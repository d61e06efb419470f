/*
 * Joins the clinic's members with the external calendars found on the device, matching them by
 * user_id, and leaves out the current user.
 */
import { useMemo } from 'react';
import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { useOrganizationMembers } from '#/library/user/useOrganizationMembers';
import { useUser } from '#/library/user/userContext';
import { createBuildCalendarOwnersQuery } from '../filters/createBuildCalendarOwnersQuery';

/** The colleagues in this clinic who share external calendars, with the calendars' colours. */
export const useMembersSharingCalendars = () => {
  const { userId } = useUser();
  const members = useOrganizationMembers();
  const { data: calendars } = useLiveSuspenseQuery(createBuildCalendarOwnersQuery, 'calendar:external-calendars');
  // A member gets one colour per calendar, so two calendars give two entries, even equal ones.
  // Members without a calendar are dropped last, once their colours are known.
  return useMemo(
    () =>
      members
        .filter((member) => member.user_id !== userId)
        .map((member) => ({
          ...member,
          calendarColors: calendars.filter(({ user_id }) => user_id === member.user_id).map(({ color }) => color),
        }))
        .filter(({ calendarColors }) => calendarColors.length > 0),
    [members, calendars, userId],
  );
};
