import { randomUUID } from 'node:crypto';
import {
  allPermissions,
  overridesInForce,
  type Permission,
  parseRoles,
  permissionKey,
  resolvePermissions,
} from '@quorvelane/domain/permissions';
import {
  DERIVED_RESOURCE,
  describePolicy,
  type PermissionFormValues,
  roleDefault,
  validateDiff,
} from '@quorvelane/domain/teamPolicies';
import { ApiError } from '../procedures/ApiError.ts';
import type { MemberRights } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import { changeMember, type MemberChange } from './changeMember.ts';

const permissionKeys = new Set(allPermissions.map(permissionKey));

const hasUnknownPair = (values: PermissionFormValues) =>
  Object.entries(values).some(([on, actions]) =>
    Object.keys(actions ?? {}).some((action) => !permissionKeys.has(permissionKey({ on, action }))),
  );

/**
 * Gives a member the permissions of `formValues`, stored as differences from those of the roles. A permission without a
 * value keeps its override, and so does one that the actor can't switch: else a right that an owner took away would
 * come back with somebody else's save.
 */
export const updateMemberOverrides = (
  services: Services,
  actor: MemberRights,
  { targetUserId: user_id, formValues }: { targetUserId: string; formValues: PermissionFormValues },
): void => {
  const { rows } = services;
  const own = { organization_id: actor.organizationId, user_id };
  const membership = rows.find('user_organization_associations', own)[0];
  if (!membership) throw new ApiError('NOT_FOUND');
  if (hasUnknownPair(formValues)) throw new ApiError('BAD_REQUEST');

  const roles = parseRoles(membership.roles);
  const overrides = rows.find('permission_overrides', own);
  const { byOrg } = resolvePermissions({
    memberships: [{ ...own, user_organization_association_id: membership.id, roles }],
    overrides: overridesInForce(roles, overrides),
    mfaState: { enabled: false, aal: 'aal2' },
  });
  const grants = byOrg[own.organization_id] ?? {};
  const policy = describePolicy({
    target: { roles, userId: user_id },
    actor,
    currentResolvedGrants: grants,
  });
  if (policy.mode.kind !== 'editable') {
    // The same answer whatever was sent: guesses must not tell what the member may do.
    const cause = [{ code: policy.mode.reason, on: 'team_member_permissions', action: 'write' }];
    throw new ApiError('FORBIDDEN', { cause });
  }
  const cause = validateDiff(policy, formValues);
  if (cause.length > 0) throw new ApiError('BAD_REQUEST', { cause });

  const at = new Date().toISOString();
  const isOf =
    ({ on, action }: Permission) =>
    (override: { on: string | null; action: string | null }) =>
      override.on === on && override.action === action;
  // Reading the clinic's expenses follows from reading own and others': an override of it is restated as theirs.
  const restatesExpenses = overrides.some(({ on }) => on === DERIVED_RESOURCE);

  const changes = allPermissions.flatMap(({ on, action }): MemberChange[] => {
    const stored = overrides.filter(isOf({ on, action }));
    const isRestated = restatesExpenses && action === 'read' && /^(non_)?own_org_expenses$/.test(on);
    const given = policy.slots[on]?.[action]?.kind === 'toggleable' ? formValues[on]?.[action] : undefined;
    const wanted = given ?? (isRestated ? grants[on]?.[action] === true : undefined);
    if (on !== DERIVED_RESOURCE && wanted === undefined) return [];

    const isDefault = on === DERIVED_RESOURCE || wanted === roleDefault(roles, on, action);
    const effect = wanted ? 'allow' : 'deny';
    const kept = isDefault ? undefined : stored.find((override) => override.effect === effect);
    const removed = stored
      .filter((override) => override !== kept)
      .map(({ id }): MemberChange => ({ table: 'permission_overrides', id, row: null }));
    if (isDefault || kept) return removed;
    const row = { ...own, on, action, effect, created_at: at, updated_at: at };
    return [...removed, { table: 'permission_overrides', id: randomUUID(), row }];
  });
  changeMember(services, actor, { organizationId: own.organization_id, userId: user_id }, changes);
};
