/*
 * Draws one row with a label, a switch for the automatic mode, and a minus button, value and plus
 * button joined together. It keeps no state: the caller passes the formatted value and the limits,
 * and every press goes back through a callback.
 */
import Minus from 'lucide-react-native/icons/minus';
import Plus from 'lucide-react-native/icons/plus';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';

type Props = {
  label: string;
  isAutoActive: boolean;
  /**
   * Also called when the automatic mode is already active; pressing the switch again doesn't turn
   * it off.
   */
  onAuto: () => void;
  autoLabel?: string;
  /**
   * Already formatted by the caller, such as 120% for the zoom or 3 for the columns.
   */
  valueLabel: string;
  /** Absent where the value can't be pressed. */
  onValue?: () => void;
  /**
   * Replaces the value as the button's accessible name, so it should say what a press does.
   */
  valueAccessibilityLabel?: string;
  onDec: () => void;
  /**
   * The caller works out both limits. With 3 columns shown and room for 3, `canInc` is false and
   * `canDec` is true.
   */
  canDec: boolean;
  decAccessibilityLabel: string;
  onInc: () => void;
  canInc: boolean;
  incAccessibilityLabel: string;
  /**
   * Also the prefix of the buttons' IDs: `calendar-zoom` gives `calendar-zoom-inc`.
   */
  testID: string;
};

/**
 * `as const` keeps the literal types, which would otherwise widen to string when spread into a
 * button.
 */
const joined = { variant: 'outline', action: 'secondary' } as const;

/** A numeric setting that is automatic, or changed step by step. */
export const StepperSplitButton = ({
  label,
  isAutoActive,
  onAuto,
  autoLabel = 'تلقائي',
  valueLabel,
  onValue,
  valueAccessibilityLabel,
  onDec,
  canDec,
  decAccessibilityLabel,
  onInc,
  canInc,
  incAccessibilityLabel,
  testID,
}: Props) => (
  <View role="group" aria-label={label} testID={testID} className="min-h-11 flex-row items-center">
    <Text aria-hidden className="flex-1 text-sm">
      {label}
    </Text>
    <Button
      part="first"
      variant={isAutoActive ? 'solid' : 'outline'}
      action={isAutoActive ? 'primary' : 'secondary'}
      role="switch"
      aria-checked={isAutoActive}
      aria-label={`${label}: ${autoLabel}`}
      onPress={onAuto}
      testID={`${testID}-auto`}
      className="min-w-20 px-3"
    >
      <ButtonText>{autoLabel}</ButtonText>
    </Button>
    <Button
      {...joined}
      part="middle"
      aria-label={decAccessibilityLabel}
      isDisabled={!canDec}
      onPress={onDec}
      testID={`${testID}-dec`}
      className="w-11 px-0"
    >
      <ButtonIcon as={Minus} />
    </Button>
    <Button
      {...joined}
      part="middle"
      aria-label={valueAccessibilityLabel}
      isDisabled={!onValue}
      onPress={onValue}
      testID={`${testID}-value`}
      // A value that can't be pressed must not look disabled.
      className="w-16 px-0 opacity-100"
    >
      <ButtonText className="font-num">{valueLabel}</ButtonText>
    </Button>
    <Button
      {...joined}
      part="last"
      aria-label={incAccessibilityLabel}
      isDisabled={!canInc}
      onPress={onInc}
      testID={`${testID}-inc`}
      className="w-11 px-0"
    >
      <ButtonIcon as={Plus} />
    </Button>
  </View>
);
