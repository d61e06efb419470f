import { View } from 'react-native';
import { shortenMonths } from '#/library/locale/createLocaleFormatters';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatTimeOfDayPartsCached } from '#/library/locale/timeOfDayTexts';
import { needsYear } from '#/utils/needsYear';
import { noonOf, type PlainDate, type PlainTime, Temporal } from '#/utils/plainDates';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';

/** Dates further away than this, such as birth dates, are shown without their weekday. */
const DAYS_WITH_WEEKDAY = 366;

type Props = {
  date?: PlainDate | null;
  time?: PlainTime | null;
  isNarrow?: boolean;
};

/**
 * A date, with its year unless it is near, and a time of day. The row is drawn in reverse, so that the
 * weekday, which is read first, wraps first: without room it disappears below the visible line, and no number is cut.
 */
export function ChosenMoment({ date, time, isNarrow = false }: Props) {
  const { locale, dayFormatter, dayMonthFormatter, regularFormatter, clockFormatter } = useLocale();
  const isTouch = useIsTouch();
  const today = Temporal.Now.plainDateISO();
  const hasWeekday = date && Math.abs(today.until(date).days) <= DAYS_WITH_WEEKDAY;
  const dayText =
    date && (needsYear(noonOf(date), noonOf(today)) ? regularFormatter : dayMonthFormatter).format(noonOf(date));
  return (
    <View className="h-full flex-row-reverse flex-wrap content-start justify-end gap-x-1 overflow-hidden">
      <View className="h-full flex-row items-center gap-x-2">
        {dayText && <Text>{isNarrow || isTouch || time ? shortenMonths(dayText, locale) : dayText}</Text>}
        {time && (
          <Text>
            {formatTimeOfDayPartsCached(clockFormatter, time.hour * 60 + time.minute).map(({ type, value }) =>
              type === 'dayPeriod' ? (
                <Text key={type} className="text-typography-500">
                  {value}
                </Text>
              ) : (
                value
              ),
            )}
          </Text>
        )}
      </View>
      {hasWeekday && (
        <View className="h-full justify-center">
          <Text>{dayFormatter.format(noonOf(date))}</Text>
        </View>
      )}
    </View>
  );
}
