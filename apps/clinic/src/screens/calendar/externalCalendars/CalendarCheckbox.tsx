import type { ComponentProps } from 'react';
import { Checkbox } from '#/components/Checkbox';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { mergeClasses } from '#/utils/mergeClasses';
import { StackedColorDots } from './StackedColorDots';

type Props = Omit<ComponentProps<typeof Checkbox>, 'children'> & {
  colors: readonly (string | null)[];
  /** Whether the label is only a placeholder for a missing name. */
  isNameless?: boolean;
};

/** A checkbox for an external calendar. */
export const CalendarCheckbox = ({ colors, isNameless, className, ...props }: Props) => (
  <Checkbox {...props} className={mergeClasses('pe-3', className)}>
    <StackedColorDots colors={colors} />
    <SensitiveText
      numberOfLines={1}
      className={mergeClasses('min-w-0 shrink text-sm', isNameless && 'text-typography-500')}
    >
      {props.label}
    </SensitiveText>
  </Checkbox>
);
