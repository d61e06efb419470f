/*
 * Draws the phone's date bar: a trigger with the day's number, weekday, month and year that opens
 * a date picker, and two arrows at the other end of the row. The shown day comes from startDate
 * alone. A picked date is converted from a plain date back to a Date for goToDate, while an
 * emptied choice is ignored, so the calendar stays where it is.
 */
import { useValue } from '@legendapp/state/react';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { Pressable, View } from 'react-native';
import { Button, ButtonIcon } from '#/components/Button';
import { PlainDatePicker } from '#/components/dates/pickers';
import { useToday } from '#/components/dates/useToday';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useWeekStartsOn } from '#/library/locale/useWeekStartsOn';
import { textScalar$ } from '#/library/theme/scaling';
import { lineHeightOf } from '#/library/theme/textExtent';
import { mergeClasses } from '#/utils/mergeClasses';
import { plainDateToDate, toPlainDate } from '#/utils/plainDates';
import type { DateBarProps } from './DateBarProps';

/** The calendar's navigation on a phone that shows one day. */
export function CustomDatePickerMobile({ startDate, ...bar }: DateBarProps) {
  const { dateFormatter, dayFormatter, monthYearFormatter } = useLocale();
  // Drops the separators between the parts, so that month and year become texts of their own that
  // can wrap apart. A month, a space and a year leave two entries, and the gap of the row replaces
  // the space. Each entry's type later serves as its React key.
  const monthAndYear = monthYearFormatter.formatToParts(startDate).filter(({ type }) => type !== 'literal');
  // The height of one line at the user's text scale; useValue subscribes, so a changed scale
  // renders this anew. The box below is exactly this high, plus its padding. A year that wraps
  // starts a gap of 2 units further down, beyond the 1 unit of bottom padding, and is therefore
  // clipped as a whole. A fixed height would cut letters at larger scales or let the second line
  // show.
  const lineHeight = lineHeightOf('xs', useValue(textScalar$));
  const weekStartsOn = useWeekStartsOn();
  // A plain date has no time of day, so the comparison below is between calendar days: a startDate
  // at midnight and one at noon both count as today.
  const value = toPlainDate(startDate);
  const isToday = value.equals(useToday());
  // Shared by the two arrows, which adjoin as first and last part, with no middle one between them
  // as in the wide bar.
  const look = { variant: 'outline', action: 'secondary', size: 'sm' } as const;
  return (
    <>
      <PlainDatePicker
        value={value}
        tense="near"
        weekStartsOn={weekStartsOn}
        isDateUnavailable={bar.isDateUnavailable}
        onChange={(date) => date && bar.goToDate(plainDateToDate(date))}
        renderTrigger={({ ref, onPress, isOpen }) => (
          <Pressable
            ref={ref}
            onPress={onPress}
            role="button"
            className="min-h-11 min-w-0 shrink flex-row items-center gap-2 rounded-md active:bg-background-100"
            testID="calendar-date-picker-trigger"
          >
            <View
              className={mergeClasses(
                'size-8 items-center justify-center rounded-full',
                isToday ? 'bg-primary-600' : 'bg-background-100',
              )}
            >
              <Text className={mergeClasses('font-num text-sm', isToday && 'text-background-0')}>
                {dateFormatter.format(startDate)}
              </Text>
            </View>
            <View className="min-w-0 shrink">
              <Text
                numberOfLines={1}
                className={mergeClasses('font-semibold', isToday ? 'text-typography-950' : 'text-typography-800')}
              >
                {dayFormatter.format(startDate)}
              </Text>
              {/* One line, and padding for the dots of letters: without room, the year wraps out of sight. A part of it
                  would read as a day. */}
              <View
                className="-my-1 box-content flex-row flex-wrap gap-x-1 gap-y-2 overflow-hidden py-1"
                style={{ height: lineHeight }}
              >
                {monthAndYear.map(({ type, value }) => (
                  <Text key={type} className="text-typography-500 text-xs">
                    {value}
                  </Text>
                ))}
              </View>
            </View>
            <Icon as={isOpen ? ChevronUp : ChevronDown} className="size-4 text-typography-500" />
          </Pressable>
        )}
      />
      <View className="grow" />
      <View className="flex-row">
        <Button {...look} part="first" aria-label="السابق" className="px-2.5" onPress={bar.previous}>
          <ButtonIcon as={ChevronRight} />
        </Button>
        <Button {...look} part="last" aria-label="التالي" className="px-2.5" onPress={bar.next}>
          <ButtonIcon as={ChevronLeft} />
        </Button>
      </View>
    </>
  );
}
