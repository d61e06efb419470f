import { overridesInForce, resolvePermissions } from '@quorvelane/domain/permissions';
import type { Rows } from '../store/rows.ts';
import { stableId } from '../store/stableId.ts';

/**
 * Brings `resolved_permissions` of a user in a clinic up to date with their roles and overrides. Only pairs that
 * differ are written, so that devices get no more than what changed.
 */
export const resolveRights = (rows: Rows, userId: string, organizationId: string): void => {
  const own = { user_id: userId, organization_id: organizationId };
  const memberships = rows.find('user_organization_associations', { ...own, disabled_at: null }).map((row) => ({
    organization_id: organizationId,
    user_organization_association_id: row.id,
    roles: JSON.parse(row.roles ?? '[]') as string[],
  }));
  const { byOrg } = resolvePermissions({
    memberships,
    overrides: overridesInForce(
      memberships.flatMap(({ roles }) => roles),
      rows.find('permission_overrides', own),
    ),
    mfaState: { enabled: false, aal: 'aal2' },
  });

  const stale = new Set(rows.find('resolved_permissions', own).map((row) => row.id));
  for (const [resource, actions] of Object.entries(byOrg[organizationId] ?? {})) {
    for (const [action, isGranted] of Object.entries(actions)) {
      if (!isGranted) continue;
      const id = stableId('resolved_permissions', organizationId, userId, resource, action);
      if (!stale.delete(id)) rows.write('resolved_permissions', { id, ...own, resource, action });
    }
  }
  for (const id of stale) rows.remove('resolved_permissions', id);
};
