/*
 * Draws a pressable line with an icon, the caller's text and a fixed word for showing. The caller
 * decides what is counted and what a press does.
 */
import type { ReactNode } from 'react';
import { Pressable } from 'react-native';
import { Icon, type IconComponent } from '#/components/Icon';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';

/**
 * Line and icon have separate classes because they go to different elements. The look prop takes
 * its names from these keys, so a new entry is accepted at once.
 */
const LOOKS = {
  plain: { line: 'border-b bg-background-50 active:bg-background-200', icon: 'text-typography-500' },
  warning: {
    line: 'border-y bg-warning-50 active:bg-warning-100 web:hover:bg-warning-100',
    icon: 'text-warning-800',
  },
};

type Props = {
  testID: string;
  look: keyof typeof LOOKS;
  icon: IconComponent;
  onPress: () => void;
  /**
   * Stands between two parts that don't shrink, so it should shrink and wrap itself, as with
   * min-w-0 and flex-1.
   */
  children: ReactNode;
};

/** A line above the grid that tells of appointments which it doesn't show, and shows them at a press. */
export function ShowLine({ testID, look, icon, onPress, children }: Props) {
  const { line, icon: iconColor } = LOOKS[look];
  return (
    <Pressable
      role="button"
      testID={testID}
      onPress={onPress}
      className={mergeClasses('min-h-11 flex-row items-center gap-2 border-outline-200 px-edge py-1', line)}
    >
      <Icon as={icon} className={mergeClasses('size-4 shrink-0', iconColor)} />
      {children}
      <Text className="shrink-0 font-medium text-primary-700 text-xs">إظهار</Text>
    </Pressable>
  );
}
