/*
 * Wraps the three `Temporal` pickers for callers that keep dates and times as plain records.
 * `mode` selects the picker, and `convert` translates the value on its way in and each change on
 * its way out. Without a mode, date and time are picked together.
 */
import type { ComponentProps } from 'react';
import { useLocale } from '#/library/locale/LocaleProvider';
import { momentOf } from '#/utils/plainDates';
import {
  type CalendarDate,
  type CalendarDateTime,
  type ClockTime,
  calendarDateTimeToPlainDateTime,
  calendarDateToPlainDate,
  plainDateTimeToCalendarDateTime,
  plainDateToCalendarDate,
  plainTimeToTime,
  timeToPlainTime,
} from './calendarValues';
import { dateTimePickerFormattersOf } from './dateTimePickerFormatters';
import { PlainDatePicker, PlainDateTimePicker, PlainTimePicker } from './pickers';

/**
 * Nothing chosen may come in as null or undefined, but is always reported as null.
 */
type Bound<Value> = { value: Value | null | undefined; onChange: (value: Value | null) => void };
/**
 * Leaves out what this wrapper sets itself or does not offer, so callers cannot pass it.
 */
type Shared = Omit<
  ComponentProps<typeof PlainDateTimePicker>,
  'value' | 'onChange' | 'renderTrigger' | 'formatValue' | 'placeholder'
>;
/**
 * `mode` ties the type of the value to the picker, so each branch below passes `convert` a record
 * of the matching kind.
 */
type Props = Shared &
  (
    | ({ mode: 'date' } & Bound<CalendarDate>)
    | ({ mode: 'time' } & Bound<ClockTime>)
    | ({ mode?: undefined } & Bound<CalendarDateTime>)
  );

const PLACEHOLDER = 'اختر التاريخ';

/**
 * The result must be spread after the props: it replaces their `value` and `onChange`, and in the
 * other order the picker would get the raw record.
 */
const convert = <Value, Plain>(
  { value, onChange }: Bound<Value>,
  toPlain: (value: Value) => Plain,
  fromPlain: (plain: Plain) => Value,
) => ({
  placeholder: PLACEHOLDER,
  value: value ? toPlain(value) : null,
  // Null goes through without conversion, so clearing a picker reaches the caller as null.
  onChange: (plain: Plain | null) => onChange(plain && fromPlain(plain)),
});

/** `PlainDatePicker` and its siblings for values that are plain records, not `Temporal` objects. */
export function BaseDateTimePicker(props: Props) {
  const { locale, timeZone } = useLocale();
  const { displayDateFormatter } = dateTimePickerFormattersOf(locale, timeZone);
  if (props.mode === 'date') {
    return <PlainDatePicker {...props} {...convert(props, calendarDateToPlainDate, plainDateToCalendarDate)} />;
  }
  if (props.mode === 'time') {
    return <PlainTimePicker {...props} {...convert(props, timeToPlainTime, plainTimeToTime)} />;
  }
  // Only this picker gets its own `formatValue`; it turns the value into a moment, which the
  // display formatter can take.
  return (
    <PlainDateTimePicker
      {...props}
      {...convert(props, calendarDateTimeToPlainDateTime, plainDateTimeToCalendarDateTime)}
      formatValue={(value) => displayDateFormatter.format(momentOf(value))}
    />
  );
}

/**
 * A date with its time of day, or with `mode="date"` a date alone.
 *
 *     <DatePicker label="موعد" value={{ year: 2026, month: 12, day: 22, hour: 15, minute: 30 }} onChange={setStart} />
 */
export const DatePicker = BaseDateTimePicker;

/**
 * `mode` stands after the props, so it stays 'time' whatever is spread before it.
 */
export const TimePicker = (props: Shared & Bound<ClockTime>) => <BaseDateTimePicker {...props} mode="time" />;
