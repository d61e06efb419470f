import { useMemo } from 'react';
import { usePermissionChecker } from '../../../library/permissions/permissionChecker';
import { useOrganizationMembers } from '../../../library/user/useOrganizationMembers';
import type { TaskAssigneeFilter } from './taskAssignees';
import { resolveTaskScope, type TaskScope } from './taskScope';

/** Whose tasks a filter asks for, as roles are given now. Keep `filter` the same object while it says the same. */
export const useTaskScope = (filter: TaskAssigneeFilter): TaskScope => {
  const members = useOrganizationMembers();
  const viewerMembershipId = usePermissionChecker()?.memberId;
  return useMemo(() => resolveTaskScope(filter, viewerMembershipId, members), [filter, viewerMembershipId, members]);
};
