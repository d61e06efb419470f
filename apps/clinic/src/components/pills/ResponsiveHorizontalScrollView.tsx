import type { ReactNode } from 'react';
import { ScrollView, View, type ViewProps } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { FadingEdges } from '../scrolling/FadingEdges';
import { type RowPlace, useShownInRow } from '../scrolling/useShownInRow';
import { useIsTouch } from '../viewport';

type Props = Omit<ViewProps, 'className'> & {
  /** "scroll" never wraps. */
  mode?: 'auto' | 'scroll';
  wrapperClassName?: string;
  className?: string;
  /** Where the item lies that is to be in sight. */
  shown?: RowPlace;
  /** What the row stands on, where that is not the page: it fades into it. */
  ground?: string;
  children: ReactNode;
};

/** A row that is pushed sideways by fingers, and wraps where there is a mouse. */
export function ResponsiveHorizontalScrollView({
  mode = 'auto',
  wrapperClassName,
  className,
  shown,
  ground,
  ...props
}: Props) {
  const isTouch = useIsTouch();
  const { scrollProps, hidden } = useShownInRow(shown);
  if (isTouch || mode === 'scroll') {
    return (
      <View className={mergeClasses('w-full min-w-0 shrink', wrapperClassName)}>
        <ScrollView
          {...scrollProps}
          horizontal
          showsHorizontalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          // A class would lose against the scroll view's own style in browsers.
          style={{ flexGrow: 0 }}
          contentContainerClassName={className}
          {...props}
        />
        <FadingEdges hidden={hidden} ground={ground} />
      </View>
    );
  }
  return (
    <View className={mergeClasses('flex w-full min-w-0 flex-row flex-wrap', wrapperClassName, className)} {...props} />
  );
}
