import { useCallback, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { Moving } from '../../moving/Moving';
import {
  CalendarPendingTimesProvider,
  CalendarStateProvider,
  GridProvider,
  LiveCellHeightProvider,
} from '../calendarContext';
import type { PageLayout } from '../pageLayout';
import { type PagePlace, PagerTrack } from '../pager/PagerTrack';
import { usePager } from '../pager/usePager';
import { HeaderPage } from './HeaderPage';
import { Hours } from './Hours';
import { shownRows } from './shownRows';
import { useBlockDrawing } from './useBlockDrawing';
import { useCalendarRecords } from './useCalendarRecords';
import type { GridRoom } from './useGridRoom';
import { useGridScroll } from './useGridScroll';
import { useGridZoom } from './useGridZoom';
import { useScrollToTime } from './useScrollToTime';
import { WeekPage } from './WeekPage';
import { WholeDay } from './WholeDay';
import { useWeekViewProps } from './weekViewProps';

const NOTHING: readonly never[] = [];

/** Headers above, and below them what scrolls: the hours, and beside them the pages. */
export function MeasuredGrid({ width, height, scrollBarWidth }: GridRoom) {
  const props = useWeekViewProps();
  const { direction, page, neighbours, onPageChange, horizontalHeaderHeight, verticalHeaderWidth } = props;
  const viewportHeight = height - horizontalHeaderHeight;
  const rows = shownRows(props);
  const rowCount = rows.last - rows.first;

  const scroll = useGridScroll();
  const zoom = useGridZoom({ zoom: props.zoom, rowCount, viewportHeight, scroll });
  useScrollToTime({ rows, viewportHeight, cellHeight: zoom.cellHeight, scroll });

  // It takes its room from the grid, but not from the headers.
  const isScrolled = zoom.cellHeight * rowCount > viewportHeight;
  const gridWidth = width - verticalHeaderWidth - (isScrolled ? scrollBarWidth : 0);
  const cellWidth = gridWidth / page.axis.numColumns;

  const pager = usePager({ direction, step: gridWidth, page, neighbours, onPageChange });
  const { calendar$, grid$ } = useCalendarRecords({ rows, cellWidth, cellHeight: zoom.cellHeight });
  const drawing = useBlockDrawing(props, { cellWidth, cellHeight: zoom.cellHeight });
  const shownLayout = useRef<PageLayout>([]);

  const heightOfRows = useCallback(
    (cellHeight: number) => {
      'worklet';
      return { height: cellHeight * rowCount };
    },
    [rowCount],
  );
  const pageAt = (place: PagePlace) => [neighbours?.previous, page, neighbours?.next][place + 1];

  return (
    <CalendarStateProvider value={calendar$}>
      <GridProvider value={grid$}>
        <LiveCellHeightProvider value={zoom.liveCellHeight}>
          <CalendarPendingTimesProvider value={props.pendingCreationTimes ?? NOTHING}>
            {horizontalHeaderHeight > 0 && (
              <View className="flex-row" style={{ height: horizontalHeaderHeight }}>
                <View className="justify-end" style={{ width: verticalHeaderWidth }}>
                  {props.corner}
                </View>
                <View style={{ width: gridWidth }}>
                  <PagerTrack pager={pager}>
                    {(place) => {
                      const shown = pageAt(place);
                      return (
                        shown && (
                          <HeaderPage
                            key={shown.axis.rangeStart.getTime()}
                            {...shown}
                            cellWidth={gridWidth / shown.axis.numColumns}
                            HeaderCell={props.headerRowCell}
                            AllDayCell={props.allDayRowCell}
                          />
                        )
                      );
                    }}
                  </PagerTrack>
                </View>
              </View>
            )}
            <ScrollView className="flex-1" {...scroll.scrolled}>
              <Moving by={zoom.liveCellHeight} motion={heightOfRows} className="flex-row">
                {verticalHeaderWidth > 0 && <Hours rows={rows} width={verticalHeaderWidth} />}
                <View style={{ width: gridWidth }}>
                  <PagerTrack pager={pager}>
                    {(place) => {
                      const shown = pageAt(place);
                      return (
                        shown && (
                          <WholeDay key={shown.axis.rangeStart.getTime()} rows={rows}>
                            <WeekPage
                              {...shown}
                              isShown={place === 0}
                              drawing={drawing}
                              shownLayout={shownLayout}
                              laneRules={props.laneRules}
                              backgroundComponent={props.backgroundComponent}
                              overlayComponent={props.overlayComponent}
                            />
                          </WholeDay>
                        )
                      );
                    }}
                  </PagerTrack>
                </View>
              </Moving>
            </ScrollView>
          </CalendarPendingTimesProvider>
        </LiveCellHeightProvider>
      </GridProvider>
    </CalendarStateProvider>
  );
}
