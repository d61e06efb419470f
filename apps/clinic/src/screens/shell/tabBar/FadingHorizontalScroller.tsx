import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { FadingEdges } from '#/components/scrolling/FadingEdges';
import { type RowPlace, useShownInRow } from '#/components/scrolling/useShownInRow';

type Props = {
  /** The place of the item to scroll to. */
  shown?: RowPlace;
  children: ReactNode;
};

/** A scrolled row that fades out at edges with more content. */
export function FadingHorizontalScroller({ shown, children }: Props) {
  const { scrollProps, hidden } = useShownInRow(shown);
  return (
    <View className="h-full shrink grow">
      <ScrollView
        {...scrollProps}
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerClassName="grow items-center gap-1 ps-1"
      >
        {children}
      </ScrollView>
      <FadingEdges hidden={hidden} ground="from-primary-800 dark:from-primary-100" />
    </View>
  );
}
