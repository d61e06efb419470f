import { buildDiffRules, deletionRules } from './describePolicy.ts';
import type { Permission } from './registry.ts';
import { overridesInForce, type PermissionOverrideRow, resolvePermissions } from './resolvePermissions.ts';

/**
 * The permissions that must be denied to a member with these roles because others that they need are denied: without
 * editing treatments, for example, there is no deleting them. Otherwise the member's permissions would break the rules
 * of their editor, and nobody could save them there.
 */
export const withheldDependents = (
  organizationId: string,
  roles: readonly string[],
  overrides: readonly PermissionOverrideRow[],
): Permission[] => {
  const { byOrg } = resolvePermissions({
    memberships: [{ organization_id: organizationId, user_organization_association_id: '', roles }],
    overrides: overridesInForce(roles, overrides),
    mfaState: { enabled: false, aal: 'aal2' },
  });
  const granted = byOrg[organizationId] ?? {};
  const isGiven = ({ on, action }: Permission) =>
    overrides.some((override) => override.on === on && override.action === action && override.effect === 'allow');
  const rules = [...buildDiffRules(), ...deletionRules.filter(({ dependent }) => !isGiven(dependent))];
  const withheld: Permission[] = [];
  for (;;) {
    const broken = rules.find(
      ({ dependent, requires }) =>
        granted[dependent.on]?.[dependent.action] && !granted[requires.on]?.[requires.action],
    );
    if (!broken) return withheld;
    const { on, action } = broken.dependent;
    granted[on] = { ...granted[on], [action]: false };
    withheld.push({ on, action });
  }
};
