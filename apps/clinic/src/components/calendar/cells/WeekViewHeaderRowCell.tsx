/*
 * Renders the header of one calendar column. The column's number becomes a date through the day
 * axis from context, and the axis's number of columns then picks the layout: a lone day is laid
 * out as a row with its month, one of several puts its name above its number. Both layouts compare
 * the date with today as plain dates, so that the time of day has no influence, and pass the
 * result down to the same number badge.
 */
import { View } from 'react-native';
import { useToday } from '#/components/dates/useToday';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { toPlainDate } from '#/utils/plainDates';
import { useDayAxis } from '../calendarContext';
import type { CellProps } from '../weekView.types';
import { DefaultHeaderRowCell } from './DefaultHeaderRowCell';

/**
 * `isToday` is required because the badge doesn't work it out: the parent needs it for its own
 * text as well, and so both always agree.
 */
type DayProps = { date: Date; isToday: boolean; isPicked?: boolean };

function DayNumber({ date, isToday, isPicked }: DayProps) {
  const { dateFormatter } = useLocale();
  // Today outranks the pick in `dataSet`: a day that is both gets "false" there. The value is
  // turned into a string, so an undefined `isPicked` also gives "false".
  return (
    <View
      className={mergeClasses(
        'size-8 items-center justify-center rounded-full',
        isPicked && 'bg-primary-100',
        isToday && 'bg-primary-600',
      )}
      {...{ dataSet: { picked: String(Boolean(isPicked && !isToday)) } }}
    >
      <Text className={mergeClasses('font-num', isToday && 'text-background-0')}>{dateFormatter.format(date)}</Text>
    </View>
  );
}

/** The header of a page with one day. It names the month too, which nothing else on the page would. */
function DayWithMonth({ date, isPicked }: Pick<DayProps, 'date' | 'isPicked'>) {
  const { dayFormatter, monthYearFormatter } = useLocale();
  const isToday = toPlainDate(date).equals(useToday());
  return (
    <>
      <DayNumber date={date} isToday={isToday} isPicked={isPicked} />
      <View>
        <Text className={mergeClasses('font-semibold', isToday && 'text-primary-700')}>
          {dayFormatter.format(date)}
        </Text>
        <Text className="text-typography-500 text-xs">{monthYearFormatter.format(date)}</Text>
      </View>
    </>
  );
}

/** Narrower columns, as those of a phone's week, have no room for names of the usual size. */
const NARROW = 56;

type NamedDayProps = Pick<DayProps, 'date' | 'isPicked'> & { isNarrow?: boolean };

/** The header of a day on a page with several. */
export function NamedDay({ date, isPicked, isNarrow }: NamedDayProps) {
  const { dayFormatter } = useLocale();
  const isToday = toPlainDate(date).equals(useToday());
  return (
    <>
      <Text
        numberOfLines={1}
        className={mergeClasses(
          'text-sm text-typography-600',
          isToday && 'font-semibold text-primary-700',
          isNarrow && 'text-xs',
        )}
      >
        {dayFormatter.format(date)}
      </Text>
      <DayNumber date={date} isToday={isToday} isPicked={isPicked} />
    </>
  );
}

/** The header of a column's day. `isPicked` highlights it. */
export function WeekViewHeaderRowCell({ column, cellWidth, isPicked }: CellProps & { isPicked?: boolean }) {
  const { numColumns, dateForColumn } = useDayAxis();
  const date = dateForColumn(column);
  const day = { date, isPicked };
  // This follows the axis and not the width. `NARROW` matters only with several columns: a width
  // of 55 gets the small name, 56 the usual one.
  const isAlone = numColumns === 1;
  return (
    <DefaultHeaderRowCell
      cellWidth={cellWidth}
      testID={`day-header-c${column}`}
      className={isAlone ? 'flex-row gap-2' : undefined}
    >
      {isAlone ? <DayWithMonth {...day} /> : <NamedDay {...day} isNarrow={cellWidth < NARROW} />}
    </DefaultHeaderRowCell>
  );
}
