/*
 * Declares which actions exist on which platform resource and derives the rest from that one
 * table: the types, the flat list of pairs, the registry and the owner's defaults. An action added
 * to the table thus reaches the owner role without further changes, while the other roles list
 * their pairs by hand. The order of the table carries over into the derived lists.
 */
import { anyOf } from '../predicates.ts';
import type { Permission } from '../registry.ts';

/** What the service's operators can be permitted, outside of clinics. The actions are shown in this order. */
export const PLATFORM_RESOURCE_ACTIONS = {
  users: ['read', 'list', 'search_by_name', 'create', 'update', 'ban'],
  identifiers: ['update'],
  passwords: ['reset'],
  demo_accounts: ['read', 'create'],
  admins: ['read', 'grant'],
  audit_logs: ['read'],
  insights: ['view'],
  organizations: [
    'create',
    'read',
    'read_all',
    'assign',
    'list',
    'search_by_name',
    'update',
    'disable',
    'ban',
    'delete',
    'transfer_ownership',
  ],
  impersonation: ['start'],
  tenant_audit_logs: ['read'],
  global_catalogue: ['read', 'create', 'update', 'delete'],
  currency_rates: ['read', 'create', 'update'],
  system_alerts: ['read', 'create', 'update', 'delete'],
  team_members: ['read', 'list', 'create', 'update', 'delete'],
  signup_reviews: ['read', 'decide'],
  signup_gate: ['read', 'update'],
  client_capabilities: ['read', 'update'],
} as const;

export type PlatformResource = keyof typeof PLATFORM_RESOURCE_ACTIONS;
/**
 * Builds one member for each resource and then joins them, so an action is tied to its own
 * resource. For example, passwords with reset is valid, but passwords with read doesn't compile.
 */
export type PlatformPermission = {
  [R in PlatformResource]: { on: R; action: (typeof PLATFORM_RESOURCE_ACTIONS)[R][number] };
}[PlatformResource];

/**
 * Object.fromEntries loses the link between a key and its actions, so the cast restores it. It
 * goes through unknown, which means the compiler doesn't compare the two: a change to the value
 * built here must be repeated in the type.
 */
export const PLATFORM_PERMISSION_REGISTRY = Object.fromEntries(
  Object.entries(PLATFORM_RESOURCE_ACTIONS).map(([resource, actions]) => [resource, { actions }]),
) as unknown as {
  readonly [R in PlatformResource]: { readonly actions: (typeof PLATFORM_RESOURCE_ACTIONS)[R] };
};

/**
 * Flattens the table in its own order: the six users pairs come first, then identifiers.update,
 * then passwords.reset, and so on to 49 pairs.
 */
export const allPlatformPermissions: readonly PlatformPermission[] = Object.entries(PLATFORM_RESOURCE_ACTIONS).flatMap(
  ([on, actions]) => actions.map((action) => ({ on, action }) as PlatformPermission),
);

/** True for every operator who has any permission. */
export const ANY_PLATFORM_PERMISSION = anyOf(allPlatformPermissions);

/**
 * The satisfies clause rejects pairs that the table doesn't have, yet keeps the role names as
 * literal keys for PlatformRole. Roles add up: an operator with both reseller and support gets the
 * union.
 */
export const PLATFORM_ROLE_DEFAULTS = {
  superadmin_owner: allPlatformPermissions,
  superadmin_reseller: [
    { on: 'organizations', action: 'create' },
    { on: 'organizations', action: 'read' },
    { on: 'organizations', action: 'update' },
    { on: 'users', action: 'read' },
    { on: 'users', action: 'create' },
    { on: 'users', action: 'update' },
    { on: 'team_members', action: 'read' },
    { on: 'team_members', action: 'create' },
    { on: 'team_members', action: 'update' },
    { on: 'team_members', action: 'delete' },
  ],
  superadmin_support: [
    { on: 'organizations', action: 'read' },
    { on: 'users', action: 'read' },
    { on: 'users', action: 'update' },
    { on: 'team_members', action: 'read' },
    { on: 'team_members', action: 'update' },
    { on: 'signup_reviews', action: 'read' },
    { on: 'signup_gate', action: 'read' },
    { on: 'client_capabilities', action: 'read' },
  ],
} as const satisfies Record<string, readonly PlatformPermission[]>;

/**
 * A new role must also be added to each record keyed by this type, such as
 * PLATFORM_LOCKED_ON_BY_TARGET_ROLE, or the code doesn't compile.
 */
export type PlatformRole = keyof typeof PLATFORM_ROLE_DEFAULTS;
/** In the order in which they are shown. */
export const PLATFORM_ROLES = Object.keys(PLATFORM_ROLE_DEFAULTS) as readonly PlatformRole[];

/** The permissions that can't be taken from an operator with a role. */
export const PLATFORM_LOCKED_ON_BY_TARGET_ROLE: Readonly<Record<PlatformRole, readonly Permission[]>> = {
  superadmin_owner: [],
  superadmin_reseller: [],
  superadmin_support: [],
};
