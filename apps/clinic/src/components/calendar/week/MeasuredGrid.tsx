/*
 * Joins the parts of the week view once its room is known. Scroll, zoom and pager each keep their
 * own state, and `useGridHand` combines them into one listener that serves the pages, the hours
 * and the handles. Sizes follow from each other: the zoom gives the row height, this decides
 * whether a scroll bar takes room, and the rest gives the width of a day. Headers and grid share
 * one pager, so they are swiped together. The shown page is drawn at once, its neighbours with a
 * deferred drawing.
 */
import { useCallback, useDeferredValue, useRef } from 'react';
import { ScrollView } from 'react-native';
import { Moving } from '#/components/moving/Moving';
import { useIsTouch } from '#/components/viewport';
import { CalendarPendingTimesProvider, CalendarStateProvider, GridProvider } from '../calendarContext';
import { GridInput } from '../interaction/GridInput';
import { createGutterOf } from '../lanes';
import type { PageLayout } from '../pageLayout';
import type { PagePlace } from '../pager/PagerTrack';
import { usePager } from '../pager/usePager';
import { useBlockDrawing } from './blockDrawing';
import { HeaderStrip } from './HeaderStrip';
import { Hours } from './Hours';
import { PagesInTrack } from './PagesInTrack';
import { shownRows } from './shownRows';
import { useCalendarRecords } from './useCalendarRecords';
import { useGridHand } from './useGridHand';
import type { GridRoom } from './useGridRoom';
import { useGridScroll } from './useGridScroll';
import { useGridZoom } from './useGridZoom';
import { useLaidOutPages } from './useLaidOutPages';
import { useScrollToTime } from './useScrollToTime';
import { WeekPage } from './WeekPage';
import { WholeDay } from './WholeDay';
import { useWeekViewProps } from './weekViewProps';

/**
 * One constant array: a new one at each render would make every reader of the pending times render
 * again.
 */
const NOTHING: readonly never[] = [];
/** The order in which pages are laid out after zooming. */
const ORDER: readonly PagePlace[] = [0, 1, -1];

/** The headers, and below them the scrolled area with the hours and the pages. */
export function MeasuredGrid({ width, height, scrollBarWidth }: GridRoom) {
  const props = useWeekViewProps();
  const { direction, page, neighbours, onPageChange, laneRules, verticalHeaderWidth, minutePrecision } = props;
  const viewportHeight = height - props.horizontalHeaderHeight;
  const rows = shownRows(props);
  // `last` is exclusive: rows 8 to 20 make 12.
  const rowCount = rows.last - rows.first;

  const scroll = useGridScroll();
  const zoom = useGridZoom({ zoom: props.zoom, rows, viewportHeight, scroll });
  const { cellHeight, liveCellHeight } = zoom;
  // Counts how many places of `ORDER` are visible: 1 shows just the current page, 2 adds the next,
  // 3 the previous too.
  const laidOutPages = useLaidOutPages(zoom.isZooming);
  useScrollToTime({ rows, viewportHeight, cellHeight, scroll });

  // The scroll bar narrows the grid, but not the headers.
  const isScrolled = cellHeight * rowCount > viewportHeight;
  // For example, 1000 wide with 60 for the hours and a scroll bar of 15 leaves 925, so each of 7
  // days gets about 132.
  const gridWidth = width - verticalHeaderWidth - (isScrolled ? scrollBarWidth : 0);
  const cellWidth = gridWidth / page.axis.numColumns;
  const isTouch = useIsTouch();
  // `??` keeps a gutter of 0 from the rules; the computed one is used just where they set none.
  const createGutter = laneRules?.createGutter ?? createGutterOf(cellWidth, isTouch ? 'finger' : 'mouse');

  // A page turn moves by exactly one grid width, without the hours.
  const pager = usePager({ direction, step: gridWidth, page, neighbours, onPageChange });
  const { calendar$, grid$ } = useCalendarRecords({ rows, cellWidth, cellHeight });
  const drawing = useBlockDrawing(props, { cellWidth, cellHeight, gutter: createGutter });
  // Neighbouring pages are out of sight, and rendered later.
  const laterDrawing = useDeferredValue(drawing);
  // A ref shared with the pages, so that a new layout doesn't render the whole grid again. It has
  // no columns until one is put in.
  const shownLayout = useRef<PageLayout>([]);
  const hand = useGridHand({
    calendar$,
    scroll,
    zoom,
    pager,
    // A function, since row height, scroll offset and layout can change without a render. Values
    // captured in an object would place a press where the cells were before.
    geometry: () => ({
      direction,
      minutePrecision,
      numColumns: page.axis.numColumns,
      numRows: rows.numRows,
      cellWidth,
      cellHeight: zoom.getCellHeight(),
      firstVisibleRow: rows.first,
      lastVisibleRow: rows.last,
      scrollY: scroll.getOffset(),
      viewportWidth: gridWidth,
      viewportHeight,
      slot: pager.slot,
      // Read at each call, as the pager's position moves on during a swipe.
      getPagesAt: () => pager.position.get(),
      layout: shownLayout.current,
      lanes: page.lanes,
      minHeight: laneRules?.minHeight,
      createGutter,
    }),
  });

  // A worklet, so that a pinch can resize the grid from `liveCellHeight` without rendering it. It
  // captures only the row count: 12 rows of 48 points give 576.
  const heightOfRows = useCallback(
    (rowHeight: number) => {
      'worklet';
      return { height: rowHeight * rowCount };
    },
    [rowCount],
  );

  return (
    <CalendarStateProvider value={calendar$}>
      <GridProvider value={grid$}>
        <CalendarPendingTimesProvider value={props.pendingCreationTimes ?? NOTHING}>
          <HeaderStrip pager={pager} width={gridWidth} gutter={drawing.gutter} />
          {/* Without `tabIndex`, Firefox would make the scrolled area a stop for Tab. */}
          <ScrollView nestedScrollEnabled tabIndex={-1} className="flex-1 outline-0" {...scroll.scrolled}>
            <Moving by={liveCellHeight} motion={heightOfRows} className="flex-row">
              {verticalHeaderWidth > 0 && <Hours rows={rows} width={verticalHeaderWidth} hand={hand} />}
              <GridInput {...hand} className="flex-1">
                <PagesInTrack pager={pager}>
                  {(shown, place) => (
                    <WholeDay rows={rows} isHidden={ORDER.indexOf(place) >= laidOutPages}>
                      <WeekPage
                        {...shown}
                        isShown={place === 0}
                        drawing={place === 0 ? drawing : laterDrawing}
                        shownLayout={shownLayout}
                        listener={hand.listener}
                        laneRules={laneRules}
                        backgroundComponent={props.backgroundComponent}
                        overlayComponent={props.overlayComponent}
                      />
                    </WholeDay>
                  )}
                </PagesInTrack>
              </GridInput>
            </Moving>
          </ScrollView>
        </CalendarPendingTimesProvider>
      </GridProvider>
    </CalendarStateProvider>
  );
}
