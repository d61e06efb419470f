import { useValue } from '@legendapp/state/react';
import { calendarBlockFlash$ } from '../calendarFlashes';
import { type CalendarItemMeta, calendarItemKey } from './calendarItem';

/** Whether the eye is to be drawn to an item just now. */
export const useIsFlashed = (meta: CalendarItemMeta | undefined) => {
  const key = calendarItemKey(meta);
  return useValue(() => key !== null && calendarBlockFlash$.get() === key);
};

/** How it shows: within the item, where nothing cuts it off. */
export const FLASHED = 'outline-2 -outline-offset-2 outline-primary-600';
