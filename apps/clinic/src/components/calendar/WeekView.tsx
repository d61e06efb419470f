import { memo } from 'react';
import { View } from 'react-native';
import { WeekGrid } from './week/WeekGrid';
import { WeekViewPropsProvider } from './week/weekViewProps';
import type { WeekViewProps } from './weekView.types';

/**
 * Days side by side, with what lies in them: it is scrolled, swiped from page to page and zoomed, and its blocks are
 * moved, resized and made by hand. It fills the place that it is given.
 *
 * Hundreds of blocks stay light because nearly nothing happens to them:
 * - `layOutPage` turns a page into `PlacedBlock`s, plain numbers. Blocks are drawn from them, and found by them under a
 *   pointer. What hasn't changed stays the same object, and is not drawn again.
 * - A block is a memoised View without gestures, placed in per cent of its day. One listener hears the whole grid
 *   (`interaction/`) and notes in `CalendarState` what goes on. Each part follows single fields of that: a drag draws its
 *   preview alone, once a cell.
 * - Three things move: the height of the rows, the track of pages and the preview. Clips and animated styles on single
 *   blocks would cost frames.
 * - Times are `DayTime`s, as a clock on the wall shows them. Nobody adds hours to midnight: days have 23 to 25.
 */
export const WeekView = <Meta,>(props: WeekViewProps<Meta>) => (
  // What lies below only hands back what the caller made of a span.
  <WeekViewPropsProvider value={props as unknown as WeekViewProps}>
    <Directed direction={props.direction} />
  </WeekViewPropsProvider>
);

/**
 * Memoised, and without changing props: a browser restyles every element below one with `dir` whenever that one is
 * rendered.
 */
const Directed = memo(({ direction }: Pick<WeekViewProps, 'direction'>) => (
  <View className="flex-1" style={{ direction }} {...{ dir: direction }}>
    <WeekGrid />
  </View>
));
