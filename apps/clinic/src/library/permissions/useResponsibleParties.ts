/*
 * Collects from other hooks what `findResponsibleParties` needs, namely the clinic, its members,
 * their overrides and what the viewer may read, and remembers its answer until one of these
 * changes.
 */
import type { AbilityReason } from '@quorvelane/domain/permissions';
import { useMemo } from 'react';
import { useOrganization } from '../user/organizationContext';
import { useOrganizationMembers } from '../user/useOrganizationMembers';
import { findResponsibleParties, type ResponsibleParties } from './findResponsibleParties';
import { useCan } from './useCan';
import { useOrganizationPermissionOverrides } from './useOrganizationPermissionOverrides';

/** Who in the clinic can do what was refused, or grant it; waits for the members' rows. */
export const useResponsibleParties = (reasons: readonly AbilityReason[]): ResponsibleParties => {
  const { organizationId } = useOrganization();
  // `ok` depends on more than rights: the clinic's state or the network may also turn it false,
  // and the answer then falls back to the owners or to nobody.
  const { ok: canReadMembers } = useCan({ on: 'team_members', action: 'read' });
  const { ok: canReadPermissions } = useCan({ on: 'team_member_permissions', action: 'read' });
  const members = useOrganizationMembers();
  const overrides = useOrganizationPermissionOverrides();
  // `reasons` is compared by identity. Those from `useCan` stay the same object while the answer
  // is the same; an array built at every render would repeat the search each time.
  return useMemo(
    () =>
      findResponsibleParties({
        reasons,
        organizationId,
        members,
        overrides,
        canReadMembers,
        canReadPermissions,
      }),
    [reasons, organizationId, members, overrides, canReadMembers, canReadPermissions],
  );
};
