import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { FadingEdges } from '#/components/scrolling/FadingEdges';
import { type RowPlace, useShownInRow } from '#/components/scrolling/useShownInRow';

type Props = {
  /** Where the item lies that must be in sight. */
  shown?: RowPlace;
  children: ReactNode;
};

/** A row that fades out at the edges beyond which more of it lies. */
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
