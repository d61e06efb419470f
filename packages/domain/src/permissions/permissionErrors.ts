/*
 * Defines the errors for refused access, each with the ids and the permission as fields, so that
 * handlers needn't parse the message. Denied permissions share a base class; a missing membership
 * and a locked clinic extend `Error` directly, so a handler for the base class doesn't catch them.
 */
import type { OrgLock } from './organizationLock.ts';
import type { Permission } from './registry.ts';

/** A permission is missing, in a clinic or in the operators' console. */
export class BasePermissionDeniedError extends Error {
  /**
   * Typed as `string` on purpose: a narrower literal type would stop subclasses from setting names
   * of their own.
   */
  override readonly name: string = 'BasePermissionDeniedError';
}

export class PermissionDeniedError extends BasePermissionDeniedError {
  override readonly name = 'PermissionDeniedError';
  readonly action: string;
  readonly on: string;
  readonly userId: string;
  readonly orgId: string;

  constructor({ on, action }: Permission, userId: string, orgId: string) {
    super(`Permission denied: action=${action} on=${on} for user=${userId} in org=${orgId}`);
    this.action = action;
    this.on = on;
    this.userId = userId;
    this.orgId = orgId;
  }
}

export class NotAMemberError extends Error {
  override readonly name = 'NotAMemberError';
  readonly userId: string;
  readonly orgId: string;

  constructor(userId: string, orgId: string) {
    super(`User ${userId} is not a non-disabled member of org ${orgId}`);
    this.userId = userId;
    this.orgId = orgId;
  }
}

export class OrgLockedError extends Error {
  override readonly name = 'OrgLockedError';
  readonly action: string;
  readonly on: string;
  readonly orgId: string;
  /**
   * Kept whole, so a handler can also read `scheduledFor`, which the message leaves out.
   */
  readonly lock: OrgLock;

  constructor({ on, action }: Permission, orgId: string, lock: OrgLock) {
    super(`Organization locked (${lock.code}): action=${action} on=${on} in org=${orgId}`);
    this.action = action;
    this.on = on;
    this.orgId = orgId;
    this.lock = lock;
  }
}
