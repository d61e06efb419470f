/*
 * Works out what an actor may change in a member's permissions. `describePolicy` puts together a
 * mode, which says whether editing is open at all, a grid with a slot for each registered action,
 * and the rules that tie permissions to one another. The grid is filled in every mode, so a
 * toggleable slot alone doesn't mean that the actor may edit. Questions about the actor go through
 * `can`, so a lock on the clinic counts as well. `deletionRules` stands apart and isn't in the
 * descriptor.
 */
import type { PermissionChecker } from './PermissionChecker.ts';
import {
  allPermissions,
  PERMISSION_REGISTRY,
  type Permission,
  type PermissionKey,
  permissionKey,
  permissionOf,
  READ_EQUIVALENT,
  type Resource,
} from './registry.ts';
import type { ResourceMap } from './resolvePermissions.ts';
import {
  LOCKED_OFF_BY_TARGET_ROLE,
  LOCKED_ON_BY_TARGET_ROLE,
  type LockedPermission,
  type MemberRole,
} from './roles.ts';

/** A permission in the editor for a member: it can be switched, or is locked. */
export type PermissionSlot =
  { kind: 'locked_on' | 'locked_off'; reason: string } | { kind: 'toggleable'; initial: boolean };
/**
 * Indexed by resource, then by action.
 */
export type SlotGrid = Readonly<Record<string, Readonly<Record<string, PermissionSlot>>>>;

/** The dependent permission can't be granted without the required one. */
export type DiffRule = { kind: 'requires'; dependent: Permission; requires: Permission; code: string };
/** Allowed, but worth pointing out. */
export type DiffWarning = { dependent: Permission; missing: Permission; code: string };

/**
 * Just one reason is reported, even if several apply; `modeFor` sets their order.
 */
export type PolicyMode =
  | { kind: 'editable' }
  | { kind: 'target_is_owner'; reason: 'OWNER_CANNOT_HAVE_OVERRIDES' }
  | { kind: 'target_is_self'; reason: 'CANNOT_EDIT_SELF_PERMISSIONS' }
  | { kind: 'actor_lacks_team_members_read'; reason: 'TEAM_MEMBERS_READ_REQUIRED' }
  | { kind: 'actor_lacks_team_member_permissions_read'; reason: 'TEAM_MEMBER_PERMISSIONS_READ_REQUIRED' }
  | { kind: 'actor_lacks_write'; reason: 'TEAM_MEMBER_PERMISSIONS_WRITE_REQUIRED' };

export type PolicyDescriptor = {
  mode: PolicyMode;
  slots: SlotGrid;
  diffRules: readonly DiffRule[];
  diffWarnings: readonly DiffWarning[];
};

/**
 * Merges the locks of all the roles. If two roles lock the same permission, the reason from the
 * later role stays. A role that the table doesn't know adds nothing, and `Object.hasOwn` keeps a
 * name such as `toString` from finding an inherited property.
 */
const reasonsByKey = (
  table: Readonly<Record<MemberRole, readonly LockedPermission[]>>,
  roles: readonly string[],
): ReadonlyMap<string, string> =>
  new Map(
    roles.flatMap((role) =>
      (Object.hasOwn(table, role) ? table[role as MemberRole] : []).map((locked) => [
        permissionKey(locked),
        locked.reason,
      ]),
    ),
  );

/** The permissions that the actor may switch for a member. Actors can't grant permissions that they don't have. */
export const buildSlotGrid = (
  targetRoles: readonly string[],
  currentGrants: ResourceMap,
  actor: PermissionChecker,
): SlotGrid => {
  const lockedOn = reasonsByKey(LOCKED_ON_BY_TARGET_ROLE, targetRoles);
  const lockedOff = reasonsByKey(LOCKED_OFF_BY_TARGET_ROLE, targetRoles);

  // The first check that applies decides. Locks that come from the target's roles go before the
  // present grants and the actor's rights, and a permission that is locked both on and off ends up
  // on.
  const slotOf = (permission: Permission): PermissionSlot => {
    const { on, action } = permission;
    const alwaysOn = lockedOn.get(permissionKey(permission));
    if (alwaysOn !== undefined) return { kind: 'locked_on', reason: alwaysOn };
    const alwaysOff = lockedOff.get(permissionKey(permission));
    if (alwaysOff !== undefined) return { kind: 'locked_off', reason: alwaysOff };

    // A resource or action that is missing from the grants counts as not granted.
    const initial = currentGrants[on]?.[action] === true;
    // Must come before the general check below, which would let an actor who isn't an owner switch
    // this on just by having it.
    if (on === 'team_member_permissions' && !initial && !actor.roles.includes('owner')) {
      return { kind: 'locked_off', reason: 'TEAM_MEMBER_PERMISSIONS_OWNER_ONLY' };
    }
    // A permission that the member already has stays switchable even if the actor lacks it. One
    // that neither of them has falls through to `DELEGATION_LIMIT_NOT_HELD`.
    if (initial || actor.can({ action, on })) return { kind: 'toggleable', initial };
    return { kind: 'locked_off', reason: 'DELEGATION_LIMIT_NOT_HELD' };
  };

  // Goes through the registry and not through the grants, so a member without any grants still
  // gets a full grid.
  return Object.fromEntries(
    Object.entries(PERMISSION_REGISTRY).map(([on, { actions }]) => [
      on,
      Object.fromEntries(actions.map((action) => [action, slotOf({ on, action })])),
    ]),
  );
};

