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

  const granted = new Map(
    Object.entries(byOrg[organizationId] ?? {}).flatMap(([resource, actions]) =>
      Object.entries(actions).flatMap(([action, isGranted]) =>
        isGranted
          ? [
              [
                stableId('resolved_permissions', organizationId, userId, resource, action),
                { resource, action },
              ] as const,
            ]
          : [],
      ),
    ),
  );
  const known = new Set(rows.find('resolved_permissions', own).map(({ id }) => id));
  // What is withdrawn comes first: see `rightsFirst`.
  for (const id of known) if (!granted.has(id)) rows.remove('resolved_permissions', id);
  for (const [id, right] of granted) if (!known.has(id)) rows.write('resolved_permissions', { id, ...own, ...right });
};
