/*
 * Turns a member's roles, permissions and overrides into short Arabic texts and into lookup maps.
 * Role names pass through `defaultsOf`, on which both the effective map and the delta lists are
 * built, so an unknown role adds nothing to either. Form values are first rewritten as overrides
 * and then take the same path as these. The access sentence works apart from that: it takes a
 * ready map and sorts the resources of one group into managed and viewed.
 */
import { accessSentence } from './accessSentence.ts';
import { type GrantDeltas, listGrantDeltas as listDeltas, type PermissionOverride } from './grantDeltas.ts';
import { ACTION_LABEL_AR, RESOURCE_LABEL_AR, RESOURCE_NAMES_IN_SUMMARIES } from './permissionTexts.ts';
import { type Permission, permissionKey, type Resource } from './registry.ts';
import { type MemberRole, ROLE_DEFAULTS } from './roles.ts';
import type { PermissionFormValues } from './validateDiff.ts';

export { pluralizeExtraGrants, pluralizeRemovedDefaults } from './grantDeltas.ts';

/** The actions that a member may do, by resource. Resources without any may be absent. */
export type EffectivePermissionMap = { [resource: string]: ReadonlySet<string> | undefined };

/**
 * The order within a group is the order in which the names reach the sentence. `satisfies` rejects
 * a misspelt resource yet keeps the literal keys, from which `PermissionGroupKey` is derived.
 */
const groups = {
  patients: [
    'patients',
    'patient_labels',
    'own_appointments',
    'non_own_appointments',
    'own_treatments',
    'non_own_treatments',
    'treatment_labels',
    'treatment_types',
    'patient_intake_forms',
    'treatment_forms',
  ],
  financials: [
    'own_transactions',
    'non_own_transactions',
    'expense_categories',
    'org_expenses',
    'own_org_expenses',
    'non_own_org_expenses',
    'insights',
    'wallet_balancing',
    'wallets',
    'wallet_transfers',
  ],
  clinic: [
    'team_members',
    'team_member_permissions',
    'chairs',
    'labs',
    'organization_settings',
    'org_backups',
    'own_tasks',
    'non_own_tasks',
    'audit_logs',
  ],
} as const satisfies Record<string, readonly Resource[]>;
export type PermissionGroupKey = keyof typeof groups;

/** Only doctors have work of their own. */
const doctorsOwn: readonly Resource[] = ['own_appointments', 'own_treatments', 'own_transactions'];
/** Names for members without work of their own: not "the colleagues' appointments", but "the appointments". */
const namesWithoutOwn: Partial<Record<Resource, string>> = {
  non_own_appointments: 'المواعيد',
  non_own_treatments: 'المعالجات',
  non_own_transactions: 'المعاملات المالية',
  non_own_tasks: 'المهام',
};

/**
 * Actions in neither list, such as `edit_financials`, `cancel_or_restore`, `deposit` and
 * `withdraw`, don't bring a resource into the sentence by themselves.
 */
const managing = ['add', 'edit', 'write', 'delete', 'archive'];
const viewing = ['read', 'read_basic', 'read_extra', 'view'];

/** "يدير المرضى ومواعيده ويطّلع على الخدمات"; null if the member has no access to anything in the group. */
export const summarizeGroupAccess = (
  effective: EffectivePermissionMap,
  group: PermissionGroupKey,
  targetIsDoctor: boolean,
): string | null => {
  const resources = groups[group].filter((resource) => targetIsDoctor || !doctorsOwn.includes(resource));
  const holdsAny = (resource: Resource, actions: readonly string[]) =>
    actions.some((action) => effective[resource]?.has(action));
  // A resource without a special name yields undefined here, so `||` goes on to the common table.
  const nameOf = (resource: Resource) =>
    (!targetIsDoctor && namesWithoutOwn[resource]) || RESOURCE_NAMES_IN_SUMMARIES[resource];

  const managed = resources.filter((resource) => holdsAny(resource, managing));
  // Managing wins: with `view` and `add` a resource is named once, among the managed ones.
  const viewed = resources.filter((resource) => !managed.includes(resource) && holdsAny(resource, viewing));
  return accessSentence({ managed: managed.map(nameOf), viewed: viewed.map(nameOf) });
};

/**
 * `Object.hasOwn` keeps a role called "constructor", for example, from reaching an inherited
 * property. Roles that share a permission yield it twice; the sets built from this list absorb
 * that.
 */
const defaultsOf = (roles: readonly string[]): readonly Permission[] =>
  roles.flatMap((role) => (Object.hasOwn(ROLE_DEFAULTS, role) ? ROLE_DEFAULTS[role as MemberRole] : []));

const defaultKeysOf = (roles: readonly string[]): ReadonlySet<string> => new Set(defaultsOf(roles).map(permissionKey));

export const rolesToEffectiveMap = (roles: readonly string[]): EffectivePermissionMap => {
  const map: Record<string, Set<string>> = {};
  for (const { on, action } of defaultsOf(roles)) {
    // Created on first use, so a resource that no role grants stays absent from the map.
    map[on] ??= new Set();
    map[on].add(action);
  }
  return map;
};

/**
 * Unknown keys are shown as they are: "rockets" and "launch" become "rockets — launch".
 */
const grantLabel = (on: string, action: string) =>
  `${RESOURCE_LABEL_AR[on] ?? on} — ${ACTION_LABEL_AR[action] ?? action}`;

/**
 * An override that merely repeats the defaults appears in neither list, for example allowing what
 * a role already allows.
 */
export const listGrantDeltas = (roles: readonly string[], overrides: readonly PermissionOverride[]): GrantDeltas =>
  listDeltas(defaultKeysOf(roles), overrides, grantLabel);

/**
 * An undefined value means no override, whereas false is an explicit denial; treating both alike
 * would list untouched defaults as removed.
 */
export const listGrantDeltasFromFormValues = (roles: readonly string[], values: PermissionFormValues): GrantDeltas =>
  listGrantDeltas(
    roles,
    Object.entries(values).flatMap(([on, actions]) =>
      Object.entries(actions ?? {}).flatMap(([action, isOn]) =>
        isOn === undefined ? [] : [{ on, action, effect: isOn ? 'allow' : 'deny' }],
      ),
    ),
  );

/**
 * Roles without a label, or with an empty one, are left out before joining, so no stray separator
 * remains. `||` turns the empty text of an empty list into null.
 */
export const describeRoles = (
  roles: readonly string[],
  labels: Readonly<Record<string, string | undefined>>,
): string | null =>
  roles
    .map((role) => (Object.hasOwn(labels, role) ? labels[role] : undefined))
    .filter(Boolean)
    .join(' / ') || null;
