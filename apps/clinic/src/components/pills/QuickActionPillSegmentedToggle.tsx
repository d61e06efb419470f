import Check from 'lucide-react-native/icons/check';
import { View } from 'react-native';
import { mergeClasses } from '../../utils/mergeClasses';
import { Button, ButtonIcon, type ButtonSize, ButtonText } from '../Button';
import { radioKeys } from '../radioKeys';
import { Text } from '../Text';
import { quickActionPillTriggerClassName } from './pillLook';

type Props<Value extends string> = {
  label?: string;
  options: readonly { value: Value; label: string }[];
  value: Value;
  onChange: (value: Value) => void;
  size?: ButtonSize;
  accessibilityLabel?: string;
  /** As wide as a field. */
  isWide?: boolean;
  isDisabled?: boolean;
  testID?: string;
};

/** Two or three choices joined into one control. */
export const QuickActionPillSegmentedToggle = <Value extends string>({
  label,
  options,
  value,
  onChange,
  size = 'xs',
  accessibilityLabel,
  isWide = false,
  isDisabled = false,
  testID,
}: Props<Value>) => (
  <View testID={testID} className="flex-row items-center gap-2">
    {label ? (
      <Text className={mergeClasses('text-typography-500', size === 'xs' ? 'text-xs' : 'text-sm')}>{label}</Text>
    ) : null}
    <View
      role="radiogroup"
      aria-label={accessibilityLabel ?? label}
      className={mergeClasses('flex-row', isWide && 'flex-1')}
      {...radioKeys()}
    >
      {options.map((option, index) => {
        const isSelected = option.value === value;
        return (
          <Button
            key={option.value}
            size={size}
            variant="outline"
            role="radio"
            aria-checked={isSelected}
            tabIndex={isSelected ? 0 : -1}
            isDisabled={isDisabled}
            aria-label={option.label}
            testID={testID && `${testID}-${option.value}`}
            className={mergeClasses(
              'min-w-11',
              isWide && 'flex-1 gap-1 px-1',
              quickActionPillTriggerClassName(isSelected),
              index < options.length - 1 && 'rounded-e-none',
              index > 0 && 'rounded-s-none border-s-0',
            )}
            onPress={() => {
              if (!isSelected) onChange(option.value);
            }}
          >
            {isSelected && <ButtonIcon as={Check} className="size-4" />}
            <ButtonText>{option.label}</ButtonText>
          </Button>
        );
      })}
    </View>
  </View>
);
