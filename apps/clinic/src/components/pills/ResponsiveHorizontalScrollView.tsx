import type { ReactNode } from 'react';
import { ScrollView, View, type ViewProps } from 'react-native';
import { mergeClasses } from '../../utils/mergeClasses';
import { useIsTouch } from '../viewport';

type Props = Omit<ViewProps, 'className'> & {
  /** "scroll" never wraps. */
  mode?: 'auto' | 'scroll';
  wrapperClassName?: string;
  className?: string;
  children: ReactNode;
};

/** A row that is pushed sideways by fingers, and wraps where there is a mouse. */
export function ResponsiveHorizontalScrollView({ mode = 'auto', wrapperClassName, className, ...props }: Props) {
  const isTouch = useIsTouch();
  if (isTouch || mode === 'scroll') {
    return (
      <ScrollView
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
