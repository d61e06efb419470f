import CalendarDays from 'lucide-react-native/icons/calendar-days';
import { useState } from 'react';
import { Button, ButtonIcon } from '#/components/Button';
import { PlainDatePicker } from '#/components/dates/pickers';
import { quickActionPillTriggerClassName } from '#/components/pills/pillLook';
import { useWeekStartsOn } from '#/library/locale/useWeekStartsOn';
import { mergeClasses } from '#/utils/mergeClasses';
import { type PlainDate, plainDateToDate, toPlainDate } from '#/utils/plainDates';

type Props = {
  startDate: Date;
  onPick: (date: Date) => void;
  isDateUnavailable?: (date: PlainDate) => boolean;
  showsToday: boolean;
};

/** A button that opens a date picker. It is highlighted while the "today" button beside it is not. */
export function DateSegment({ startDate, onPick, isDateUnavailable, showsToday }: Props) {
  const weekStartsOn = useWeekStartsOn();
  // As it was when the picker opened: each typed digit may turn the calendar, and the next one isn't read from there.
  const [view, setView] = useState(startDate);
  return (
    <PlainDatePicker
      value={null}
      tense="near"
      initialViewValue={toPlainDate(view)}
      isDateUnavailable={isDateUnavailable}
      weekStartsOn={weekStartsOn}
      onChange={(date) => date && onPick(plainDateToDate(date))}
      renderTrigger={({ ref, onPress }) => (
        <Button
          ref={ref}
          onPress={() => {
            setView(startDate);
            onPress();
          }}
          part="middle"
          variant="outline"
          action="secondary"
          size="sm"
          aria-label="اختيار التاريخ"
          className={mergeClasses(quickActionPillTriggerClassName(!showsToday), 'px-2.5')}
          testID="calendar-date-segment"
        >
          <ButtonIcon as={CalendarDays} />
        </Button>
      )}
    />
  );
}
