import * as Primitive from '@rn-primitives/radio-group';
import { Pressable } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Text } from './Text';

type Props<Value extends string> = {
  label: string;
  value: Value | undefined;
  options: readonly { value: Value; label: string; isDisabled?: boolean }[];
  onChange: (value: Value) => void;
  testID?: string;
  className?: string;
};

/** One of a few choices, all of them in sight. */
export const RadioGroup = <Value extends string>({
  label,
  value,
  options,
  onChange,
  testID,
  className,
}: Props<Value>) => (
  <Primitive.Root
    aria-label={label}
    value={value}
    onValueChange={(chosen) => onChange(chosen as Value)}
    testID={testID}
    className={className}
  >
    {options.map((option) => (
      <Pressable
        key={option.value}
        role="none"
        focusable={false}
        tabIndex={-1}
        disabled={option.isDisabled}
        onPress={() => onChange(option.value)}
        className={mergeClasses('min-h-11 flex-row items-center gap-2', option.isDisabled && 'opacity-40')}
      >
        <Primitive.Item
          value={option.value}
          disabled={option.isDisabled}
          aria-label={option.label}
          testID={testID && `${testID}-${option.value}`}
          className={mergeClasses(
            'size-5 items-center justify-center rounded-full border bg-background-0',
            option.value === value ? 'border-primary-600' : 'border-outline-400',
          )}
        >
          <Primitive.Indicator className="size-2.5 rounded-full bg-primary-600" />
        </Primitive.Item>
        <Text aria-hidden className="text-sm">
          {option.label}
        </Text>
      </Pressable>
    ))}
  </Primitive.Root>
);
