import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { type RowPlace, useShownInRow } from '../../../components/scrolling/useShownInRow';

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
        contentContainerClassName="grow items-center gap-1.5 px-2"
      >
        {children}
      </ScrollView>
      {hidden.left && (
        <View className="pointer-events-none absolute inset-y-0 left-0 w-8 bg-linear-to-r from-primary-800 to-transparent dark:from-primary-100" />
      )}
      {hidden.right && (
        <View className="pointer-events-none absolute inset-y-0 right-0 w-8 bg-linear-to-l from-primary-800 to-transparent dark:from-primary-100" />
      )}
    </View>
  );
}
