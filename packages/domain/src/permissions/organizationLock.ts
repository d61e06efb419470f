import { isMutatingPermission, type Permission } from './registry.ts';

/** A clinic that is due for deletion is read-only, with few exceptions. */
export type OrgLock = { code: 'pending_deletion'; scheduledFor: number };

/** The changes that are still permitted in a locked clinic: to manage its members, and to cancel appointments. */
export const ORG_LOCK_EXEMPT_PERMISSIONS: readonly Permission[] = [
  { on: 'team_members', action: 'add' },
  { on: 'team_members', action: 'write' },
  { on: 'own_appointments', action: 'cancel_or_restore' },
  { on: 'non_own_appointments', action: 'cancel_or_restore' },
];

const readTime = (value: string | number | Date) => {
  if (typeof value !== 'string') return Number(value);
  // Databases write a space before the time, and an offset without minutes after it.
  const text = value.replace(/^(\d{4}-\d{2}-\d{2}) /, '$1T').replace(/(T.*[+-]\d{2})$/, '$1:00');
  return Date.parse(text);
};

export const orgLockFromDeletionSchedule = (value: string | number | Date | null | undefined): OrgLock | undefined => {
  if (value === null || value === undefined || value === '') return undefined;
  const scheduledFor = readTime(value);
  return Number.isFinite(scheduledFor) ? { code: 'pending_deletion', scheduledFor } : undefined;
};

export const isLockedByOrg = (lock: OrgLock | null | undefined, { on, action }: Permission): boolean =>
  Boolean(lock) &&
  isMutatingPermission({ on, action }) &&
  !ORG_LOCK_EXEMPT_PERMISSIONS.some((exempt) => exempt.on === on && exempt.action === action);
