import { View } from 'react-native';
import { shortenMonths } from '#/library/locale/createLocaleFormatters';
import { useLocale } from '#/library/locale/LocaleProvider';
import { formatTimeOfDayPartsCached } from '#/library/locale/timeOfDayTexts';
import { noonOf, type PlainDate, type PlainTime, Temporal } from '#/utils/plainDates';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';

/** Of a day that is further away, as a birth date, nobody asks which weekday it is. */
const DAYS_WITH_WEEKDAY = 366;

type Props = {
  date?: PlainDate | null;
  time?: PlainTime | null;
  isNarrow?: boolean;
};

/**
 * A day as people say it, with its year where that is another one, and a time of day. What stands first is the last to
 * be drawn and goes below the visible line where there is no room: a weekday is left out whole, and no number is cut.
 */
export function ChosenMoment({ date, time, isNarrow = false }: Props) {
  const { locale, dayFormatter, dayMonthFormatter, regularFormatter, clockFormatter } = useLocale();
  const isTouch = useIsTouch();
  const today = Temporal.Now.plainDateISO();
  const isThisYear = date?.year === today.year;
  const hasWeekday = date && Math.abs(today.until(date).days) <= DAYS_WITH_WEEKDAY;
  const dayText = date && (isThisYear ? dayMonthFormatter : regularFormatter).format(noonOf(date));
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
