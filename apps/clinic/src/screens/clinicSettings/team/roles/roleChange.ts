/*
 * Holds the logic of a role change apart from its form: which roles to start with, whether a
 * change is possible at all, and the save itself. All three work on the role sets of the policy,
 * and two selections count as the same when their roleSetKey is the same.
 */
import { type RoleChangePolicy, type RoleChangeReason, roleSetKey } from '@quorvelane/domain/teamPolicies';
import { trpc } from '#/library/api/trpc';
import { isTrulyOffline$ } from '#/library/session/offline';
import { NO_CONNECTION, ROLE_CHANGE_REASON_AR, translateSetRolesError } from './translateSetRolesError';

export const CHOOSE_A_ROLE = 'اختر الدور الجديد';

const textOf = (reason: RoleChangeReason | null | undefined) => (reason ? ROLE_CHANGE_REASON_AR[reason] : undefined);

/** The roles that are chosen when the form opens. */
export const initialRolesOf = (
  { assignableRoleSets }: Pick<RoleChangePolicy, 'assignableRoleSets'>,
  roles: readonly string[],
): readonly string[] => {
  const same = assignableRoleSets.find((set) => roleSetKey(set.roles) === roleSetKey(roles));
  // A member whose roles match no assignable set starts with the first set. With no sets at all,
  // the member's own roles are kept.
  return (same ?? assignableRoleSets[0])?.roles ?? roles;
};

/** Why no roles can be chosen at all; undefined if some can. */
export const refusalOf = ({ assignableRoleSets, reasons }: RoleChangePolicy): string | undefined =>
  assignableRoleSets.some(({ enabled }) => enabled) ? undefined : textOf(reasons.canChangeOtherRoles);

type Change = {
  membershipId: string;
  policy: RoleChangePolicy & { organizationId: string };
  initialRoles: readonly string[];
  roles: readonly string[];
};

/** Saves a member's roles. Returns an error message, or undefined if it succeeded. */
export const saveRoles = async ({ membershipId, policy, initialRoles, roles }: Change): Promise<string | undefined> => {
  if (roles.length === 0) return CHOOSE_A_ROLE;
  const chosen = policy.assignableRoleSets.find((set) => roleSetKey(set.roles) === roleSetKey(roles));
  // Covers both a combination that the policy does not list and one that it lists as disabled. The
  // set's own reason is preferred, then the general one, then a fixed text.
  if (!chosen?.enabled) {
    return textOf(chosen?.reason) ?? textOf(policy.reasons.canChangeOtherRoles) ?? 'هذا الدور غير متاح.';
  }
  // Counts as a success, so the form closes without a request, even when offline.
  if (roleSetKey(roles) === roleSetKey(initialRoles)) return undefined;
  // Uses peek because this runs in an event, where there is no need to subscribe to the value.
  if (isTrulyOffline$.peek()) return NO_CONNECTION;
  try {
    const { organizationId } = policy;
    await trpc.teamMembers.setRoles.mutate({ organizationId, membershipId, roles: chosen.roles });
    return undefined;
  } catch (error) {
    return translateSetRolesError(error);
  }
};
