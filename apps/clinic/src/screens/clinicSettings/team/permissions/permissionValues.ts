/*
 * Turns a permission policy into form values, and form values back into the permissions they
 * result in. Form values are nested by resource and then by action, and start out with a boolean
 * for toggleable slots only; the effective map and the comparison of outcomes therefore ask
 * `effectiveValue` about each slot, locked ones included, instead of reading the form. Rule
 * violations take a path of their own: they are first grouped by permission key, and a card then
 * collects the messages of its keys.
 */
import { isRoleDefault, permissionKey } from '@quorvelane/domain/permissions';
import type { EffectivePermissionMap } from '@quorvelane/domain/permissions/grantSummaries';
import {
  DERIVED_RESOURCE,
  type DiffError,
  describePolicy,
  effectiveValue,
  type PermissionFormValues,
  type PermissionSlot,
  type PolicyDescriptor,
} from '@quorvelane/domain/teamPolicies';
import { translateValidationError } from '../refusals/translateMutationError';
import { cardSlotKeys, type PermissionCardDefinition } from './permissionGroups';

/** The policy without `DERIVED_RESOURCE`, whose permission follows from others. */
export const describeEditablePolicy = (context: Parameters<typeof describePolicy>[0]): PolicyDescriptor => {
  const policy = describePolicy(context);
  // Rest destructuring makes a new `slots` object, so the descriptor that `describePolicy`
  // returned isn't changed.
  const { [DERIVED_RESOURCE]: _, ...slots } = policy.slots;
  return { ...policy, slots };
};

/**
 * Locked actions get no key at all, and the form takes that absence for "locked", so a `false` in
 * its place would make them look like unticked ones. A resource with locked slots only still
 * appears, as `{}`.
 */
const valuesWhere = (
  { slots }: PolicyDescriptor,
  decide: (on: string, action: string, slot: PermissionSlot & { kind: 'toggleable' }) => boolean,
): PermissionFormValues =>
  Object.fromEntries(
    Object.entries(slots).map(([on, actions]) => [
      on,
      Object.fromEntries(
        Object.entries(actions).flatMap(([action, slot]) =>
          slot.kind === 'toggleable' ? [[action, decide(on, action, slot)]] : [],
        ),
      ),
    ]),
  );

export const initialFormValues = (policy: PolicyDescriptor): PermissionFormValues =>
  valuesWhere(policy, (_on, _action, { initial }) => initial);

/**
 * Ignores the slots' `initial`, so the result can differ from `initialFormValues` for the same
 * policy.
 */
export const computeRoleDefaultValues = (policy: PolicyDescriptor, roles: readonly string[]): PermissionFormValues =>
  valuesWhere(policy, (on, action) => isRoleDefault(roles, { on, action }));

export const effectiveMapFromValues = (
  policy: PolicyDescriptor,
  values: PermissionFormValues,
): EffectivePermissionMap =>
  Object.fromEntries(
    Object.entries(policy.slots).flatMap(([on, actions]) => {
      const held = Object.keys(actions).filter((action) => effectiveValue(policy, values, on, action));
      // A resource without a held action is left out instead of getting an empty set: with only
      // `view` held, `labs` maps to `Set { 'view' }`, and with nothing held there is no `labs`
      // key.
      return held.length > 0 ? [[on, new Set(held)]] : [];
    }),
  );

/** Whether two forms result in the same permissions; values of locked ones don't count. */
export const isSameOutcome = (policy: PolicyDescriptor, values: PermissionFormValues, others: PermissionFormValues) =>
  Object.entries(policy.slots).every(([on, actions]) =>
    Object.keys(actions).every(
      (action) => effectiveValue(policy, values, on, action) === effectiveValue(policy, others, on, action),
    ),
  );

/** The values that differ from the initial ones. Permissions without an initial value are locked, and left out. */
export const changedValues = (began: PermissionFormValues, values: PermissionFormValues): PermissionFormValues =>
  Object.fromEntries(
    Object.entries(began).flatMap(([on, actions = {}]) => {
      // From `{ labs: { view: true, add: false } }` to `{ labs: { view: true, add: true } }`, only
      // `{ labs: { add: true } }` remains. A value that became `undefined` doesn't count as a
      // change.
      const changed = Object.entries(values[on] ?? {}).filter(
        ([action, value]) => value !== undefined && actions[action] !== undefined && actions[action] !== value,
      );
      return changed.length > 0 ? [[on, Object.fromEntries(changed)]] : [];
    }),
  );

/** Error messages by permission key; a missing dependency is reported at the permission that needs it. */
export type ErrorsBySlot = ReadonlyMap<string, readonly string[]>;

export const buildErrorsBySlot = (errors: readonly DiffError[]): ErrorsBySlot => {
  const bySlot = new Map<string, readonly string[]>();
  for (const error of errors) {
    const key = permissionKey('dependent' in error ? error.dependent : error);
    const known = bySlot.get(key) ?? [];
    const message = translateValidationError(error);
    // Errors of one permission can translate to the same sentence, which is then kept once, at its
    // first position.
    if (!known.includes(message)) bySlot.set(key, [...known, message]);
  }
  return bySlot;
};

/**
 * Slots of a card can share a sentence as well; the `Set` drops the repeats and keeps the order of
 * the card's keys.
 */
export const errorsOfCard = (
  card: PermissionCardDefinition,
  policy: PolicyDescriptor,
  errors: ErrorsBySlot,
): string[] => [...new Set(cardSlotKeys(card, policy).flatMap((key) => errors.get(key) ?? []))];
