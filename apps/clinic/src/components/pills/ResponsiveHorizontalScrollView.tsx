import type { ReactNode } from 'react';
import { ScrollView, View, type ViewProps } from 'react-native';
import { mergeClasses } from '../../utils/mergeClasses';
import { type RowPlace, useShownInRow } from '../scrolling/useShownInRow';
import { useIsTouch } from '../viewport';

type Props = Omit<ViewProps, 'className'> & {
  /** "scroll" never wraps. */
  mode?: 'auto' | 'scroll';
  wrapperClassName?: string;
  className?: string;
  /** Where the item lies that is to be in sight. */
  shown?: RowPlace;
  children: ReactNode;
};

/** A row that is pushed sideways by fingers, and wraps where there is a mouse. */
export function ResponsiveHorizontalScrollView({ mode = 'auto', wrapperClassName, className, shown, ...props }: Props) {
  const isTouch = useIsTouch();
  const { scrollProps } = useShownInRow(shown);
  if (isTouch || mode === 'scroll') {
    return (
      <ScrollView
        {...scrollProps}
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        className={mergeClasses('w-full min-w-0 shrink', wrapperClassName)}
        // A class would lose against the scroll view's own style in browsers.
        style={{ flexGrow: 0 }}
        contentContainerClassName={className}
        {...props}
      />
    );
  }
  return (
    <View className={mergeClasses('flex w-full min-w-0 flex-row flex-wrap', wrapperClassName, className)} {...props} />
  );
}
