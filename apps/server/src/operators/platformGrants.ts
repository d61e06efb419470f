import type { Permission } from '@quorvelane/domain/permissions';
import {
  PLATFORM_ROLE_DEFAULTS,
  PlatformPermissionChecker,
  type PlatformPermissionOverride,
  type PlatformRole,
  resolvePlatformPermissions,
} from '@quorvelane/domain/platformPermissions';
import type { Services } from '../services.ts';
import { perStore } from '../store/perStore.ts';
import type { Rows } from '../store/rows.ts';
import { stableId } from '../store/stableId.ts';
import type { Store } from '../store/store.ts';
import { clinicAssignmentsOf } from './clinicAssignments.ts';

type Needs = Pick<Services, 'store' | 'rows'>;

/** Roles and exceptions of those who run the service. */
export const platformGrantsOf = perStore(({ sqlite }) => {
  const selectRoles = sqlite
    .prepare<[string], PlatformRole>('select role from platform_roles where user_id = ? order by granted_at, rowid')
    .pluck();
  const selectOverrides = sqlite.prepare<[string], PlatformPermissionOverride>(
    'select resource as "on", action, effect from platform_overrides where user_id = ? order by set_at, rowid',
  );
  const selectOperators = sqlite
    .prepare<[], string>('select user_id from platform_roles union select user_id from platform_overrides')
    .pluck();
  const addRole = sqlite.prepare('insert or ignore into platform_roles values (?, ?, ?)');
  const removeRole = sqlite.prepare('delete from platform_roles where user_id = ? and role = ?');
  const removeOverrides = sqlite.prepare('delete from platform_overrides where user_id = ?');
  const setOverride = sqlite.prepare('insert or replace into platform_overrides values (?, ?, ?, ?, ?)');
  const removeOverride = sqlite.prepare(
    'delete from platform_overrides where user_id = ? and resource = ? and action = ?',
  );

  return {
    rolesOf: (userId: string): PlatformRole[] => selectRoles.all(userId),
    overridesOf: (userId: string): PlatformPermissionOverride[] => selectOverrides.all(userId),
    /** Everybody who has a role or an exception. */
    operators: (): string[] => selectOperators.all(),
    isOperator: (userId: string): boolean => selectOperators.all().includes(userId),
    addRole: (userId: string, role: PlatformRole) => addRole.run(userId, role, new Date().toISOString()),
    removeRole: (userId: string, role: PlatformRole) => removeRole.run(userId, role),
    removeOverrides: (userId: string) => removeOverrides.run(userId),
    setOverride: (userId: string, { on, action, effect }: PlatformPermissionOverride) =>
      setOverride.run(userId, on, action, effect, new Date().toISOString()),
    removeOverride: (userId: string, { on, action }: Permission) => removeOverride.run(userId, on, action),
  };
});

/** What somebody may do on the platform, as it is now; undefined for everybody who doesn't run the service. */
export const operatorRightsOf = (store: Store, userId: string): PlatformPermissionChecker | undefined => {
  const grants = platformGrantsOf(store);
  const roles = grants.rolesOf(userId);
  const overrides = grants.overridesOf(userId);
  if (roles.length === 0 && overrides.length === 0) return undefined;
  const checker = new PlatformPermissionChecker({ userId, roles, ...resolvePlatformPermissions({ roles, overrides }) });
  return checker.list().length > 0 ? checker : undefined;
};

/** Tells an operator's devices what they may do, pair by pair. To be called in a transaction. */
export const tellDevices = ({ store, rows }: Needs, userId: string): void => {
  const own = { user_id: userId };
  const pairs = operatorRightsOf(store, userId)?.list() ?? [];
  const granted = new Map(pairs.map(({ on, action }) => [stableId('platform', userId, on, action), { on, action }]));
  const known = new Set(rows.find('resolved_platform_permissions', own).map(({ id }) => id));
  for (const id of known) if (!granted.has(id)) rows.remove('resolved_platform_permissions', id);
  for (const [id, { on, action }] of granted) {
    if (!known.has(id)) rows.write('resolved_platform_permissions', { id, ...own, resource: on, action });
  }
};

/** Whoever comes back begins without the clinics that they looked after. */
const forgetDismissed = (store: Store, userId: string): void => {
  if (!platformGrantsOf(store).isOperator(userId)) clinicAssignmentsOf(store).forgetOperator(userId);
};

/** Replaces all roles. Without any, the exceptions go, too: one that allows would keep the console open. */
export const setPlatformRoles = (services: Needs, userId: string, roles: readonly PlatformRole[]): void =>
  services.store.transaction(() => {
    const grants = platformGrantsOf(services.store);
    for (const role of grants.rolesOf(userId)) if (!roles.includes(role)) grants.removeRole(userId, role);
    for (const role of roles) grants.addRole(userId, role);
    if (roles.length === 0) grants.removeOverrides(userId);
    forgetDismissed(services.store, userId);
    tellDevices(services, userId);
  });

/** Without an effect, the exception is removed, and the roles decide again. */
export const setPlatformOverride = (
  services: Needs,
  userId: string,
  { on, action, effect }: Permission & { effect: PlatformPermissionOverride['effect'] | null },
): void =>
  services.store.transaction(() => {
    const grants = platformGrantsOf(services.store);
    if (effect) grants.setOverride(userId, { on, action, effect });
    else grants.removeOverride(userId, { on, action });
    forgetDismissed(services.store, userId);
    tellDevices(services, userId);
  });

/** A new version of the server may have roles that grant something else. To be called in a transaction. */
export const followPlatformRoleTable = (store: Store, rows: Rows): void => {
  if (!store.replace('platform_role_defaults', JSON.stringify(PLATFORM_ROLE_DEFAULTS))) return;
  for (const userId of platformGrantsOf(store).operators()) tellDevices({ store, rows }, userId);
};
