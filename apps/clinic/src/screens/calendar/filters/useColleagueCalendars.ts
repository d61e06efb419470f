import { useMemo } from 'react';
import { useLiveQuery } from '../../../library/data/liveQueries';
import { useOrganizationMembers } from '../../../library/user/useOrganizationMembers';
import { useUser } from '../../../library/user/userContext';
import { visibleRoleBundles } from '../../../records/tasks/filters/taskAssignees';
import { createBuildCalendarOwnersQuery } from './createBuildCalendarOwnersQuery';
import type { MemberCalendars } from './quickFilterValues';

/** Whose calendars are shared with the viewer, and which roles stand for several of them. */
export const useColleagueCalendars = () => {
  const { userId } = useUser();
  const members = useOrganizationMembers();
  const { data } = useLiveQuery(createBuildCalendarOwnersQuery, 'calendar:external-calendars');
  return useMemo(() => {
    const owners = new Set(data?.map(({ user_id }) => user_id));
    const colleagues = members.filter(({ user_id }) => user_id !== userId && owners.has(user_id));
    const roles = visibleRoleBundles(colleagues, true);
    const userIdsOf = (some: typeof colleagues) => some.flatMap(({ user_id }) => user_id ?? []);
    const memberCalendars: MemberCalendars = {
      userIds: userIdsOf(colleagues),
      byRole: new Map(
        roles.map((role) => [role, userIdsOf(colleagues.filter((member) => member.roles.includes(role)))]),
      ),
    };
    return { colleagues, roles, memberCalendars };
  }, [members, data, userId]);
};
