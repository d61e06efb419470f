import { type ReactNode, useContext } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Button, type ButtonProps, ButtonText } from '../Button';
import { LeaveLayerContext } from '../layers/leaveLayer';

type Props = {
  /** Saves, or leads on. */
  save: ReactNode;
  /** Drawn right before it, as the button that cancels. */
  beside?: ReactNode;
  className?: string;
  /** What is drawn at the row's start, as the button that deletes. */
  children?: ReactNode;
};

/**
 * The buttons of a form. Who types without looking presses Tab after the last field, and Enter: so the button that saves
 * comes first in the order of Tab, and whatever is drawn before it comes after it.
 */
export const FormButtons = ({ save, beside, className, children }: Props) => (
  <View className={mergeClasses('w-full shrink-0 flex-row-reverse items-center gap-2', className)}>
    {save}
    {beside}
    {children && <View className="min-w-0 shrink grow flex-row items-center gap-2">{children}</View>}
  </View>
);

type CancelProps = Pick<ButtonProps, 'isDisabled' | 'className' | 'testID'> & { label?: string; onPress?: () => void };

/** Leaves the form; by default as the close button of its layer does, which asks about what was typed. */
export function CancelButton({ label = 'إلغاء', testID = 'form-cancel', onPress, ...props }: CancelProps) {
  const leave = useContext(LeaveLayerContext);
  return (
    <Button variant="outline" action="secondary" onPress={onPress ?? leave} testID={testID} {...props}>
      <ButtonText>{label}</ButtonText>
    </Button>
  );
}
