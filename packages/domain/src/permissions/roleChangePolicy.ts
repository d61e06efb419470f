/*
 * Decides whether one member may give roles to another, and explains each refusal with a reason
 * code. A change passes three gates in order: whether the actor may touch this member at all,
 * whether the new roles are compatible with the current ones, and whether the actor holds
 * everything the new roles would grant. The last gate resolves the target's future permissions and
 * compares them with the actor's checker. `validateRoleChange` gives the verdict for one set of
 * roles, and `describeRoleChangePolicy` applies it to the candidate sets to describe the choices.
 * Throughout, a null reason means allowed.
 */
import type { PermissionChecker } from './PermissionChecker.ts';
import { overridesInForce, type PermissionOverrideRow, resolvePermissions } from './resolvePermissions.ts';
import { COLLEAGUE_ROLES, MEMBER_ROLES, type MemberRole, sortRoleSet } from './roles.ts';

export type RoleChangeReason =
  | 'CANNOT_EDIT_OWN_ROLES'
  | 'CANNOT_DEMOTE_EXISTING_OWNER'
  | 'TEAM_MEMBERS_READ_REQUIRED'
  | 'TEAM_MEMBER_PERMISSIONS_READ_REQUIRED'
  | 'TEAM_MEMBER_PERMISSIONS_WRITE_REQUIRED'
  | 'DOCTOR_ROLE_REQUIRED'
  | 'DOCTOR_CANNOT_BE_ASSISTANT'
  | 'ASSISTANT_CANNOT_BE_DOCTOR'
  | 'OWNER_ROLE_REQUIRED'
  | 'WRITER_LACKS_TARGET_PERMISSIONS';

export type RoleChangeContext = {
  organizationId: string;
  target: {
    roles: readonly string[];
    userId: string;
    userOrganizationAssociationId: string;
    /**
     * Rows of other clinics may be among them: resolving skips rows whose `organization_id`
     * differs from the one above.
     */
    currentOverrides: readonly PermissionOverrideRow[];
  };
  actor: { userId: string; checker: PermissionChecker };
};

export type RoleChangePolicy = {
  canChangeOtherRoles: boolean;
  canPromoteToOwner: boolean;
  canRemoveOwner: false;
  canAssignRole: Record<MemberRole, boolean>;
  /**
   * Refused sets stay in the list with `enabled` false and their reason, so the list depends on
   * the target's roles and not on the actor.
   */
  assignableRoleSets: { roles: MemberRole[]; enabled: boolean; reason: RoleChangeReason | null }[];
  roleAvailability: {
    role: MemberRole;
    /**
     * True as soon as a candidate set contains the role, even if all such sets are refused;
     * `reason` tells whether one can be chosen.
     */
    available: boolean;
    /** Whether all sets of roles that can be chosen contain this one. */
    required: boolean;
    /**
     * The same value in each entry: 'multi' once a candidate set holds more than one role.
     */
    groupMode: 'single' | 'multi';
    reason: RoleChangeReason | null;
  }[];
  reasons: {
    canChangeOtherRoles: RoleChangeReason | null;
    canPromoteToOwner: RoleChangeReason | null;
    canRemoveOwner: 'OWNER_DEMOTION_NEVER_ALLOWED';
    perRole: Record<MemberRole, RoleChangeReason | null>;
  };
};

/**
 * The order of the checks matters: a member who is both doctor and owner gets the owner's sets.
 * Members who are neither get one set for each role, without 'doctor' if they are assistants.
 */
const candidatesFor = (current: readonly string[]): MemberRole[][] => {
  if (current.includes('owner')) return [['owner'], ['doctor', 'owner'], ['owner', 'admin']];
  if (current.includes('doctor')) return [['doctor'], ['doctor', 'owner'], ['doctor', 'admin']];
  const isAssistant = current.includes('assistant');
  return MEMBER_ROLES.filter((role) => role !== 'doctor' || !isAssistant).map((role) => [role]);
};

/**
 * Sorting puts 'doctor' first and the rest in the order of `MEMBER_ROLES`, so equal sets look the
 * same wherever they are shown.
 */
export const getAssignableRoleSetCandidates = (currentRoles: readonly string[]): MemberRole[][] =>
  candidatesFor(currentRoles).map(sortRoleSet);

/** Doctors always stay doctors, since they have treatments, and assistants can't become doctors. Owners stay owners. */
export const checkAdditiveRoleConstraints = (
  current: readonly string[],
  next: readonly string[],
): RoleChangeReason | null => {
  if (current.includes('doctor') && !next.includes('doctor')) return 'DOCTOR_ROLE_REQUIRED';
  if (current.includes('doctor') && next.includes('assistant')) return 'DOCTOR_CANNOT_BE_ASSISTANT';
  if (current.includes('assistant') && next.includes('doctor')) return 'ASSISTANT_CANNOT_BE_DOCTOR';
  if (current.includes('owner') && !next.includes('owner')) return 'OWNER_ROLE_REQUIRED';
  return null;
};

/** Why the actor can't change this member's roles at all. */
export const structuralReason = ({ target, actor }: RoleChangeContext): RoleChangeReason | null => {
  // The first failing check gives the reason, so the order below decides what the user is told.
  // Someone who is an owner and opens their own entry gets CANNOT_EDIT_OWN_ROLES, not the reason
  // about owners.
  const { userId, checker } = actor;
  if (userId === target.userId) return 'CANNOT_EDIT_OWN_ROLES';
  if (target.roles.includes('owner')) return 'CANNOT_DEMOTE_EXISTING_OWNER';
  if (!checker.can({ on: 'team_members', action: 'read' })) return 'TEAM_MEMBERS_READ_REQUIRED';
  if (!checker.can({ on: 'team_member_permissions', action: 'read' })) return 'TEAM_MEMBER_PERMISSIONS_READ_REQUIRED';
  if (!checker.can({ on: 'team_member_permissions', action: 'write' })) return 'TEAM_MEMBER_PERMISSIONS_WRITE_REQUIRED';
  return null;
};

