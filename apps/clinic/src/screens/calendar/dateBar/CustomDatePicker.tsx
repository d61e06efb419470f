/*
 * Draws the calendar's date bar: steps back and forward, a jump to the current day or week, a date
 * picker and a heading with the shown period. A mobile viewport with one column gets the phone
 * bar; every other combination, such as a mobile viewport with three columns, gets the wide one.
 * Neither bar stores the shown date: they read it from the props and report each wish through
 * callbacks, so the bar changes when new dates are passed in.
 */
import { endOfDay } from 'date-fns';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { useToday } from '#/components/dates/useToday';
import { quickActionPillTriggerClassName } from '#/components/pills/pillLook';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import { formatRangeSafe } from '#/library/locale/formatRangeSafe';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { needsYear } from '#/utils/needsYear';
import { plainDateToDate } from '#/utils/plainDates';
import { CustomDatePickerMobile } from './CustomDatePickerMobile';
import type { DateBarProps } from './DateBarProps';
import { DateSegment } from './DateSegment';

/** The calendar's navigation through time, and the shown month or day. */
export const CustomDatePicker = ({ children, ...bar }: DateBarProps) => (
  <>
    {useIsMobile() && bar.numColumns === 1 ? <CustomDatePickerMobile {...bar} /> : <WideDateBar {...bar} />}
    {/* Outside of both bars: the menu that chooses the number of days must stay mounted when that swaps them. */}
    {children}
  </>
);

function WideDateBar({ numColumns, startDate, endDate, isWeekWindow, isNarrow, ...bar }: DateBarProps) {
  // Still needed here, since a mobile viewport with several columns uses this bar too; its heading
  // then shrinks to the smallest text.
  const isMobile = useIsMobile();
  const { monthYearFormatter, fullDateFormatter, chipDateFormatterOf } = useLocale();
  const today = plainDateToDate(useToday());
  // The last day counts in full: endOfDay moves the limit to 23:59:59.999, so a range whose
  // endDate is midnight of the 14th still contains any time on the 14th.
  const showsToday = startDate <= today && today <= endOfDay(endDate);
  // Read for a single column only; several columns show a range of months instead. In a narrow bar
  // the year appears just when needsYear asks for it.
  const dayFormatter = isNarrow ? chipDateFormatterOf({ withYear: needsYear(startDate, today) }) : fullDateFormatter;
  // The const assertion keeps the literal types, which would otherwise widen to string when spread
  // into the buttons.
  const look = { variant: 'outline', action: 'secondary', size: 'sm' } as const;
  return (
    <>
      <View className="flex-row">
        <Button {...look} part="first" aria-label="السابق" className="px-2.5" onPress={bar.previous}>
          <ButtonIcon as={ChevronRight} />
        </Button>
        <Button
          {...look}
          part="middle"
          className={quickActionPillTriggerClassName(showsToday)}
          onPress={bar.current}
          testID="calendar-today"
        >
          <ButtonText className={mergeClasses(showsToday && 'text-primary-800')}>
            {isWeekWindow ? 'هذا الأسبوع' : 'اليوم'}
          </ButtonText>
        </Button>
        <DateSegment
          startDate={startDate}
          onPick={bar.goToDate}
          isDateUnavailable={bar.isDateUnavailable}
          showsToday={showsToday}
        />
        <Button {...look} part="last" aria-label="التالي" className="px-2.5" onPress={bar.next}>
          <ButtonIcon as={ChevronLeft} />
        </Button>
      </View>
      <Text
        role="heading"
        aria-level={2}
        numberOfLines={2}
        className={mergeClasses('min-w-0 shrink font-semibold', isMobile ? 'text-xs' : 'text-xl')}
        testID="calendar-range"
      >
        {numColumns === 1 ? dayFormatter.format(startDate) : formatRangeSafe(monthYearFormatter, startDate, endDate)}
      </Text>
      <View className="grow" />
    </>
  );
}
