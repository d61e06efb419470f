/*
 * Builds one lookup table that says, for each ability, which permission it needs, whether it
 * changes data and whether it needs the network. Every entry of `allPermissions` becomes an
 * ability that needs just itself, and the hand-written combinations in `combined` are laid over
 * these. `lookupSpec` and `allAbilities` both read that table. The list of abilities that a
 * clinic's lock spares is kept apart from it, so a new ability counts as locked until it is listed
 * there.
 */
import type { ConnectivityRequirement } from './ConnectivityChecker.ts';
import { memberPayoutPermissions, type WriteOperation } from './classifyWrites.ts';
import { allOf, anyOf, type PermissionPredicate } from './predicates.ts';
import {
  allPermissions,
  isMutatingPermission,
  type Permission,
  type PermissionKey,
  permissionKey,
  permissionOf,
} from './registry.ts';
import { COLLEAGUE_ROLES } from './roles.ts';

/** Something that a control does. It needs one permission, or a combination of several. */
export type Ability = Permission;

export type AbilitySpec = {
  /**
   * Combined abilities set this by hand, whatever their permission is called:
   * `scheduled_backups.run` counts as mutating although it asks for `org_backups.read`.
   */
  mutating: boolean;
  /**
   * If absent, the ability asks for no permission. That differs from an unknown ability, for which
   * `lookupSpec` returns no spec at all.
   */
  permission?: PermissionPredicate;
  /**
   * Has the form of the `inputs` of `connectivity_all_of`, where each requirement must be met.
   */
  connectivity?: readonly ConnectivityRequirement[];
};

/**
 * One of the keys is enough: a member with only `own_appointments.read` meets
 * `appointments.read_any`.
 */
const reads = (...keys: PermissionKey[]): AbilitySpec => ({
  mutating: false,
  permission: anyOf(keys.map(permissionOf)),
});
/**
 * The flag must follow the spread, or the `false` from `reads` would overwrite it.
 */
const changes = (...keys: PermissionKey[]): AbilitySpec => ({ ...reads(...keys), mutating: true });
/**
 * Unlike `changes`, this needs all permissions at once: an insert takes both
 * `non_own_transactions.add` and `own_org_expenses.add`.
 */
const paysMembers = (op: WriteOperation): AbilitySpec => ({
  mutating: true,
  permission: allOf(memberPayoutPermissions(op)),
});
/** For abilities that need the server. */
const online = (spec: AbilitySpec): AbilitySpec => ({ ...spec, connectivity: [{ requires: 'online' }] });

/**
 * A role added to `COLLEAGUE_ROLES` gets its abilities here and its exemption from the lock below
 * without further edits.
 */
const INVITING = COLLEAGUE_ROLES.map((role) => `team_members.invite_${role}`);
const ENABLING = COLLEAGUE_ROLES.map((role) => `team_members.enable_${role}`);

/**
 * Keys must have the form `resource.action`, because `allAbilities` splits them with
 * `permissionOf`. Their type is any string, so a misspelt key makes a new ability instead of an
 * error.
 */
const combined: Readonly<Record<string, AbilitySpec>> = {
  'appointments.add_any': changes('own_appointments.add', 'non_own_appointments.add'),
  'appointments.read_any': reads('own_appointments.read', 'non_own_appointments.read_basic'),
  'treatments.add_any': changes('own_treatments.add', 'non_own_treatments.add'),
  'treatments.read_any': reads('own_treatments.read', 'non_own_treatments.read_basic'),
  'transactions.add_any': changes('own_transactions.add', 'non_own_transactions.add'),
  'transactions.read_any': reads('own_transactions.read', 'non_own_transactions.read'),
  'transactions.write_any': changes('own_transactions.write', 'non_own_transactions.write'),
  'transactions.delete_any': changes('own_transactions.delete', 'non_own_transactions.delete'),
  // Screens also check who is paid: see `mayPayTo`.
  'member_payouts.add': paysMembers('insert'),
  'member_payouts.edit': paysMembers('update'),
  'member_payouts.delete': paysMembers('delete'),
  'tasks.add_any': changes('own_tasks.add', 'non_own_tasks.add'),
  'tasks.read_any': reads('own_tasks.read', 'non_own_tasks.read'),
  'forms.read_any': reads('patient_intake_forms.read', 'treatment_forms.read'),
  'labels.view_any': reads('patient_labels.view', 'treatment_labels.view'),
  'org_expenses.add_any': changes('own_org_expenses.add'),
  'wallets.manage_any': changes('wallets.add', 'wallets.edit', 'wallets.delete'),
  'wallets.name_default': changes('wallets.edit'),
  // Screens also check the permission for the treatment to which the lab work belongs.
  'lab_work.add': changes('own_treatments.add', 'non_own_treatments.add'),
  'lab_work.edit': changes('own_treatments.write', 'non_own_treatments.edit'),
  'lab_work.delete': changes('own_treatments.delete', 'non_own_treatments.delete'),

  'team_members.disable': online(changes('team_members.delete')),
  ...Object.fromEntries(INVITING.map((name) => [name, online(changes('team_members.add'))])),
  ...Object.fromEntries(ENABLING.map((name) => [name, online(changes('team_members.write'))])),
  'team_member_permissions.write': online(changes('team_member_permissions.write')),
  'scheduled_backups.run': online(changes('org_backups.read')),
  'drive_backup_destination.use': online(reads('org_backups.read')),
  // No permission, since all members may connect their own calendar.
  'google_calendar_integration.configure': online({ mutating: true }),
};

/**
 * The last entry for a key wins, so the combined ones must come second.
 * `team_member_permissions.write` relies on this: its combined entry adds the need to be online to
 * the plain permission.
 */
const registry: ReadonlyMap<string, AbilitySpec> = new Map([
  ...allPermissions.map((permission): [string, AbilitySpec] => [
    permissionKey(permission),
    { mutating: isMutatingPermission(permission), permission },
  ]),
  ...Object.entries(combined),
]);

/** All abilities that a screen can check. */
export const allAbilities: readonly Ability[] = [...registry.keys()].map(permissionOf);

/** Undefined for an unknown ability, which nobody has. */
export const lookupSpec = (on: string, action: string): AbilitySpec | undefined =>
  registry.get(permissionKey({ on, action }));

/** Abilities that can save a clinic from its deletion, or that its patients and members need until then. */
export const ORG_LOCK_EXEMPT_ABILITIES: readonly Ability[] = [
  'team_members.add',
  'team_members.write',
  ...INVITING,
  ...ENABLING,
  'own_appointments.cancel_or_restore',
  'non_own_appointments.cancel_or_restore',
  'scheduled_backups.run',
].map(permissionOf);

/**
 * Abilities are plain objects made in several places, so `===` on the objects would miss equal
 * ones.
 */
export const isSameAbility = (a: Ability, b: Ability): boolean => a.on === b.on && a.action === b.action;

/**
 * Tells whether a lock would block the ability, not whether the clinic has one. What isn't listed
 * as exempt counts as locked.
 */
export const isAbilityLockedByOrg = (ability: Ability): boolean =>
  !ORG_LOCK_EXEMPT_ABILITIES.some((exempt) => isSameAbility(exempt, ability));