/** Whether the actor has all permissions that the member would get: nobody may grant others more than they have. */
export const actorHoldsResultingSet = (
  roles: readonly string[],
  {
    organizationId,
    target,
    actor,
  }: Pick<RoleChangeContext, 'organizationId'> & {
    target: Pick<RoleChangeContext['target'], 'userOrganizationAssociationId' | 'currentOverrides'>;
    actor: { checker: PermissionChecker };
  },
): boolean => {
  // Resolves the permissions as if the target already had the new roles. MFA is passed as not
  // enabled because a pending factor would turn sensitive permissions such as patients.view to
  // false, and they would then drop out of the comparison below.
  const { byOrg } = resolvePermissions({
    memberships: [
      {
        organization_id: organizationId,
        user_organization_association_id: target.userOrganizationAssociationId,
        roles,
      },
    ],
    overrides: overridesInForce(roles, target.currentOverrides),
    mfaState: { enabled: false, aal: 'aal2' },
  });
  // Only granted permissions are compared. If the roles grant patients.edit and the actor's
  // checker denies it, the result is false; a permission that resolves to false needs nothing from
  // the actor.
  return Object.entries(byOrg[organizationId] ?? {}).every(([on, actions]) =>
    Object.entries(actions).every(([action, isGranted]) => !isGranted || actor.checker.can({ action, on })),
  );
};

/**
 * Applies the delegation rule alone, without `structuralReason` or the constraints that depend on
 * current roles.
 */
export const canActorGrantRolesAsInvite = ({
  organizationId,
  roles,
  actor,
  inviteeUserOrganizationAssociationId = '__invitee_uoa__',
  customOverrides = [],
}: {
  organizationId: string;
  roles: readonly string[];
  actor: { checker: PermissionChecker };
  /**
   * Has no influence on the answer: it ends up in `memberByOrg`, which the comparison doesn't
   * read.
   */
  inviteeUserOrganizationAssociationId?: string;
  /**
   * Rows count only if their `organization_id` equals the one given here, and none count if the
   * roles include 'owner'.
   */
  customOverrides?: readonly PermissionOverrideRow[];
}): boolean => {
  const target = {
    userOrganizationAssociationId: inviteeUserOrganizationAssociationId,
    currentOverrides: customOverrides,
  };
  // The check for an empty list is needed because no roles and no overrides grant nothing, and a
  // comparison over nothing succeeds.
  return roles.length > 0 && actorHoldsResultingSet(roles, { organizationId, target, actor });
};

/** Why these roles can't be given, or null. */
export const validateRoleChange = (context: RoleChangeContext, roles: readonly string[]): RoleChangeReason | null =>
  structuralReason(context) ??
  (roles.length === 0 ? 'WRITER_LACKS_TARGET_PERMISSIONS' : null) ??
  checkAdditiveRoleConstraints(context.target.roles, roles) ??
  (actorHoldsResultingSet(roles, context) ? null : 'WRITER_LACKS_TARGET_PERMISSIONS');

const mapRoles = <Value>(toValue: (role: MemberRole) => Value) =>
  Object.fromEntries(MEMBER_ROLES.map((role) => [role, toValue(role)])) as Record<MemberRole, Value>;

/** Which roles the actor may give to a member, and the reasons why others are refused. */
export const describeRoleChangePolicy = (context: RoleChangeContext): RoleChangePolicy => {
  const structural = structuralReason(context);
  // Judges a role by itself, without the constraints of the target's current roles. For an
  // assistant, 'doctor' can be assignable here although no candidate set contains it.
  const delegationReason = (roles: readonly string[]) =>
    structural ?? (actorHoldsResultingSet(roles, context) ? null : 'WRITER_LACKS_TARGET_PERMISSIONS');
  const perRole = mapRoles((role) => delegationReason([role]));
  const canAssignRole = mapRoles((role) => perRole[role] === null);
  // If no colleague role can be given, 'admin' can't either, since it is one of them. That is why
  // `perRole.admin` can serve as the reason below.
  const canChangeOtherRoles = COLLEAGUE_ROLES.some((role) => canAssignRole[role]);

  const assignableRoleSets = getAssignableRoleSetCandidates(context.target.roles).map((roles) => {
    const reason = validateRoleChange(context, roles);
    return { roles, enabled: reason === null, reason };
  });
  const groupMode = assignableRoleSets.every(({ roles }) => roles.length === 1) ? 'single' : 'multi';
  const roleAvailability = sortRoleSet(MEMBER_ROLES).map((role) => {
    // For a doctor there are three candidate sets: 'doctor' is in all three and so required,
    // 'admin' is in one and so optional, and 'assistant' is in none, which gives `available` false
    // and a null reason.
    const sets = assignableRoleSets.filter(({ roles }) => roles.includes(role));
    return {
      role,
      available: sets.length > 0,
      required: sets.length === assignableRoleSets.length,
      groupMode,
      reason: sets.some(({ enabled }) => enabled) ? null : (sets[0]?.reason ?? null),
    } as const;
  });

  return {
    canChangeOtherRoles,
    canPromoteToOwner: canAssignRole.owner,
    canRemoveOwner: false,
    canAssignRole,
    assignableRoleSets,
    roleAvailability,
    reasons: {
      canChangeOtherRoles: canChangeOtherRoles ? null : perRole.admin,
      canPromoteToOwner: perRole.owner,
      canRemoveOwner: 'OWNER_DEMOTION_NEVER_ALLOWED',
      perRole,
    },
  };
};
