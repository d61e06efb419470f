/*
 * Turns the permission slots of one resource into checkbox rows. A slot is either toggleable, with
 * a default that the form's value can override, or locked on or off for a reason that the row
 * explains. Ticks are reported with resource and action, and the new state comes back through the
 * values. The helpers for state and errors are exported because group checkboxes and mirrored rows
 * need the same answers.
 */
import { POLICY_REASON_AR } from '@quorvelane/domain/permissions/permissionTexts';
import type { PermissionFormValues, PermissionSlot } from '@quorvelane/domain/teamPolicies';
import { useCallback } from 'react';
import { PermissionCheckboxRow } from '#/components/permissions/PermissionCheckboxRow';
import { isHiddenSlot, SLOT_HELP, slotLabel } from './permissionGroups';
import type { ErrorsBySlot } from './permissionValues';

export type ToggleSlot = (resource: string, action: string, isOn: boolean) => void;
export type Slots = Readonly<Record<string, PermissionSlot>>;

/**
 * Locked slots ignore the form's value. For a toggleable one, false is a choice and is kept; only
 * a missing value falls back to the default. With initial true, undefined gives true and false
 * gives false.
 */
export const isSlotOn = (slot: PermissionSlot, value: boolean | undefined) =>
  slot.kind === 'toggleable' ? (value ?? slot.initial) : slot.kind === 'locked_on';

type RowProps = {
  resource: string;
  action: string;
  slot: PermissionSlot;
  values: PermissionFormValues;
  errors: readonly string[];
  labelOverride?: string;
  /** Absent where the permission is read-only. */
  onToggle?: ToggleSlot;
};

/**
 * An own label also marks the row as a mirrored one: it loses the help text and gets a prefixed
 * test id, which keeps it apart from the original row of the same permission.
 */
export function SlotRow({ resource, action, slot, values, errors, labelOverride, onToggle }: RowProps) {
  const key = `${resource}.${action}`;
  // Stays the same function while the callback and the permission do, so the row gets no new
  // handler for each render.
  const toggle = useCallback((isOn: boolean) => onToggle?.(resource, action, isOn), [onToggle, resource, action]);
  return (
    <PermissionCheckboxRow
      label={labelOverride ?? slotLabel({ on: resource, action })}
      checked={isSlotOn(slot, values[resource]?.[action])}
      disabled={slot.kind !== 'toggleable'}
      reasonText={slot.kind === 'toggleable' ? undefined : POLICY_REASON_AR[slot.reason]}
      helpText={labelOverride ? undefined : SLOT_HELP[key]}
      isInvalid={errors.length > 0}
      onChange={onToggle && toggle}
      testID={`${labelOverride ? 'mirrored-' : ''}permission-${key}`}
    />
  );
}

/**
 * Shared, so that rows without errors get the same array each time.
 */
const NO_ERRORS: readonly string[] = [];
export const errorsOf = (errors: ErrorsBySlot, resource: string, action: string) =>
  errors.get(`${resource}.${action}`) ?? NO_ERRORS;

type Props = {
  resource: string;
  slots: Slots;
  values: PermissionFormValues;
  errorsBySlot: ErrorsBySlot;
  onToggle?: ToggleSlot;
};

/**
 * Rows follow the order of the keys in the descriptor.
 */
export const SlotList = ({ resource, slots, values, errorsBySlot, onToggle }: Props) =>
  Object.entries(slots)
    // A hidden permission is shown if it has an error, as when a new role lacks the one it needs: it must be removable.
    .filter(([action]) => !isHiddenSlot({ on: resource, action }) || errorsBySlot.has(`${resource}.${action}`))
    .map(([action, slot]) => (
      <SlotRow
        key={action}
        {...{ resource, action, slot, values, onToggle }}
        errors={errorsOf(errorsBySlot, resource, action)}
      />
    ));
