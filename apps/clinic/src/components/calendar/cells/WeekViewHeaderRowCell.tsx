import { View } from 'react-native';
import { useToday } from '#/components/dates/useToday';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { toPlainDate } from '#/utils/plainDates';
import { useDayAxis } from '../calendarContext';
import type { CellProps } from '../weekView.types';
import { DefaultHeaderRowCell } from './DefaultHeaderRowCell';

type DayProps = { date: Date; isToday: boolean; isPicked?: boolean };

function DayNumber({ date, isToday, isPicked }: DayProps) {
  const { dateFormatter } = useLocale();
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

/** Where one day has all the width: with its month, which nothing else would say. */
function DayWithMonth({ date, isToday, isPicked }: DayProps) {
  const { dayFormatter, monthYearFormatter } = useLocale();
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

/** A phone's week has no room for names of the usual size. */
const NARROW = 56;

/** The day of a column. Whoever points a day out for a moment says so with `isPicked`. */
export function WeekViewHeaderRowCell({ column, cellWidth, isPicked }: CellProps & { isPicked?: boolean }) {
  const { dayFormatter } = useLocale();
  const { numColumns, dateForColumn } = useDayAxis();
  const date = dateForColumn(column);
  const isToday = toPlainDate(date).equals(useToday());
  const day = { date, isToday, isPicked };
  const testID = `day-header-c${column}`;
  if (numColumns === 1)
    return (
      <DefaultHeaderRowCell cellWidth={cellWidth} testID={testID} className="flex-row gap-2">
        <DayWithMonth {...day} />
      </DefaultHeaderRowCell>
    );
  return (
    <DefaultHeaderRowCell cellWidth={cellWidth} testID={testID}>
      <Text
        numberOfLines={1}
        className={mergeClasses(
          'text-sm text-typography-600',
          isToday && 'font-semibold text-primary-700',
          cellWidth < NARROW && 'text-xs',
        )}
      >
        {dayFormatter.format(date)}
      </Text>
      <DayNumber {...day} />
    </DefaultHeaderRowCell>
  );
}
