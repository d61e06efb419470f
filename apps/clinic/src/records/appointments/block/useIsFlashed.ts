import { useValue } from '@legendapp/state/react';
import { calendarBlockFlash$ } from '../calendarFlashes';
import { type CalendarItemMeta, calendarItemKey } from './calendarItem';

/** Whether an item is highlighted for a moment, as after a search led to it. */
export const useIsFlashed = (meta: CalendarItemMeta | undefined) => {
  const key = calendarItemKey(meta);
  return useValue(() => key !== null && calendarBlockFlash$.get() === key);
};

/** The outline of a highlighted item. It lies within the item, where nothing clips it. */
export const FLASHED = 'outline-2 -outline-offset-2 outline-primary-600';
