/*
 * Draws a few options as joined buttons that act as a radio group. The selection belongs to the
 * caller: a press reports the option's value, and the look follows once `value` changes. Key
 * handlers on the group and a tab index on each option work together to make the buttons one
 * control for the keyboard. What the field hook returns is spread on the group, not on the single
 * options.
 */
import Check from 'lucide-react-native/icons/check';
import type { ReactNode, Ref } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Button, ButtonIcon, type ButtonSize, ButtonText } from '../Button';
import { useFieldMessage } from '../Field';
import { radioKeys, radioTabIndex } from '../radioKeys';
import { Text } from '../Text';
import { quickActionPillTriggerClassName } from './pillLook';

type Props<Value extends string> = {
  /** The ref of the first option, for focusing it. */
  firstRef?: Ref<View>;
  /**
   * Visible text before the options. It also names the group for screen readers, unless
   * `accessibilityLabel` is given.
   */
  label?: string;
  /** An option with an icon shows only that; its label is for screen readers. */
  options: readonly { value: Value; label: string; icon?: ReactNode }[];
  value: Value;
  onChange: (value: Value) => void;
  size?: ButtonSize;
  accessibilityLabel?: string;
  /** As wide as a field. */
  isWide?: boolean;
  isDisabled?: boolean;
  isInvalid?: boolean;
  /** The prefix of the options' test ids. */
  testID?: string;
};

/** Two or three choices joined into one control. */
export const QuickActionPillSegmentedToggle = <Value extends string>({
  firstRef,
  label,
  options,
  value,
  onChange,
  size = 'xs',
  accessibilityLabel,
  isWide = false,
  isDisabled = false,
  isInvalid,
  testID,
}: Props<Value>) => {
  const message = useFieldMessage();
  // False if `value` matches no option. The tab index depends on it: in a radio group with nothing
  // checked, the Tab key has to reach the first option instead of the checked one.
  const hasChoice = options.some((option) => option.value === value);
  return (
    <View className="flex-row items-center gap-2">
      {label ? (
        <Text className={mergeClasses('text-typography-500', size === 'xs' ? 'text-xs' : 'text-sm')}>{label}</Text>
      ) : null}
      <View
        role="radiogroup"
        aria-label={accessibilityLabel ?? label}
        aria-invalid={isInvalid}
        {...message}
        className={mergeClasses('flex-row', isWide && 'flex-1')}
        {...radioKeys()}
      >
        {options.map((option, index) => {
          const isSelected = option.value === value;
          return (
            <Button
              key={option.value}
              ref={index === 0 ? firstRef : undefined}
              part={index === 0 ? 'first' : index === options.length - 1 ? 'last' : 'middle'}
              size={size}
              variant="outline"
              role="radio"
              aria-checked={isSelected}
              tabIndex={radioTabIndex(isSelected, index === 0, hasChoice)}
              isDisabled={isDisabled}
              aria-label={option.label}
              testID={testID && `${testID}-${option.value}`}
              className={mergeClasses(
                'min-w-11',
                quickActionPillTriggerClassName(isSelected),
                option.icon !== undefined && 'px-0',
                isWide && 'flex-1 gap-1 border-outline-400 px-1',
                isInvalid && 'border-error-600',
              )}
              onPress={() => {
                // Pressing the chosen option again does nothing. A choice can be changed here but
                // not cleared, unlike in a row of pills with single selection.
                if (!isSelected) onChange(option.value);
              }}
            >
              {option.icon ?? (
                <>
                  {isSelected && <ButtonIcon as={Check} className="size-4 text-primary-800" />}
                  <ButtonText className={mergeClasses(isSelected && 'text-primary-800')}>{option.label}</ButtonText>
                </>
              )}
            </Button>
          );
        })}
      </View>
    </View>
  );
};
