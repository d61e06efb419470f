import { observable } from '@legendapp/state';
import { startOfDay } from 'date-fns';

const FLASH_MS = 1600;

/** Holds a value for a moment, or until the next one comes. */
const createFlash = <Value extends string | number>() => {
  const flash$ = observable<string | number | null>(null);
  let ending: ReturnType<typeof setTimeout> | undefined;
  const flash = (value: Value, durationMs = FLASH_MS) => {
    clearTimeout(ending);
    flash$.set(value);
    ending = setTimeout(() => flash$.set(null), durationMs);
  };
  return [flash$, flash] as const;
};

const [calendarDateFlash$, flashDay] = createFlash<number>();
const [calendarBlockFlash$, flashCalendarBlock] = createFlash<string>();

/** The day that is highlighted for a moment, by its midnight in milliseconds. */
export { calendarDateFlash$ };
export const flashCalendarDate = (date: Date, durationMs?: number) => flashDay(startOfDay(date).getTime(), durationMs);

/** The block that is highlighted for a moment, by its `calendarItemKey`. */
export { calendarBlockFlash$, flashCalendarBlock };
