import { isLockedByOrg, type OrgLock, orgLockFromDeletionSchedule } from './organizationLock.ts';
import { NotAMemberError, OrgLockedError, PermissionDeniedError } from './permissionErrors.ts';
import { evaluatePredicate, type PermissionPredicate, WeakPredicateCache } from './predicates.ts';
import type { Permission } from './registry.ts';
import {
  overridesInForce,
  type PermissionMembership,
  type PermissionOverrideRow,
  type ResolvedPermissions,
  type ResourceMap,
  resolvePermissions,
} from './resolvePermissions.ts';

type Inputs = {
  userId: string;
  orgId: string;
  memberId: string;
  resolved: ResourceMap;
  roles: readonly string[];
  orgLock: OrgLock | null;
};

export type PermissionStore = {
  membershipsForUser(
    userId: string,
  ): Promise<readonly (PermissionMembership & { organization_deletion_scheduled_for: string | null })[]>;
  overridesForUser(userId: string): Promise<readonly PermissionOverrideRow[]>;
};

/**
 * What one member may do in one clinic. It is immutable: a change of rights makes a new one.
 *
 *     checker.can({ on: 'patients', action: 'add' })
 */
export class PermissionChecker {
  readonly userId: string;
  readonly orgId: string;
  readonly memberId: string;
  readonly resolved: ResourceMap;
  readonly roles: readonly string[];
  readonly orgLock: OrgLock | null;
  readonly #results = new WeakPredicateCache();

  constructor({ userId, orgId, memberId, resolved, roles, orgLock }: Inputs) {
    this.userId = userId;
    this.orgId = orgId;
    this.memberId = memberId;
    this.resolved = resolved;
    this.roles = roles;
    this.orgLock = orgLock;
  }

  /** Ignores the lock of a clinic that is due for deletion, for actions that can still save it, such as a new owner. */
  withoutOrgLock(): PermissionChecker {
    return this.orgLock ? new PermissionChecker({ ...this, orgLock: null }) : this;
  }

  /** Made from the permissions that the server has resolved. Throws a `NotAMemberError`. */
  static fromCache(payload: ResolvedPermissions, userId: string, orgId: string): PermissionChecker {
    const memberId = payload.memberByOrg[orgId];
    if (!memberId) throw new NotAMemberError(userId, orgId);
    return new PermissionChecker({
      userId,
      orgId,
      memberId,
      resolved: payload.byOrg[orgId] ?? {},
      roles: payload.rolesByOrg[orgId] ?? [],
      orgLock: payload.orgLockByOrg?.[orgId] ?? null,
    });
  }

  /** Made from roles and overrides. Fails with a `NotAMemberError`. */
  static async fromDb(store: PermissionStore, userId: string, orgId: string): Promise<PermissionChecker> {
    const membership = (await store.membershipsForUser(userId)).find((one) => one.organization_id === orgId);
    if (!membership) throw new NotAMemberError(userId, orgId);
    const overrides = overridesInForce(membership.roles, await store.overridesForUser(userId));
    const mfaState = { enabled: false, aal: 'aal2' } as const;
    return new PermissionChecker({
      userId,
      orgId,
      memberId: membership.user_organization_association_id,
      resolved: resolvePermissions({ memberships: [membership], overrides, mfaState }).byOrg[orgId] ?? {},
      roles: membership.roles,
      orgLock: orgLockFromDeletionSchedule(membership.organization_deletion_scheduled_for) ?? null,
    });
  }

  /** Whether the member has the permissions of the predicate, and the clinic's lock doesn't block them. */
  can(predicate: PermissionPredicate): boolean {
    const known = this.#results.get(predicate);
    if (known !== undefined) return known;
    const result = evaluatePredicate(
      predicate,
      (permission) => this.holds(permission) && !isLockedByOrg(this.orgLock, permission),
    );
    this.#results.set(predicate, result);
    return result;
  }

  /** Whether the member may grant the permission to others, or deny it to them. */
  canOverride(permission: Permission): boolean {
    if (!this.holds({ on: 'team_member_permissions', action: 'write' }) || !this.holds(permission)) return false;
    return permission.on !== 'team_member_permissions' || this.roles.includes('owner');
  }

  assert(permission: Permission): void {
    if (this.orgLock && isLockedByOrg(this.orgLock, permission)) {
      throw new OrgLockedError(permission, this.orgId, this.orgLock);
    }
    if (!this.can(permission)) throw new PermissionDeniedError(permission, this.userId, this.orgId);
  }

  /** Whether the permission is granted, also while the clinic's lock blocks it. */
  holds({ on, action }: Permission): boolean {
    return this.resolved[on]?.[action] === true;
  }

  list(): Permission[] {
    return Object.entries(this.resolved).flatMap(([on, actions]) =>
      Object.keys(actions)
        .filter((action) => actions[action])
        .map((action) => ({ action, on })),
    );
  }
}
