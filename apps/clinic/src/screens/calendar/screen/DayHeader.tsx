import { useValue } from '@legendapp/state/react';
import { createContext, type ReactNode, useContext } from 'react';
import { Pressable } from 'react-native';
import { useDayAxis } from '#/components/calendar/calendarContext';
import { NamedDay, WeekViewHeaderRowCell } from '#/components/calendar/cells/WeekViewHeaderRowCell';
import type { CellProps } from '#/components/calendar/weekView.types';
import { useLocale } from '#/library/locale/LocaleProvider';
import { calendarDateFlash$ } from '#/records/appointments/calendarFlashes';
import { mergeClasses } from '#/utils/mergeClasses';

/** Shows a day alone, or returns from it to several days; undefined where the calendar has only one. */
export const ToggleDayContext = createContext<((date: Date) => void) | undefined>(undefined);

type Props = { date: Date; isAlone: boolean; className?: string; children: ReactNode };

function DayButton({ date, isAlone, className, children }: Props) {
  const { fullDateFormatter } = useLocale();
  const toggleDay = useContext(ToggleDayContext);
  if (!toggleDay) return children;
  return (
    <Pressable
      role="button"
      aria-label={`${fullDateFormatter.format(date)}، ${isAlone ? 'عرض بقية الأيام' : 'عرض هذا اليوم وحده'}`}
      onPress={() => toggleDay(date)}
      className={mergeClasses(
        'active:bg-background-100 web:hover:bg-background-50 web:focus-visible:-outline-offset-2',
        className,
      )}
    >
      {children}
    </Pressable>
  );
}

/** The header of a column's day. A day that was picked in the date bar is highlighted for a moment. */
export function DayHeader(props: CellProps) {
  const { numColumns, dateForColumn } = useDayAxis();
  const date = dateForColumn(props.column);
  const isPicked = useValue(() => calendarDateFlash$.get() === date.getTime());
  return (
    <DayButton date={date} isAlone={numColumns === 1}>
      <WeekViewHeaderRowCell {...props} isPicked={isPicked} />
    </DayButton>
  );
}

/** The header of a single opened day, in the corner, since its doctors' headers stand above the columns. */
export const DayCorner = ({ date }: { date: Date }) => (
  <DayButton date={date} isAlone className="flex-1 items-center justify-center gap-0.5">
    <NamedDay date={date} />
  </DayButton>
);
