import { useMemo } from 'react';
import { visibleRoleBundles } from '#/records/tasks/filters/taskAssignees';
import { useMembersSharingCalendars } from '../externalCalendars/useMembersSharingCalendars';
import type { MemberCalendars } from './quickFilterValues';

/** The colleagues who share calendars with the viewer, and their roles, by which several can be chosen at once. */
export const useColleagueCalendars = () => {
  const colleagues = useMembersSharingCalendars();
  return useMemo(() => {
    const roles = visibleRoleBundles(colleagues, true);
    const userIdsOf = (some: typeof colleagues) => some.flatMap(({ user_id }) => user_id ?? []);
    const memberCalendars: MemberCalendars = {
      userIds: userIdsOf(colleagues),
      byRole: new Map(
        roles.map((role) => [role, userIdsOf(colleagues.filter((member) => member.roles.includes(role)))]),
      ),
    };
    return { colleagues, roles, memberCalendars };
  }, [colleagues]);
};
