/*
 * Draws one page of days in layers: the background, the current time, a column for each date and,
 * on the shown page alone, the live layer and the overlay. `useDrawnDays` says how many days are
 * due, and nothing is laid out before the first part of one is. From then on the whole page has a
 * single layout, which background, columns and live layer share. After a commit it is kept as
 * input for the next layout, and the shown page also publishes it for hit tests.
 */
import { memo, type RefObject, useLayoutEffect, useMemo, useRef } from 'react';
import { View } from 'react-native';
import { IsBesideProvider } from '../calendarContext';
import { GridRules } from '../cells/GridRules';
import type { GridListener } from '../interaction/gridInput.types';
import { layOutPage } from '../layOutPage';
import type { PageLayout } from '../pageLayout';
import type { CalendarPage, WeekViewProps } from '../weekView.types';
import type { BlockDrawing } from './blockDrawing';
import { CurrentTimeLine } from './CurrentTimeLine';
import { DayColumn } from './DayColumn';
import { LiveLayer } from './LiveLayer';
import { useDrawnDays } from './useDrawnDays';

type Props = CalendarPage &
  Pick<WeekViewProps, 'laneRules' | 'backgroundComponent' | 'overlayComponent'> & {
    isShown: boolean;
    drawing: BlockDrawing;
    /** The shown page puts its layout here, where hit tests read it. */
    shownLayout: RefObject<PageLayout>;
    listener: GridListener;
  };

/**
 * One shared array, so that a page that hasn't begun keeps the same layout even when its axis or
 * spans change.
 */
const NOTHING: PageLayout = [];

/** The blocks of a day that are rendered already, where it is rendered in parts. */
const drawnPart = (blocks: PageLayout[number] = [], share: number) =>
  share < 1 ? blocks.slice(0, Math.ceil(blocks.length * share)) : blocks;

/** The grid of one page, with all that lies in it. */
export const WeekPage = memo(
  ({
    axis,
    spans,
    lanes,
    isShown,
    drawing,
    shownLayout,
    listener,
    laneRules,
    backgroundComponent: Background = GridRules,
    overlayComponent: Overlay,
  }: Props) => {
    const drawnDays = useDrawnDays(axis.numColumns, isShown);
    // The memo below depends on this flag rather than on the count: growing from 0.5 to 1 day must
    // not lay out the page again.
    const isBegun = drawnDays > 0;
    // A ref, since remembering the last layout must not cause another render. It is undefined
    // until the first commit.
    const former = useRef<PageLayout>(undefined);
    const { minuteHeight } = drawing;
    const layout = useMemo(() => {
      const page = { axis, spans, lanes };
      return isBegun
        ? layOutPage({ page, laneRules, heightOfOneMinute: minuteHeight, previous: former.current })
        : NOTHING;
    }, [isBegun, axis, spans, lanes, laneRules, minuteHeight]);
    // Written after the commit, because a render in a transition may be thrown away. `isShown` is
    // a dependency since a page laid out as a neighbour must publish its layout when it is turned
    // to, even if that layout stays the same.
    useLayoutEffect(() => {
      former.current = layout;
      if (isShown) shownLayout.current = layout;
    }, [layout, isShown, shownLayout]);
    // Each date keeps its flex column even while empty, so the widths don't shift as days are
    // added. With 1.5 drawn days, column 0 gets all its blocks, column 1 a share of 0.5, which is
    // 3 of 5 blocks, and column 2 none.
    return (
      <IsBesideProvider value={!isShown}>
        {isBegun && <Background layout={layout} gutter={drawing.gutter} />}
        <CurrentTimeLine />
        <View className="absolute inset-0 flex-row">
          {axis.dates.map((date, column) => (
            <View key={date.getTime()} className="flex-1">
              {column < drawnDays && (
                <DayColumn column={column} blocks={drawnPart(layout[column], drawnDays - column)} drawing={drawing} />
              )}
            </View>
          ))}
        </View>
        {isShown && <LiveLayer layout={layout} drawing={drawing} listener={listener} />}
        {isShown && Overlay && <Overlay />}
      </IsBesideProvider>
    );
  },
);
