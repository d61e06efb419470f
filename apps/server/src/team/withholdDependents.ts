import { randomUUID } from 'node:crypto';
import { overridesInForce, resolvePermissions } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import { buildDiffRules } from '@quorvelane/domain/teamPolicies';
import type { MemberChange, MemberPlace } from './changeMember.ts';

/**
 * Other roles may bring what makes no sense without something that is withheld from this very member, such as deleting
 * treatments that they can't see. That is withheld, too: else nobody could save their permissions before it is mended.
 */
export const withholdDependents = (
  { organizationId, userId }: MemberPlace,
  roles: readonly string[],
  overrides: readonly StoredRow<'permission_overrides'>[],
): MemberChange[] => {
  const { byOrg } = resolvePermissions({
    memberships: [{ organization_id: organizationId, user_organization_association_id: '', roles }],
    overrides: overridesInForce(roles, overrides),
    mfaState: { enabled: false, aal: 'aal2' },
  });
  const granted = byOrg[organizationId] ?? {};
  const rules = buildDiffRules();
  const changes: MemberChange[] = [];
  const at = new Date().toISOString();
  for (;;) {
    const broken = rules.find(
      ({ dependent, requires }) =>
        granted[dependent.on]?.[dependent.action] && !granted[requires.on]?.[requires.action],
    );
    if (!broken) return changes;
    const { on, action } = broken.dependent;
    granted[on] = { ...granted[on], [action]: false };
    const known = overrides.find((override) => override.on === on && override.action === action);
    const times = { created_at: known?.created_at ?? at, updated_at: at };
    const row = { organization_id: organizationId, user_id: userId, on, action, effect: 'deny', ...times };
    changes.push({ table: 'permission_overrides', id: known?.id ?? randomUUID(), row });
  }
};
