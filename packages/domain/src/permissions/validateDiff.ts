/*
 * Checks the switches of a permission form against a policy before they are saved. The policy
 * holds a slot for each permission, either toggleable with an initial value or locked, along with
 * rules between permissions. Form values are laid over the slots to get the effective state, on
 * which both the blocking rules and the milder warnings are judged. A separate step fills switches
 * left untouched with the defaults of given roles.
 */
import type { DiffWarning, PermissionSlot, PolicyDescriptor } from './describePolicy.ts';
import type { Permission } from './registry.ts';
import { isRoleDefault } from './roles.ts';

/** The permissions that somebody has switched on or off; those without a value stay as they are. */
export type PermissionFormValues = { [resource: string]: { [action: string]: boolean | undefined } | undefined };

/**
 * The first form concerns a single slot, the second a rule between two permissions; the presence
 * of `dependent` tells them apart.
 */
export type DiffError =
  | { code: string; on: string; action: string; reason?: string }
  | { code: string; dependent: Permission; requires: Permission };

type Slot = { on: string; action: string; slot: PermissionSlot };

const slotsOf = ({ slots }: PolicyDescriptor): Slot[] =>
  Object.entries(slots).flatMap(([on, actions]) =>
    Object.entries(actions).map(([action, slot]) => ({ on, action, slot })),
  );

export const effectiveValue = (
  { slots }: PolicyDescriptor,
  values: PermissionFormValues,
  on: string,
  action: string,
): boolean => {
  // A locked slot ignores the form, and a permission without a slot counts as not granted. With
  // `??` an explicit false overrides an initial true, while undefined falls back to it.
  const slot = slots[on]?.[action];
  if (slot?.kind !== 'toggleable') return slot?.kind === 'locked_on';
  return values[on]?.[action] ?? slot.initial;
};

const slotErrors = (
  policy: PolicyDescriptor,
  values: PermissionFormValues,
  { on, action, slot }: Slot,
): DiffError[] => {
  const value = values[on]?.[action];
  if (value === undefined) return [];
  if (policy.mode.kind !== 'editable') {
    // Outside editable mode, repeating the initial value is no error, so an unchanged form passes.
    const isChanged = slot.kind === 'toggleable' && value !== slot.initial;
    return isChanged ? [{ code: policy.mode.reason, on, action }] : [];
  }
  // A locked slot accepts the value it is locked to: false on a 'locked_off' slot passes, true
  // gives MUST_BE_LOCKED_OFF.
  if (slot.kind === 'toggleable' || value === (slot.kind === 'locked_on')) return [];
  return [{ code: value ? 'MUST_BE_LOCKED_OFF' : 'MUST_BE_LOCKED_ON', on, action, reason: slot.reason }];
};

/** The errors because of which the values can't be saved. */
export const validateDiff = (policy: PolicyDescriptor, values: PermissionFormValues): DiffError[] => {
  const isGranted = ({ on, action }: Permission) => effectiveValue(policy, values, on, action);
  // Rules look at effective values, so switching off a required permission breaks a rule even if
  // the dependent one is on only by its initial value.
  const broken = policy.diffRules.filter((rule) => isGranted(rule.dependent) && !isGranted(rule.requires));
  return [
    ...slotsOf(policy).flatMap((slot) => slotErrors(policy, values, slot)),
    ...(policy.mode.kind === 'editable'
      ? broken.map(({ code, dependent, requires }) => ({ code, dependent, requires }))
      : []),
  ];
};

/** Warnings about values that can be saved, but may be a mistake. */
export const lintDiff = (policy: PolicyDescriptor, values: PermissionFormValues): DiffWarning[] => {
  const isGranted = ({ on, action }: Permission) => effectiveValue(policy, values, on, action);
  return policy.diffWarnings
    .filter((warning) => isGranted(warning.dependent) && !isGranted(warning.missing))
    .map(({ code, dependent, missing }) => ({ code, dependent, missing }));
};

/** Can't be switched: members have it if they may read expenses of the clinic, their own or those of others. */
export const DERIVED_RESOURCE = 'org_expenses';

/**
 * Uses the defaults of `roles`, not `slot.initial`, so a switch left out may end up different from
 * its initial value. Explicit values, false included, are kept.
 */
export const fillOmittedWithRoleDefaults = (
  policy: PolicyDescriptor,
  values: PermissionFormValues,
  roles: readonly string[],
): PermissionFormValues => {
  const filled = { ...values };
  for (const { on, action, slot } of slotsOf(policy)) {
    if (on === DERIVED_RESOURCE || slot.kind !== 'toggleable' || values[on]?.[action] !== undefined) continue;
    // Builds a new object for the resource, because the copy above is shallow and writing into it
    // would change the caller's `values`.
    filled[on] = { ...filled[on], [action]: isRoleDefault(roles, { on, action }) };
  }
  return filled;
};
