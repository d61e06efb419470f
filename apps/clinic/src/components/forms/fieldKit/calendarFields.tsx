import { DatePicker, TimePicker } from '#/components/dates/calendarPickers';
import {
  type CalendarDate,
  type CalendarDateTime,
  type ClockTime,
  calendarDateTimeToPlainDateTime,
  calendarDateToPlainDate,
  plainDateTimeToCalendarDateTime,
  plainDateToCalendarDate,
} from '#/components/dates/calendarValues';
import { dateAtCurrentLocalTimeToPlainDate, isoToPlainDateTime, plainDateTimeToISO } from '#/utils/plainDates';
import { BoundPicker, type DateFieldProps } from './dateFields';

/** All fields here take the props of `TimePicker`. `DatePicker` has a `mode` besides, which its fields choose. */
type CalendarFieldProps<Values, Stored, Value> = DateFieldProps<Values, typeof TimePicker, Stored, Value>;

/** A date with its time of day; the form holds the instant. */
export const DatePickerField = <Values,>(props: CalendarFieldProps<Values, string, CalendarDateTime>) => (
  <BoundPicker<Values, string, CalendarDateTime>
    picker={DatePicker}
    format={(instant) => {
      const dateTime = isoToPlainDateTime(instant);
      return dateTime && plainDateTimeToCalendarDateTime(dateTime);
    }}
    parse={(value) => value && plainDateTimeToISO(calendarDateTimeToPlainDateTime(value))}
    {...props}
  />
);

/** A date alone; the form holds the instant at which its day begins here. */
export const DateOnlyPickerField = <Values,>(props: CalendarFieldProps<Values, string, CalendarDate>) => (
  <BoundPicker<Values, string, CalendarDate>
    picker={DatePicker}
    format={(instant) => {
      const date = dateAtCurrentLocalTimeToPlainDate(instant);
      return date && plainDateToCalendarDate(date);
    }}
    parse={(value) => value && plainDateTimeToISO(calendarDateToPlainDate(value).toPlainDateTime())}
    {...props}
    {...{ mode: 'date' }}
  />
);

/** A time of day, which the form holds as its picker gives it. */
export const TimePickerField = <Values,>(props: CalendarFieldProps<Values, ClockTime, ClockTime>) => (
  <BoundPicker<Values, ClockTime, ClockTime>
    picker={TimePicker}
    format={(value) => value ?? null}
    parse={(value) => value}
    {...props}
  />
);
