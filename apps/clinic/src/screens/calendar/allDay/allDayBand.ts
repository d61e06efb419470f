import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { useLayoutEffect, useMemo } from 'react';
import { ALL_DAY_VISIBLE_ROWS, allDayBandHeight, allDayBandRowsFromCounts } from '#/components/calendar/cells/gridLook';
import type { CalendarPage } from '#/components/calendar/weekView.types';
import { useIsLow } from '#/components/viewport';
import type { CalendarItemMeta } from '#/records/appointments/block/calendarItem';
import { groupAllDayItemsByColumn } from '../items/groupAllDayItemsByColumn';
import { calendarRights$ } from '../state/calendarRights';
import { allDayBandGeometry, allDayRowsNeeded } from './bandCapacity';

/** Of a day. The height above the hours depends on it, and only the grid can measure it. */
const cellWidth$ = observable(100);

const useBand = ({ axis, spans }: CalendarPage<CalendarItemMeta>, cellWidth: number) => {
  const canAdd = useValue(() => calendarRights$.canAddTasks.get() || calendarRights$.canAddBlockedTimes.get());
  const maxRows = useIsLow() ? 1 : ALL_DAY_VISIBLE_ROWS;
  return useMemo(() => {
    const geometry = allDayBandGeometry(cellWidth);
    const hasAddButton = canAdd && geometry.hasRoomForAddButton;
    const items = groupAllDayItemsByColumn(spans, axis);
    const rows = [...items].map(
      ([column, { length }]) => [column, allDayRowsNeeded(geometry, length, hasAddButton, maxRows)] as const,
    );
    return { geometry, canAdd, hasAddButton, items, rows: allDayBandRowsFromCounts(new Map(rows)) };
  }, [axis, spans, cellWidth, canAdd, maxRows]);
};

/** How much room what lasts all day takes above the hours of a page. */
export const useAllDayBandHeight = (page: CalendarPage<CalendarItemMeta>) =>
  allDayBandHeight(useBand(page, useValue(cellWidth$)).rows);

/** The same for one of the days: what stands above it, and in how many rows. An empty one always has the button. */
export const useAllDayCell = (page: CalendarPage<CalendarItemMeta>, column: number, cellWidth: number) => {
  useLayoutEffect(() => cellWidth$.set(cellWidth), [cellWidth]);
  const { canAdd, hasAddButton, items, ...band } = useBand(page, cellWidth);
  const ofDay = items.get(column);
  return { ...band, hasAddButton: ofDay ? hasAddButton : canAdd, items: ofDay ?? [] };
};
