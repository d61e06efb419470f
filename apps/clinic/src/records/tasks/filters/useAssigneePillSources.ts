/*
 * Gathers the members, the roles to offer, the viewer's membership and the right to see tasks of
 * others into one object.
 */
import { useMemo } from 'react';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useOrganizationMembers } from '#/library/user/useOrganizationMembers';
import { useTasksPermissions } from '../tasksPermissions';
import type { AssigneePillSources } from './assigneePills';
import { visibleRoleBundles } from './taskAssignees';

/** What `buildAssigneePillItems` needs of the clinic that is open. */
export const useAssigneePillSources = (): AssigneePillSources => {
  const members = useOrganizationMembers();
  const viewerMembershipId = usePermissionChecker()?.memberId;
  const { canSeeNonOwn } = useTasksPermissions();
  // The object stays the same until one of these inputs changes, so memos that depend on it hold.
  return useMemo(
    () => ({ members, roleBundles: visibleRoleBundles(members, canSeeNonOwn), viewerMembershipId, canSeeNonOwn }),
    [members, viewerMembershipId, canSeeNonOwn],
  );
};
