import type { Href } from 'expo-router';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { HeadlessLink } from '../links/HeadlessLink';
import { Text } from '../Text';

type TabItem<Value extends string> = { value: Value; label: string; href?: Href };
type Props<Value extends string> = {
  items: readonly TabItem<Value>[];
  value: Value;
  onChange?: (value: Value) => void;
  className?: string;
};

/** A few pages or views side by side, as pills within one outline. */
export const TabGroup = <Value extends string>({ items, value, onChange, className }: Props<Value>) => (
  <View
    role="tablist"
    className={mergeClasses('flex-row gap-1 self-center rounded-full border border-outline-300 p-1', className)}
  >
    {items.map((item) => {
      const isActive = item.value === value;
      const look = mergeClasses(
        'h-9 items-center justify-center rounded-full border px-4',
        isActive ? 'border-primary-400 bg-primary-600' : 'border-transparent web:hover:bg-background-100',
      );
      const tab = { role: 'tab', 'aria-selected': isActive, className: look } as const;
      return item.href ? (
        <HeadlessLink key={item.value} href={item.href} replace {...tab}>
          <TabLabel isActive={isActive}>{item.label}</TabLabel>
        </HeadlessLink>
      ) : (
        <Pressable key={item.value} onPress={() => onChange?.(item.value)} {...tab}>
          <TabLabel isActive={isActive}>{item.label}</TabLabel>
        </Pressable>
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
