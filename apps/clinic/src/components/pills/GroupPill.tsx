/*
 * Draws one pill of a filter row as the trigger of a menu, and turns a pressed menu item into a
 * new selection. It holds no selection itself: the values come from the caller, are summed up for
 * the trigger and compared with the group's items for the check marks, and go back through
 * `onSelectionChange`. A row passes the same values to all its groups, so some of them may belong
 * to other pills.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { Fragment } from 'react';
import { View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { Button, ButtonIcon, type ButtonSize, ButtonText } from '../Button';
import { ResponsiveMenu } from '../layers/ResponsiveMenu';
import { useHoverOpen } from '../layers/useHoverOpen';
import { quickActionPillTriggerClassName } from './pillLook';
import { CLEAR_KEY, chooseInGroup, keyOf, type PillValue, summarizeGroup, textOf } from './pillValues';
import type { QuickActionPillGroup } from './QuickActionPills.types';

type Props = {
  group: QuickActionPillGroup;
  size: ButtonSize;
  selectionMode: 'single' | 'multi';
  selectedValues: readonly PillValue[];
  onSelectionChange: (values: PillValue[]) => void;
  openOnHover: boolean;
  isAnchored: boolean;
  testID?: string;
};

/** A pill that opens a menu of values, and shows which are chosen. */
export function GroupPill({
  group,
  size,
  selectionMode,
  selectedValues,
  onSelectionChange,
  openOnHover,
  isAnchored,
  testID,
}: Props) {
  const { numberFormatter } = useLocale();
  const hover = useHoverOpen({ isEnabled: openOnHover, isDisabled: group.disabled });
  const { only, count } = summarizeGroup(group.items, selectedValues);
  // A given `isActive` wins, even if it is false. Otherwise one chosen item is enough to make the
  // pill active.
  const isActive = group.isActive ?? count > 0;
  // The number is added from two on: three chosen items give " (3)" in the locale's digits, one
  // gives nothing.
  const counted = count > 1 ? ` (${numberFormatter.format(count)})` : '';
  const icon = only?.icon ?? group.icon;
  // The first of these that exists is drawn: the group's fixed leading, then that of the `only`
  // item, then an icon, where the item's comes before the group's.
  const leading = group.triggerLeading ?? only?.leading ?? (icon && <ButtonIcon as={icon} />);
  // Keeps the labels aligned if only some items have an icon.
  const iconRoom = group.items.some((item) => item.icon ?? item.leading) && <View className="size-5" />;
  // Looks at this group's items alone, so a choice made elsewhere in the row leaves the clear item
  // checked.
  const hasChoice = group.items.some((item) => selectedValues.includes(item.value));

  const menu = (
    <ResponsiveMenu
      {...hover?.openState}
      isModal={!hover}
      label={textOf(group)}
      isAnchored={isAnchored}
      placement={group.placement ?? 'bottom'}
      closeOnSelect={selectionMode === 'single'}
      onAction={(key) => {
        // The key is that of the clear item or of a value. Without a result the caller isn't told;
        // an empty array is truthy, so a cleared selection still gets through.
        const next = chooseInGroup(group.items, selectedValues, key, selectionMode);
        if (next) onSelectionChange(next);
      }}
      trigger={(trigger, { isOpen }) => (
        <Button
          {...trigger}
          size={size}
          variant="outline"
          isDisabled={group.disabled}
          aria-label={(only ? textOf(only) : textOf(group) + counted) || undefined}
          testID={testID}
          className={quickActionPillTriggerClassName(isActive, group.disabled)}
        >
          {leading}
          <ButtonText className="text-xs">
            {group.triggerLabel ?? only?.label ?? (
              <>
                {group.label}
                {counted}
              </>
            )}
          </ButtonText>
          <ButtonIcon as={isOpen ? ChevronUp : ChevronDown} />
        </Button>
      )}
    >
      {({ Item, Icon, Label, Separator }) => (
        <>
          {group.hasClearItem && (
            <Item key={CLEAR_KEY} textValue="الكل" isChecked={!hasChoice}>
              {iconRoom}
              <Label>الكل</Label>
            </Item>
          )}
          {group.hasClearItem && <Separator />}
          {group.items.map((item, index) => (
            <Fragment key={keyOf(item.value)}>
              <Item
                // The menu passes this key to `onAction`; the fragment's is for React alone.
                key={keyOf(item.value)}
                textValue={textOf(item)}
                isDisabled={item.disabled}
                isChecked={selectedValues.includes(item.value)}
              >
                {item.leading ?? (item.icon ? <Icon as={item.icon} /> : iconRoom)}
                <Label>{item.label}</Label>
              </Item>
              {item.isFollowedByDivider && index < group.items.length - 1 && <Separator />}
            </Fragment>
          ))}
        </>
      )}
    </ResponsiveMenu>
  );
  // The extra view exists only to take the hover handlers.
  return hover ? <View {...hover.hoverProps}>{menu}</View> : menu;
}
