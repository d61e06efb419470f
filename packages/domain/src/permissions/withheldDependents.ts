import { buildDiffRules, deletionRules } from './describePolicy.ts';
import type { Permission } from './registry.ts';
import { overridesInForce, type PermissionOverrideRow, resolvePermissions } from './resolvePermissions.ts';

/**
 * What must be denied to a member who gets these roles, because it needs something that is denied to them already: whoever
 * can't change treatments can't delete any. Otherwise nobody could save their permissions before correcting that by hand.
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
