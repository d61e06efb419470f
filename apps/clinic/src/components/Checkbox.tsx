/*
 * Draws a tick box, alone or as a pressable row with a label. The row holds no state: a press
 * reports the opposite of `isChecked`, and the tick changes once the parent passes the new value
 * back. The box is separate so that other pressable parents can show the same one.
 */
import Check from 'lucide-react-native/icons/check';
import Minus from 'lucide-react-native/icons/minus';
import type { ReactNode } from 'react';
import { type GestureResponderEvent, Pressable, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { useFieldMessage } from './Field';
import { Icon } from './Icon';
import { DISABLED_LATER } from './inputLook';
import { Text } from './Text';

type BoxProps = {
  /**
   * Decides whether a mark is drawn at all. `isIndeterminate` merely swaps the tick for a minus,
   * so a box ticked in part needs both set to true; with `isChecked` false it stays empty.
   */
  isChecked: boolean;
  /** Ticked in part. */
  isIndeterminate?: boolean;
  /**
   * For parents that don't fade themselves. Checkbox leaves it out, since it already dims its
   * whole row, box included.
   */
  isDisabled?: boolean;
  className?: string;
};

/** Only draws the box: its parent handles presses. */
export const CheckboxBox = ({ isChecked, isIndeterminate, isDisabled, className }: BoxProps) => (
  <View
    className={mergeClasses(
      'size-5 shrink-0 items-center justify-center rounded-xs border',
      isChecked ? 'border-primary-600 bg-primary-600' : 'border-outline-400 bg-background-0',
      isDisabled && 'border-outline-200 bg-background-100',
      className,
    )}
  >
    {isChecked && <Icon as={isIndeterminate ? Minus : Check} strokeWidth={3} className="size-3.5 text-background-0" />}
  </View>
);

type Props = {
  /**
   * Stays the accessible name even where `children` are drawn instead, so it must make sense
   * without them.
   */
  label: string;
  isChecked: boolean;
  isDisabled?: boolean;
  onChange: (isChecked: boolean, press: GestureResponderEvent) => void;
  onBlur?: () => void;
  testID?: string;
  className?: string;
  /** Drawn in place of the label. */
  children?: ReactNode;
};

/**
 * The props from `useFieldMessage` are spread early, so the ones written after them win where both
 * set the same prop.
 */
export const Checkbox = ({ label, isChecked, isDisabled, onChange, onBlur, testID, className, children }: Props) => (
  <Pressable
    role="checkbox"
    {...useFieldMessage()}
    aria-checked={isChecked}
    aria-label={label}
    disabled={isDisabled}
    testID={testID}
    onBlur={onBlur}
    onPress={(press) => onChange(!isChecked, press)}
    className={mergeClasses(
      'min-h-11 flex-row items-center gap-2 rounded-md',
      isDisabled && `opacity-40 ${DISABLED_LATER}`,
      className,
    )}
  >
    <CheckboxBox isChecked={isChecked} />
    {children ?? <Text className="min-w-0 shrink text-sm">{label}</Text>}
  </Pressable>
);
