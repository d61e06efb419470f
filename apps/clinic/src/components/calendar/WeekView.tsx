import { memo } from 'react';
import { View } from 'react-native';
import { WeekGrid } from './week/WeekGrid';
import { WeekViewPropsProvider } from './week/weekViewProps';
import type { WeekViewProps } from './weekView.types';

/**
 * Days side by side, with what lies in them: it is scrolled, swiped from page to page and zoomed, and its blocks are
 * moved, resized and made by hand. It fills the place that it is given.
 */
export const WeekView = <Meta,>(props: WeekViewProps<Meta>) => (
  // What lies below only hands back what the caller made of a span.
  <WeekViewPropsProvider value={props as unknown as WeekViewProps}>
    <Directed direction={props.direction} />
  </WeekViewPropsProvider>
);

/** In a browser each box below one with a direction is drawn whenever that one is: so it has nothing that changes. */
const Directed = memo(({ direction }: Pick<WeekViewProps, 'direction'>) => (
  <View className="flex-1" style={{ direction }} {...{ dir: direction }}>
    <WeekGrid />
  </View>
));
