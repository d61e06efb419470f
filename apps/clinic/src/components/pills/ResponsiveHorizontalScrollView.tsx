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
  /** The place of the item to scroll to. */
  shown?: RowPlace;
  /** The class of the background that the edges fade into, if that isn't the page's. */
  ground?: string;
  children: ReactNode;
};

/** A row that scrolls sideways on touch screens, and wraps with a mouse. */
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
          // A style, since in browsers the scroll view's own one overrides classes.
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
