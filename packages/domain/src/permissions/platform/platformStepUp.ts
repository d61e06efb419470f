/*
 * Tells which permissions need a recent second factor and how recent it must be, by looking up a
 * key made from resource and action.
 */
import type { Permission } from '../registry.ts';

/** The second factor must have been given in the session no longer ago than this. */
export type StepUpRule = { maxAgeMinutes: number };

const recently: StepUpRule = { maxAgeMinutes: 5 };

/**
 * A permission without an entry needs no second factor.
 */
export const PLATFORM_STEP_UP: Readonly<Record<string, StepUpRule>> = {
  'admins:grant': recently,
  'organizations:assign': recently,
  'passwords:reset': recently,
  'identifiers:update': recently,
  'users:create': recently,
  'demo_accounts:create': recently,
  'impersonation:start': recently,
  'organizations:transfer_ownership': recently,
  'organizations:delete': recently,
  'users:ban': recently,
  'organizations:ban': recently,
  'system_alerts:create': recently,
  'system_alerts:update': recently,
  'signup_reviews:decide': recently,
};

/**
 * Joined by a colon, whereas permissionKey gives "users.read", so the two kinds of key can't be
 * exchanged.
 */
export const stepUpKey = ({ on, action }: Permission): string => `${on}:${action}`;
export const stepUpRuleFor = (permission: Permission): StepUpRule | null =>
  PLATFORM_STEP_UP[stepUpKey(permission)] ?? null;
export const requiresStepUp = (permission: Permission): boolean => stepUpRuleFor(permission) !== null;
