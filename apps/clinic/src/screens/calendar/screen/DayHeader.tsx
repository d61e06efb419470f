import { useValue } from '@legendapp/state/react';
import { useDayAxis } from '#/components/calendar/calendarContext';
import { WeekViewHeaderRowCell } from '#/components/calendar/cells/WeekViewHeaderRowCell';
import type { CellProps } from '#/components/calendar/weekView.types';
import { calendarDateFlash$ } from '#/records/appointments/calendarFlashes';

/** The day of a column; for a moment, also that it is the one that was chosen. */
export function DayHeader(props: CellProps) {
  const midnight = useDayAxis().dateForColumn(props.column).getTime();
  return <WeekViewHeaderRowCell {...props} isPicked={useValue(() => calendarDateFlash$.get() === midnight)} />;
}
