import { useValue } from '@legendapp/state/react';
import { deviceColumnDefault, resolveCalendarColumns } from '#/components/calendar/zoom/columnChoices';
import { calendarColumnsPreference$ } from '#/components/calendar/zoom/zoomSettings';
import { useIsTouch, useViewport } from '#/components/viewport';

/** From which width of the window on there are so many columns by themselves. */
const WIDTHS = [
  { from: 1100, columns: 7 },
  { from: 768, columns: 5 },
  { from: 600, columns: 3 },
] as const;

export const autoColumnCount = (windowWidth: number) => WIDTHS.find(({ from }) => windowWidth >= from)?.columns ?? 1;

/** How many days the calendar shows, and what the user chose of it. */
export const useCalendarColumns = () => {
  const { width, height } = useViewport();
  const isTouch = useIsTouch();
  const columns = resolveCalendarColumns(useValue(calendarColumnsPreference$), autoColumnCount(width), width);
  const numColumns = deviceColumnDefault(columns, { isTouch, windowWidth: width, windowHeight: height });
  return { columns, numColumns };
};
