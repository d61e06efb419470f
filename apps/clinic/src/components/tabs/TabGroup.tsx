/*
 * Maps each item to a `TabButton`, a link if it has an address and otherwise a button that reports
 * its value. The group keeps no state: `value` from the parent decides which pill is filled, so a
 * press on a button shows only once the parent passes the new value.
 */
import type { Href } from 'expo-router';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { radioKeys } from '../radioKeys';
import { Text } from '../Text';
import { TabButton } from './TabButton';

type Props<Value extends string> = {
  /** One with an address is a link, which takes the place of the current page. */
  items: readonly { value: Value; label: string; href?: Href }[];
  value: Value;
  /**
   * Called for items without an address, even if the pressed one is already current.
   */
  onChange?: (value: Value) => void;
  className?: string;
};

/** A few pages or views side by side, as pills within one outline. */
export const TabGroup = <Value extends string>({ items, value, onChange, className }: Props<Value>) => (
  <View
    role="tablist"
    className={mergeClasses('flex-row gap-1 self-center rounded-full border border-outline-300 p-1', className)}
    {...radioKeys({ role: 'tab' })}
  >
    {items.map((item) => {
      const isActive = item.value === value;
      // Just the active pill is in the Tab order. If `value` matches no item, none is selected and
      // each gets -1.
      const tab = {
        tabKey: item.value,
        'aria-selected': isActive,
        tabIndex: isActive ? 0 : -1,
        className: mergeClasses(
          'h-9 items-center justify-center rounded-full border px-4',
          isActive ? 'border-primary-400 bg-primary-600' : 'border-transparent web:hover:bg-background-100',
        ),
      } as const;
      // An empty `href` counts as none and gives a button.
      return item.href ? (
        <TabButton key={item.value} {...tab} href={item.href}>
          <TabLabel isActive={isActive}>{item.label}</TabLabel>
        </TabButton>
      ) : (
        <TabButton key={item.value} {...tab} onTabPress={() => onChange?.(item.value)}>
          {() => <TabLabel isActive={isActive}>{item.label}</TabLabel>}
        </TabButton>
      );
    })}
  </View>
);

const TabLabel = ({ isActive, children }: { isActive: boolean; children: string }) => (
  <Text
    numberOfLines={1}
    className={mergeClasses('text-center text-sm', isActive && 'font-semibold text-background-0')}
  >
    {children}
  </Text>
);
