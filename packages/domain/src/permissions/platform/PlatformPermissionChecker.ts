/*
 * Answers what an operator of the platform may do, from a resolved map of permissions. A checker
 * is made either from a resolved payload or from roles and overrides that are loaded and resolved
 * first; both ways refuse a user who has neither. After that, `can` is the base for the other
 * checks: `assert` throws on its false, and the rules about passing rights on combine several of
 * its answers. Answers are remembered for the checker's lifetime, which relies on the map staying
 * as it was.
 */
import { BasePermissionDeniedError } from '../permissionErrors.ts';
import { evaluatePredicate, type PermissionPredicate, WeakPredicateCache } from '../predicates.ts';
import type { Permission } from '../registry.ts';
import type { ResourceMap } from '../resolvePermissions.ts';
import type { PlatformRole } from './platformRegistry.ts';
import { type PlatformPermissionOverride, resolvePlatformPermissions } from './resolvePlatformPermissions.ts';

export type PlatformPermissionPayload = { resolved: ResourceMap; roles: readonly PlatformRole[] };

/**
 * Both methods take the user's id and are called at the same time, so neither may rely on the
 * other having finished.
 */
export type PlatformPermissionSource = {
  rolesForUser(userId: string): Promise<readonly PlatformRole[]>;
  overridesForUser(userId: string): Promise<readonly PlatformPermissionOverride[]>;
};

export class PlatformPermissionDeniedError extends BasePermissionDeniedError {
  override readonly name = 'PlatformPermissionDeniedError';
  readonly action: string;
  readonly on: string;
  readonly userId: string;

  constructor({ on, action }: Permission, userId: string) {
    super(`Platform permission denied: action=${action} on=${on} for user=${userId}`);
    this.action = action;
    this.on = on;
    this.userId = userId;
  }
}

/**
 * Doesn't extend the base class for denied permissions: here the user has no standing at all,
 * while a denial concerns one permission.
 */
export class NotAPlatformAdminError extends Error {
  override readonly name = 'NotAPlatformAdminError';
  readonly userId: string;

  constructor(userId: string) {
    super(`User ${userId} is not a platform admin`);
    this.userId = userId;
  }
}

/**
 * Flattens a map into pairs and keeps just what is exactly true. From `{ admins: { grant: true,
 * view: false }, x: undefined }` it yields one pair, `admins` with `grant`; the default value
 * covers the undefined entry.
 */
const grantedIn = (map: Readonly<Record<string, Readonly<Record<string, boolean | undefined>> | undefined>>) =>
  Object.entries(map).flatMap(([on, actions = {}]) =>
    Object.keys(actions)
      .filter((action) => actions[action] === true)
      .map((action): Permission => ({ action, on })),
  );

/** What one operator of the service may do. It never changes: a change of rights makes a new one. */
export class PlatformPermissionChecker {
  readonly userId: string;
  readonly roles: readonly PlatformRole[];
  readonly #resolved: ResourceMap;
  readonly #results = new WeakPredicateCache();

  constructor({ userId, roles, resolved }: PlatformPermissionPayload & { userId: string }) {
    this.userId = userId;
    this.roles = roles;
    this.#resolved = resolved;
  }

  /** Made from the permissions that the server has resolved. Throws a `NotAPlatformAdminError` without any. */
  static fromCache(payload: PlatformPermissionPayload, userId: string): PlatformPermissionChecker {
    // A payload whose entries are all false counts as empty. One role, or one granted permission
    // without a role, is enough.
    if (payload.roles.length === 0 && grantedIn(payload.resolved).length === 0)
      throw new NotAPlatformAdminError(userId);
    return new PlatformPermissionChecker({ ...payload, userId });
  }

  /** Made from roles and overrides. Fails with a `NotAPlatformAdminError` without any. */
  static async fromDb(source: PlatformPermissionSource, userId: string): Promise<PlatformPermissionChecker> {
    const [roles, overrides] = await Promise.all([source.rolesForUser(userId), source.overridesForUser(userId)]);
    // Looks at the loaded rows before they are resolved, so a user without any costs no further
    // work.
    if (roles.length === 0 && overrides.length === 0) throw new NotAPlatformAdminError(userId);
    return new PlatformPermissionChecker({ userId, roles, ...resolvePlatformPermissions({ roles, overrides }) });
  }

  can(predicate: PermissionPredicate): boolean {
    const known = this.#results.get(predicate);
    // Compared with undefined because a remembered false is an answer too; a plain truth test
    // would evaluate every refusal again.
    if (known !== undefined) return known;
    // A resource or action absent from the map counts as not granted.
    const result = evaluatePredicate(predicate, ({ on, action }) => this.#resolved[on]?.[action] === true);
    this.#results.set(predicate, result);
    return result;
  }

  /** Whether the operator may grant the permission to others, or deny it. Only owners may grant the right to grant. */
  canOverride(permission: Permission): boolean {
    // Holding `admins.grant` and a permission is enough to pass that permission on, but
    // `admins.grant` itself also needs the role `superadmin_owner`.
    const isGrant = permission.on === 'admins' && permission.action === 'grant';
    return (
      this.can({ on: 'admins', action: 'grant' }) &&
      this.can(permission) &&
      (!isGrant || this.roles.includes('superadmin_owner'))
    );
  }

  /** Those of the requested permissions that the operator doesn't have. */
  pairsExceedingAuthority(requested: Parameters<typeof grantedIn>[0]): Permission[] {
    // Just the entries set to true are compared; false and undefined ask for nothing and can't
    // exceed anything.
    return grantedIn(requested).filter((permission) => !this.can(permission));
  }

  assert(permission: Permission): void {
    if (!this.can(permission)) throw new PlatformPermissionDeniedError(permission, this.userId);
  }

  /**
   * Hands out the map itself and not a copy, so callers must treat it as read-only: a change would
   * reach new checks but not the remembered answers.
   */
  resolvedMap(): ResourceMap {
    return this.#resolved;
  }

  list(): Permission[] {
    return grantedIn(this.#resolved);
  }
}
