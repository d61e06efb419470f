/**
 * What can be permitted in a clinic. "own_" means records that belong to the member, "non_own_" all others. The order
 * matters: all lists of permissions follow it.
 */
export const RESOURCE_ACTIONS = {
  patients: ['view', 'add', 'edit', 'archive'],
  own_treatments: ['read', 'add', 'write', 'edit_financials', 'delete'],
  non_own_treatments: ['read_basic', 'read_extra', 'add', 'edit', 'edit_financials', 'delete'],
  own_appointments: ['read', 'add', 'edit', 'cancel_or_restore', 'delete'],
  non_own_appointments: ['read_basic', 'read_extra', 'add', 'edit', 'cancel_or_restore', 'delete'],
  own_transactions: ['read', 'add', 'write', 'delete'],
  non_own_transactions: ['read', 'add', 'write', 'delete'],
  team_members: ['read', 'add', 'write', 'delete'],
  team_member_permissions: ['read', 'write'],
  insights: ['view'],
  audit_logs: ['read'],
  org_backups: ['read'],
  treatment_types: ['view', 'add', 'edit', 'delete'],
  patient_labels: ['view', 'add', 'edit', 'delete'],
  treatment_labels: ['view', 'add', 'edit', 'delete'],
  expense_categories: ['read', 'add', 'edit', 'delete'],
  chairs: ['read', 'add', 'edit', 'delete'],
  patient_intake_forms: ['read', 'add', 'edit', 'delete'],
  treatment_forms: ['read', 'add', 'edit', 'delete'],
  own_tasks: ['read', 'add', 'edit', 'delete'],
  non_own_tasks: ['read', 'add', 'edit', 'delete'],
  organization_settings: ['view', 'edit'],
  org_expenses: ['read'],
  own_org_expenses: ['read', 'add', 'edit', 'delete'],
  non_own_org_expenses: ['read', 'edit', 'delete'],
  labs: ['view', 'add', 'edit', 'delete'],
  wallet_balancing: ['read', 'deposit', 'withdraw', 'delete'],
  wallets: ['read', 'read_extra', 'add', 'edit', 'delete'],
  wallet_transfers: ['read', 'add', 'delete'],
} as const;

/**
 * Derived from the object above, so a resource added there becomes part of this type without
 * another edit.
 */
export type Resource = keyof typeof RESOURCE_ACTIONS;
/**
 * Indexing with `number` turns a resource's tuple into the union of its actions, which works
 * because `as const` keeps the literals: `ActionOn<'patients'>` is 'view' | 'add' | 'edit' |
 * 'archive'.
 */
export type ActionOn<R extends Resource> = (typeof RESOURCE_ACTIONS)[R][number];

/** A permission as text: 'patients.view'. */
export type PermissionKey = { [R in Resource]: `${R}.${ActionOn<R>}` }[Resource];

/**
 * Both fields are plain strings, so a value of this type may name a pair that the registry doesn't
 * have. `PermissionKey` is the strict form.
 */
export type Permission = { on: string; action: string };

/**
 * The joined text serves as a key in sets and maps, where two separate `{ on, action }` objects
 * with equal fields would count as different.
 */
export const permissionKey = ({ on, action }: Permission) => `${on}.${action}`;

/**
 * Undoes `permissionKey` without a check against the registry. Text with no dot gives an empty
 * action: 'patients' becomes `{ on: 'patients', action: '' }`.
 */
export const permissionOf = (key: string): Permission => {
  const [on = '', action = ''] = key.split('.');
  return { on, action };
};

/**
 * `Object.fromEntries` loses the literal types, so the cast restores the exact actions of each
 * resource. `resolvePermissions` walks this object to give each action an explicit true or false.
 */
export const PERMISSION_REGISTRY = Object.fromEntries(
  Object.entries(RESOURCE_ACTIONS).map(([resource, actions]) => [resource, { actions }]),
) as unknown as { readonly [R in Resource]: { readonly actions: (typeof RESOURCE_ACTIONS)[R] } };

/** All permissions, in the order of the registry. */
export const allPermissions = Object.entries(RESOURCE_ACTIONS).flatMap(([on, actions]) =>
  actions.map((action) => ({ on, action }) as { on: Resource; action: string }),
);

export const PERMISSION_ACTION_MUTATES = {
  view: false,
  read: false,
  read_basic: false,
  read_extra: false,
  add: true,
  edit: true,
  write: true,
  archive: true,
  delete: true,
  cancel_or_restore: true,
  edit_financials: true,
  deposit: true,
  withdraw: true,
} as const;

/**
 * An action without an entry counts as not mutating, so a new one that changes data must be listed
 * above. `Object.hasOwn` keeps inherited names such as 'toString' from being looked up.
 */
export const isMutatingPermission = ({ action }: Permission): boolean =>
  Object.hasOwn(PERMISSION_ACTION_MUTATES, action) &&
  PERMISSION_ACTION_MUTATES[action as keyof typeof PERMISSION_ACTION_MUTATES];

/** Users who have set up a second factor have no access to these until they have given it in the session. */
export const MFA_SENSITIVE_RESOURCES: readonly Resource[] = [
  'patients',
  'own_treatments',
  'non_own_treatments',
  'own_appointments',
  'non_own_appointments',
  'own_transactions',
  'non_own_transactions',
];

/** The action that counts as reading a resource. */
export const READ_EQUIVALENT: Readonly<Partial<Record<Resource, 'read' | 'read_basic' | 'read_extra' | 'view'>>> =
  Object.fromEntries(
    Object.entries(RESOURCE_ACTIONS).flatMap(([resource, actions]) => {
      // The first match in the order of the registry wins, and 'read_extra' is no candidate:
      // non_own_treatments gives 'read_basic'.
      const reads = actions.find((action) => ['read', 'read_basic', 'view'].includes(action));
      // The empty array makes `flatMap` drop a resource that has none of these actions, hence the
      // `Partial` in the type.
      return reads ? [[resource, reads]] : [];
    }),
  );
