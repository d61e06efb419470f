import { type OrgLock, orgLockFromDeletionSchedule } from './organizationLock.ts';
import {
  MFA_SENSITIVE_RESOURCES,
  PERMISSION_REGISTRY,
  type Permission,
  permissionKey,
  type Resource,
} from './registry.ts';
import { parseRoles, ROLE_DEFAULTS } from './roles.ts';

export type PermissionMembership = {
  organization_id: string;
  user_organization_association_id: string;
  roles: readonly string[];
};
export type PermissionOverrideRow = {
  organization_id: string | null;
  on: string | null;
  action: string | null;
  effect: string | null;
};
export type MfaState = { enabled: boolean; aal: 'aal1' | 'aal2' };

/** Whether something is granted: `map.patients.view`. */
export type ResourceMap = Record<string, Record<string, boolean>>;

export type ResolvedPermissions = {
  byOrg: Record<string, ResourceMap>;
  memberByOrg: Record<string, string>;
  rolesByOrg: Record<string, string[]>;
  /** Only clinics that are locked have an entry. */
  orgLockByOrg?: Record<string, OrgLock>;
};

const defaultsFor = (roles: readonly string[]) => {
  const defaults = new Set<string>();
  for (const role of roles) {
    const granted: readonly Permission[] | undefined = Object.hasOwn(ROLE_DEFAULTS, role)
      ? ROLE_DEFAULTS[role as keyof typeof ROLE_DEFAULTS]
      : undefined;
    if (!granted) {
      console.warn(
        `[permission-checker] resolvePermissions: ignoring unknown role ${JSON.stringify(role)}; caller is likely passing an unparsed Postgres array literal — see parsePgEnumArray.`,
      );
    }
    for (const permission of granted ?? []) defaults.add(permissionKey(permission));
  }
  return defaults;
};

/** The effect for each permission: a denial wins over a grant, whatever their order. */
const overridesForOrg = (overrides: readonly PermissionOverrideRow[], organizationId: string) => {
  const effects = new Map<string, string>();
  for (const { organization_id, on, action, effect } of overrides) {
    if (organization_id !== organizationId || !on || !action || !effect) continue;
    const key = permissionKey({ on, action });
    if (effects.get(key) !== 'deny') effects.set(key, effect);
  }
  return effects;
};

/** An owner's overrides don't count: they are from before somebody became an owner, and nobody can change them now. */
export const overridesInForce = <Row>(roles: readonly string[], overrides: readonly Row[]): readonly Row[] =>
  roles.includes('owner') ? [] : overrides;

/**
 * `org_expenses.read` stands for reading one's own expenses and those of others, unless one of these is denied. In the
 * result, members have it if they may read either.
 */
const expandOrgExpenses = (map: ResourceMap, defaults: Set<string>, overrides: Map<string, string>) => {
  const whole = overrides.get('org_expenses.read');
  const readsWhole = whole ? whole === 'allow' : defaults.has('org_expenses.read');
  const readsSide = (side: 'own_org_expenses' | 'non_own_org_expenses') => {
    const effect = overrides.get(`${side}.read`);
    if (effect) return effect === 'allow';
    return whole !== 'deny' && (defaults.has(`${side}.read`) || readsWhole);
  };
  const own = readsSide('own_org_expenses');
  const others = readsSide('non_own_org_expenses');
  Object.assign(map.own_org_expenses ?? {}, { read: own });
  Object.assign(map.non_own_org_expenses ?? {}, { read: others });
  Object.assign(map.org_expenses ?? {}, { read: own || others });
};

/**
 * What a user may do in each clinic: the defaults of their roles, changed by their overrides.
 *
 *     resolvePermissions({ memberships, overrides, mfaState }).byOrg[clinicId].patients.view
 */
export const resolvePermissions = ({
  memberships,
  overrides,
  mfaState,
}: {
  memberships: readonly PermissionMembership[];
  overrides: readonly PermissionOverrideRow[];
  mfaState: MfaState;
}): ResolvedPermissions => {
  const resolved: ResolvedPermissions = { byOrg: {}, memberByOrg: {}, rolesByOrg: {} };
  const owesFactor = mfaState.enabled && mfaState.aal !== 'aal2';
  for (const { organization_id, user_organization_association_id, roles } of memberships) {
    const defaults = defaultsFor(roles);
    const effects = overridesForOrg(overrides, organization_id);
    const map: ResourceMap = {};
    for (const [resource, { actions }] of Object.entries(PERMISSION_REGISTRY)) {
      const isSuppressed = owesFactor && MFA_SENSITIVE_RESOURCES.includes(resource as Resource);
      map[resource] = Object.fromEntries(
        actions.map((action) => {
          const key = permissionKey({ on: resource, action });
          const effect = effects.get(key);
          return [action, !isSuppressed && (effect ? effect === 'allow' : defaults.has(key))];
        }),
      );
    }
    expandOrgExpenses(map, defaults, effects);
    resolved.byOrg[organization_id] = map;
    resolved.memberByOrg[organization_id] = user_organization_association_id;
    resolved.rolesByOrg[organization_id] = [...roles];
  }
  return resolved;
};

export type PermissionRow = {
  organization_id: string | null;
  uoa_id: string;
  roles: string | null;
  deletion_scheduled_for: string | null;
  resource: string | null;
  action: string | null;
};

/** The signed-in user's permissions, from the rows that the server resolved. Those without a row are not granted. */
export const permissionPayloadFromRows = (
  rows: readonly PermissionRow[],
  userId: string | null | undefined,
): ResolvedPermissions | undefined => {
  if (!userId || rows.length === 0) return undefined;
  const payload = { byOrg: {}, memberByOrg: {}, rolesByOrg: {}, orgLockByOrg: {} } as Required<ResolvedPermissions>;
  for (const { organization_id: id, uoa_id, roles, deletion_scheduled_for, resource, action } of rows) {
    if (!id) continue;
    if (!payload.byOrg[id]) {
      payload.byOrg[id] = {};
      payload.memberByOrg[id] = uoa_id;
      payload.rolesByOrg[id] = parseRoles(roles);
      const lock = orgLockFromDeletionSchedule(deletion_scheduled_for);
      if (lock) payload.orgLockByOrg[id] = lock;
    }
    if (!resource || !action) continue;
    payload.byOrg[id][resource] ??= {};
    payload.byOrg[id][resource][action] = true;
  }
  return payload;
};
