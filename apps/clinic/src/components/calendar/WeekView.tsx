import { memo } from 'react';
import { View } from 'react-native';
import { WeekGrid } from './week/WeekGrid';
import { WeekViewPropsProvider } from './week/weekViewProps';
import type { WeekViewProps } from './weekView.types';

/**
 * A calendar's days side by side. People scroll it, swipe it from page to page and zoom it; they move, resize and
 * create its blocks by hand. It fills its parent.
 *
 * Hundreds of blocks stay fast because nearly nothing is rendered again:
 * - `layOutPage` turns a page into `PlacedBlock`s, plain numbers. Blocks are drawn from them, and hit tests use them.
 *   What hasn't changed stays the same object, and is not rendered again.
 * - A block is a memoised View without gestures, placed in per cent of its day. One listener hears the whole grid
 *   (`interaction/`) and notes in `CalendarState` what goes on. Each component observes single fields of that: a drag
 *   renders its preview alone, once a cell.
 * - Three things are animated: the height of the rows, the track of pages and the preview. Clips and animated styles
 *   on single blocks would cost frames.
 * - Times are `DayTime`s, as a clock on the wall shows them. Never add hours to midnight: days have 23 to 25.
 */
export const WeekView = <Meta,>(props: WeekViewProps<Meta>) => (
  // The cast is safe: nothing below reads `meta`, it only passes spans back to the caller's own functions.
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
