/*
 * Decides whether an actor may send or edit an invitation with given roles and customized
 * permissions. Form values are first reduced to their differences from the role defaults; without
 * relevant differences no policy is needed. Otherwise a policy is described for a placeholder
 * person who holds just the roles, and the values are checked against it. New customizations go
 * through the full validation, while saved ones are checked for additions that the actor may not
 * grant. The edit scope is derived from that second judgement.
 */
import { describePolicy, type PolicyDescriptor } from './describePolicy.ts';
import type { PermissionChecker } from './PermissionChecker.ts';
import { allPermissions, type Permission } from './registry.ts';
import { resolvePermissions } from './resolvePermissions.ts';
import { canActorGrantRolesAsInvite } from './roleChangePolicy.ts';
import { isRoleDefault } from './roles.ts';
import { DERIVED_RESOURCE, type DiffError, type PermissionFormValues, validateDiff } from './validateDiff.ts';

/** Stands for the person who is being invited; it is nobody's id. */
export const INVITE_DRAFT_TARGET_USER_ID = '00000000-0000-0000-0000-000000000000';

type GrantDifference = Permission & { effect: 'allow' | 'deny' };
type Values = PermissionFormValues | null | undefined;

/**
 * Callers should test `ok` first and then `kind`, which tells what further details there are. The
 * kind `role` comes from `judgeSavedInviteGrants`; the judgement of a new customization looks at
 * permissions alone.
 */
export type InviteJudgement =
  | { ok: true }
  | { ok: false; kind: 'role' }
  /** The actor can't change any permissions. */
  | { ok: false; kind: 'mode'; reason: string }
  | { ok: false; kind: 'invalid'; errors: DiffError[] }
  /** The actor may not grant these permissions. */
  | { ok: false; kind: 'beyond'; pairs: Permission[] };

export type InviteContext = {
  organizationId: string;
  actorUserId: string;
  checker: PermissionChecker;
  roles: readonly string[];
};

export const roleDefault = (roles: readonly string[], on: string, action: string): boolean =>
  isRoleDefault(roles, { on, action });

/**
 * Walks the registry and not the values, so the result follows the registry's order and keys
 * unknown to it are ignored. If a role grants `patients.view`, the value true gives nothing and
 * false gives a `deny`; for a permission outside the defaults it is the other way round, and true
 * gives an `allow`.
 */
export const diffFormValuesAgainstRoleDefaults = (
  values: PermissionFormValues,
  roles: readonly string[],
): GrantDifference[] =>
  allPermissions.flatMap(({ on, action }) => {
    const value = values[on]?.[action];
    // Undefined means that the form leaves the default alone, so it must not be compared with a
    // default of true.
    if (on === DERIVED_RESOURCE || value === undefined || value === roleDefault(roles, on, action)) return [];
    return [{ action, on, effect: value ? 'allow' : 'deny' } as const];
  });

export const inviteGrantAdditions = (values: Values, roles: readonly string[]): GrantDifference[] =>
  values ? diffFormValuesAgainstRoleDefaults(values, roles).filter(({ effect }) => effect === 'allow') : [];

/**
 * Both sides are measured against the same roles. If `before` adds A and `after` adds A and B, B
 * makes this true; dropping A or adding a denial leaves it false.
 */
export const inviteEditRaisesGrants = (roles: readonly string[], before: Values, after: Values): boolean => {
  const had = inviteGrantAdditions(before, roles);
  return inviteGrantAdditions(after, roles).some(
    ({ on, action }) => !had.some((pair) => pair.on === on && pair.action === action),
  );
};

/** The policy for the permissions of an invitation with these roles. */
export const describeDraftInvitePolicy = ({
  organizationId,
  actorUserId,
  checker,
  roles,
}: InviteContext): PolicyDescriptor => {
  // One membership and no overrides, so the policy starts from what the roles alone give. The
  // customized values are judged against it later and must not be mixed in here.
  const { byOrg } = resolvePermissions({
    memberships: [{ organization_id: organizationId, user_organization_association_id: 'n/a', roles }],
    overrides: [],
    mfaState: { enabled: false, aal: 'aal2' },
  });
  return describePolicy({
    target: { roles, userId: INVITE_DRAFT_TARGET_USER_ID },
    actor: { userId: actorUserId, checker },
    currentResolvedGrants: byOrg[organizationId] ?? {},
  });
};

/**
 * An invitation without roles has nothing to grant, so the role policy isn't asked.
 */
export const mayGrantInviteRoles = ({ organizationId, checker, roles }: InviteContext): boolean =>
  roles.length === 0 || canActorGrantRolesAsInvite({ organizationId, roles, actor: { checker } });

/** Checks the permissions of an invitation that is about to be sent. */
export const judgeInviteCustomization = ({
  formValues,
  ...context
}: InviteContext & { formValues: Values }): InviteJudgement => {
  // Comes before the policy, so that an actor who can't edit permissions can still pass with
  // values equal to the role defaults.
  if (!formValues || diffFormValuesAgainstRoleDefaults(formValues, context.roles).length === 0) return { ok: true };
  const policy = describeDraftInvitePolicy(context);
  if (policy.mode.kind !== 'editable') return { ok: false, kind: 'mode', reason: policy.mode.reason };
  // Takes the whole form and not just the differences, because rules between permissions also
  // concern values left at their defaults.
  const errors = validateDiff(policy, formValues);
  return errors.length === 0 ? { ok: true } : { ok: false, kind: 'invalid', errors };
};

/** Checks the permissions that an invitation already has. Only those that it adds to its roles matter. */
export const judgeSavedInviteGrants = ({
  formValues,
  ...context
}: InviteContext & { formValues: Values }): InviteJudgement => {
  if (!mayGrantInviteRoles(context)) return { ok: false, kind: 'role' };
  // Denials are dropped here, so an invitation that just takes permissions away passes even if the
  // policy isn't editable.
  const additions = inviteGrantAdditions(formValues, context.roles);
  if (additions.length === 0) return { ok: true };
  const { mode, slots } = describeDraftInvitePolicy(context);
  if (mode.kind !== 'editable') return { ok: false, kind: 'mode', reason: mode.reason };
  // A permission without a slot counts as `locked_off` and is therefore reported, not let through.
  // Any other kind of slot passes.
  const pairs = additions
    .filter(({ on, action }) => (slots[on]?.[action]?.kind ?? 'locked_off') === 'locked_off')
    .map(({ on, action }) => ({ on, action }));
  return pairs.length === 0 ? { ok: true } : { ok: false, kind: 'beyond', pairs };
};

/**
 * Three steps: roles that the actor may not grant give `none`, saved additions that fail the
 * judgement give `name_only`, and everything else gives `full`.
 */
export const inviteEditScope = ({
  savedFormValues,
  ...context
}: InviteContext & { savedFormValues: Values }): 'full' | 'name_only' | 'none' => {
  if (!mayGrantInviteRoles(context)) return 'none';
  return judgeSavedInviteGrants({ ...context, formValues: savedFormValues }).ok ? 'full' : 'name_only';
};
