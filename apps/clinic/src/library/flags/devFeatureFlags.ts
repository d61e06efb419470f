/*
 * Keeps developer switches on the device: one for the developer options as a whole, and a record
 * with one boolean for each listed key. The hooks read that record through `pick`, so their
 * callers get false for a key that was never stored.
 */
import { useValue } from '@legendapp/state/react';
import { persistedDevice$ } from '../storage/persisted';

/** Whether this build offers the developer options at all. */
export const DEV_TOOLS_ALLOWED = true;

/**
 * The types and `pick` both derive from this list, so a key added here is typed and starts as
 * false.
 */
export const featureFlagKeys = [
  'enable_ai_suggestions_in_intake_forms',
  'enable_ai_suggestions_in_treatment_steps',
  'enable_treatment_steps',
  'enable_appointments_agenda_view',
  'enable_org_schedule_calendar_editor',
] as const;

export type DevFeatureFlag = (typeof featureFlagKeys)[number];
export type DevFeatureFlags = Record<DevFeatureFlag, boolean>;

/** Exactly the known flags, whatever an older or newer version stored. */
const pick = (stored: Partial<DevFeatureFlags>) =>
  Object.fromEntries(featureFlagKeys.map((key) => [key, stored[key] ?? false])) as DevFeatureFlags;

export const isDevToolsEnabled$ = persistedDevice$('isDevToolsEnabled', false);
export const devFeatureFlags$ = persistedDevice$<DevFeatureFlags>('devFeatureFlags', pick({}));

export const useIsDevToolsEnabled = () => useValue(isDevToolsEnabled$) === true;
export const useDevFeatureFlags = () => pick(useValue(devFeatureFlags$));
export const useDevFeatureFlag = (key: string): boolean => {
  const flags: Readonly<Record<string, boolean>> = useDevFeatureFlags();
  // Callers may ask for any string: an unknown key, or an inherited name such as "toString", gives
  // false.
  return Object.hasOwn(flags, key) && flags[key] === true;
};
