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

/** The width of a day. The height of the all-day row depends on it, and only the grid can measure it. */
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

/** The height that a page needs for its all-day row. */
export const useAllDayBandHeight = (page: CalendarPage<CalendarItemMeta>) =>
  allDayBandHeight(useBand(page, useValue(cellWidth$)).rows);

/** The all-day items of one day, and the number of rows for them. An empty day always has the add button. */
export const useAllDayCell = (page: CalendarPage<CalendarItemMeta>, column: number, cellWidth: number) => {
  useLayoutEffect(() => cellWidth$.set(cellWidth), [cellWidth]);
  const { canAdd, hasAddButton, items, ...band } = useBand(page, cellWidth);
  const ofDay = items.get(column);
  return { ...band, hasAddButton: ofDay ? hasAddButton : canAdd, items: ofDay ?? [] };
};
