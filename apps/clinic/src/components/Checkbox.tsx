import * as Primitive from '@rn-primitives/checkbox';
import Check from 'lucide-react-native/icons/check';
import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon } from './Icon';
import { Text } from './Text';

type BoxProps = {
  isChecked: boolean;
  isDisabled?: boolean;
  label: string;
  onChange: (isChecked: boolean) => void;
  onBlur?: () => void;
  testID?: string;
  className?: string;
};

/** The box alone, for places that have their own label. */
export const CheckboxBox = ({ isChecked, isDisabled, label, onChange, onBlur, testID, className }: BoxProps) => (
  <Primitive.Root
    checked={isChecked}
    onCheckedChange={onChange}
    disabled={isDisabled}
    aria-label={label}
    onBlur={onBlur}
    testID={testID}
    hitSlop={12}
    className={mergeClasses(
      'size-5 shrink-0 items-center justify-center rounded-xs border',
      isChecked ? 'border-primary-600 bg-primary-600' : 'border-outline-400 bg-background-0',
      className,
    )}
  >
    <Primitive.Indicator>
      <Icon as={Check} strokeWidth={3} className="size-3.5 text-background-0" />
    </Primitive.Indicator>
  </Primitive.Root>
);

type Props = Omit<BoxProps, 'className'> & { children?: ReactNode };

/** A choice of its own; its label is part of what can be pressed. */
export function Checkbox({ label, isChecked, isDisabled, onChange, children, ...box }: Props) {
  return (
    <Pressable
      // The box speaks and takes the keyboard; the row only makes it larger for fingers.
      role="none"
      focusable={false}
      tabIndex={-1}
      disabled={isDisabled}
      onPress={() => onChange(!isChecked)}
      className={mergeClasses('min-h-11 flex-row items-center gap-2', isDisabled && 'opacity-40')}
    >
      <CheckboxBox label={label} isChecked={isChecked} isDisabled={isDisabled} onChange={onChange} {...box} />
      <View aria-hidden className="shrink">
        {children ?? <Text className="text-sm">{label}</Text>}
      </View>
    </Pressable>
  );
}
