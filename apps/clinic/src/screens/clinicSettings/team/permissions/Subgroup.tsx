/*
 * Shows the permissions of one resource under a checkbox that sums them up and switches them
 * together. Two different sets decide its behaviour: all visible slots determine how the box
 * looks, while the toggleable ones determine what a press does. The press only reports the
 * resource and the wanted state; the new values arrive from the parent.
 */
import type { PermissionFormValues } from '@quorvelane/domain/teamPolicies';
import { Pressable, View } from 'react-native';
import { CheckboxBox } from '#/components/Checkbox';
import { Icon, type IconComponent } from '#/components/Icon';
import { LOCKED_BOX, PERMISSION_ROW } from '#/components/permissions/PermissionCheckboxRow';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';
import { isHiddenSlot } from './permissionGroups';
import type { ErrorsBySlot } from './permissionValues';
import { isSlotOn, SlotList, type Slots, type ToggleSlot } from './SlotList';

export type ToggleSubgroup = (resource: string, isOn: boolean) => void;

type Props = {
  title: string;
  icon: IconComponent;
  iconRtl?: boolean;
  resource: string;
  slots: Slots;
  values: PermissionFormValues;
  errorsBySlot: ErrorsBySlot;
  onToggle?: ToggleSlot;
  onSubgroupToggle?: ToggleSubgroup;
};

/** The permissions for one resource, under a checkbox that turns all of them on or off. */
export function Subgroup({ title, icon, iconRtl, resource, onSubgroupToggle, ...list }: Props) {
  // Hidden permissions don't count, or the box could look mixed because of one that the user can't
  // see.
  const visible = Object.entries(list.slots).filter(([action]) => !isHiddenSlot({ on: resource, action }));
  const held = visible.filter(([action, slot]) => isSlotOn(slot, list.values[resource]?.[action]));
  // The check for length matters: with nothing visible, 0 would equal 0 and an empty group would
  // look ticked.
  const isAllOn = visible.length > 0 && held.length === visible.length;
  const isMixed = held.length > 0 && !isAllOn;
  // Locked ones don't count: one that is off would otherwise keep the others from being turned off.
  const free = visible.filter(([, { kind }]) => kind === 'toggleable');
  // Comparing entries by identity works because held and free are filtered from the same array.
  // With add and edit on and archive locked off, the box is mixed with 2 of 3 held, but each free
  // one is on, so a press turns them off.
  const isEachFreeOn = free.every((entry) => held.includes(entry));
  // With nothing free, every() is true for the empty list, so a press would ask for "off".
  // Disabling the box prevents that.
  const isDisabled = !onSubgroupToggle || free.length === 0;
  return (
    <View role="group" aria-label={title}>
      <Pressable
        role="checkbox"
        aria-checked={isMixed ? 'mixed' : isAllOn}
        aria-label={title}
        disabled={isDisabled}
        onPress={() => onSubgroupToggle?.(resource, !isEachFreeOn)}
        testID={`permissions-${resource}`}
        className={PERMISSION_ROW}
      >
        <CheckboxBox
          isChecked={held.length > 0}
          isIndeterminate={isMixed}
          className={isDisabled ? LOCKED_BOX : undefined}
        />
        <Icon as={icon} className={mergeClasses('size-4 text-typography-600', iconRtl && 'rtl:-scale-x-100')} />
        <Text className="min-w-0 shrink font-semibold text-sm">{title}</Text>
      </Pressable>
      <View className="ps-3">
        <SlotList resource={resource} {...list} />
      </View>
    </View>
  );
}
