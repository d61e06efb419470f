/*
 * Heads a calendar column with its day's name and reads the form, so the label changes as soon as
 * the day gets or loses periods.
 */
import { DefaultHeaderRowCell } from '#/components/calendar/cells/DefaultHeaderRowCell';
import type { CellProps } from '#/components/calendar/weekView.types';
import { Text } from '#/components/Text';
import { DAY_LABELS } from '#/records/schedules/week/scheduleWeek';
import { useSubjects } from './useSubjects';

/** The name of a day; faint if nobody works then. */
export function DayHeaderLabel({ column, cellWidth, subjectIndex }: CellProps & { subjectIndex: number }) {
  const day = useSubjects()[subjectIndex]?.days[column];
  if (!day) return null;
  const label = DAY_LABELS[day.day];
  // Goes by the periods and not by the day's `status`. The label below says the result in words,
  // since the fainter colour can't be heard.
  const isOpen = day.segments.length > 0;
  return (
    <DefaultHeaderRowCell
      cellWidth={cellWidth}
      role="img"
      aria-label={`${label}: ${isOpen ? 'مفتوح' : 'مغلق'}`}
      testID={`org-schedule-calendar-day-${day.day}`}
    >
      <Text
        numberOfLines={1}
        className={`text-center text-sm ${isOpen ? 'font-medium text-typography-900' : 'text-typography-500'}`}
      >
        {label}
      </Text>
    </DefaultHeaderRowCell>
  );
}