/**
 * Exempt from the general rule in `buildDiffRules`, or the action that stands for reading would
 * require itself.
 */
const READ_ACTIONS = ['read', 'read_basic', 'read_extra', 'view'];

const requires = (dependent: Permission, required: Permission, code: string): DiffRule => ({
  kind: 'requires',
  dependent,
  requires: required,
  code,
});

/**
 * Dependencies that the general rule can't derive. A permission may occur more than once, and then
 * each rule applies: `own_treatments.add` needs both `own_treatments.write` and `patients.view`.
 */
const particularRules: readonly [dependent: PermissionKey, requires: PermissionKey, code: string][] = [
  ['non_own_treatments.read_extra', 'non_own_treatments.read_basic', 'READ_EXTRA_REQUIRES_BASIC'],
  ['non_own_appointments.read_extra', 'non_own_appointments.read_basic', 'READ_EXTRA_REQUIRES_BASIC'],
  ['wallets.read_extra', 'wallets.read', 'READ_EXTRA_REQUIRES_BASIC'],
  ['own_treatments.add', 'own_treatments.write', 'ADD_REQUIRES_EDIT'],
  ['non_own_treatments.add', 'non_own_treatments.edit', 'ADD_REQUIRES_EDIT'],
  ['own_tasks.add', 'own_tasks.edit', 'ADD_REQUIRES_EDIT'],
  ['non_own_tasks.add', 'non_own_tasks.edit', 'ADD_REQUIRES_EDIT'],
  ['own_treatments.edit_financials', 'own_treatments.write', 'EDIT_FINANCIALS_REQUIRES_EDIT'],
  ['non_own_treatments.edit_financials', 'non_own_treatments.edit', 'EDIT_FINANCIALS_REQUIRES_EDIT'],
  ['own_treatments.add', 'patients.view', 'OWN_WORK_REQUIRES_PATIENTS_VIEW'],
  ['own_appointments.add', 'patients.view', 'OWN_WORK_REQUIRES_PATIENTS_VIEW'],
];

/**
 * A resource without an entry in `READ_EQUIVALENT` gets no general rule, only those listed for it
 * above.
 */
export const buildDiffRules = (): DiffRule[] => [
  ...allPermissions.flatMap(({ on, action }) => {
    const read = READ_EQUIVALENT[on as Resource];
    if (!read || READ_ACTIONS.includes(action)) return [];
    return [requires({ on, action }, { on, action: read }, 'MUTATION_REQUIRES_READ')];
  }),
  ...particularRules.map(([dependent, required, code]) =>
    requires(permissionOf(dependent), permissionOf(required), code),
  ),
];

/** Members who may no longer edit something may not delete it either, unless that was granted to them separately. */
export const deletionRules: readonly Pick<DiffRule, 'dependent' | 'requires'>[] = allPermissions.flatMap(
  ({ on, action }) => {
    // Resources name their edit action differently: deleting in `own_treatments` depends on
    // `write`, in `non_own_treatments` on `edit`. A resource with neither gets no rule.
    const edit = allPermissions.find((other) => other.on === on && ['edit', 'write'].includes(other.action));
    return action === 'delete' && edit ? [{ dependent: { on, action }, requires: edit }] : [];
  },
);

/**
 * Passed on without a look at the grants, so being in this list doesn't mean that a warning
 * applies to the member.
 */
const diffWarnings: readonly DiffWarning[] = [
  {
    dependent: { on: 'non_own_treatments', action: 'edit' },
    missing: { on: 'non_own_treatments', action: 'read_extra' },
    code: 'FINANCIALS_NOT_VISIBLE',
  },
];

type Person = { roles: readonly string[]; userId: string };
type Actor = { userId: string; checker: PermissionChecker };

/**
 * The order decides which reason is shown: owners who open their own permissions get
 * `target_is_owner`, not `target_is_self`.
 */
const modeFor = (target: Person, { userId, checker }: Actor): PolicyMode => {
  if (target.roles.includes('owner')) return { kind: 'target_is_owner', reason: 'OWNER_CANNOT_HAVE_OVERRIDES' };
  if (userId === target.userId) return { kind: 'target_is_self', reason: 'CANNOT_EDIT_SELF_PERMISSIONS' };
  if (!checker.can({ on: 'team_members', action: 'read' })) {
    return { kind: 'actor_lacks_team_members_read', reason: 'TEAM_MEMBERS_READ_REQUIRED' };
  }
  if (!checker.can({ on: 'team_member_permissions', action: 'read' })) {
    return { kind: 'actor_lacks_team_member_permissions_read', reason: 'TEAM_MEMBER_PERMISSIONS_READ_REQUIRED' };
  }
  // Reached only with both read permissions, so the right to write isn't enough by itself.
  if (checker.can({ on: 'team_member_permissions', action: 'write' })) return { kind: 'editable' };
  return { kind: 'actor_lacks_write', reason: 'TEAM_MEMBER_PERMISSIONS_WRITE_REQUIRED' };
};

/** What the actor may change in the target's permissions, and the rules for the result. */
export const describePolicy = ({
  target,
  actor,
  currentResolvedGrants,
}: {
  target: Person;
  actor: Actor;
  /**
   * The grants of the target. Those of the actor come from the checker.
   */
  currentResolvedGrants: ResourceMap;
}): PolicyDescriptor => ({
  mode: modeFor(target, actor),
  slots: buildSlotGrid(target.roles, currentResolvedGrants, actor.checker),
  diffRules: buildDiffRules(),
  diffWarnings,
});
