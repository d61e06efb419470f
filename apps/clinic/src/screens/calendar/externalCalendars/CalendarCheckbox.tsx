import type { ComponentProps } from 'react';
import { Checkbox } from '#/components/Checkbox';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { mergeClasses } from '#/utils/mergeClasses';
import { StackedColorDots } from './StackedColorDots';

type Props = Omit<ComponentProps<typeof Checkbox>, 'children'> & {
  colors: readonly (string | null)[];
  /** The label only says that there is no name. */
  isNameless?: boolean;
};

/** An external calendar as a choice. */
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
