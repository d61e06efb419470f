/*
 * Runs `validateAppointment` on a table of form values and compares the whole result, so an extra
 * error fails a case just as a missing one does.
 */
import { expect, it } from 'vitest';
import { Temporal } from '#/utils/plainDates';
import { TOO_LONG_ERROR } from '../longestTimes';
import {
  DATE_REQUIRED_ERROR,
  DURATION_ERROR,
  MINUTES_ERROR,
  TIME_REQUIRED_ERROR,
  validateAppointment,
} from './validateAppointment';

/**
 * A complete start for the cases about the duration, which the validator doesn't look at before
 * both parts are there.
 */
const start = {
  starts_at_date: Temporal.PlainDate.from('2026-12-24'),
  starts_at_time: Temporal.PlainTime.from('10:30'),
};

// In the first case, 75 minutes go unreported because the start is missing. The cases with 24
// hours show that the limit is inclusive.
it.each([
  [{ duration_minutes: 75 }, { starts_at_date: DATE_REQUIRED_ERROR, starts_at_time: TIME_REQUIRED_ERROR }],
  [{ ...start, starts_at_time: null, duration_hours: 0 }, { starts_at_time: TIME_REQUIRED_ERROR }],
  [{ ...start, duration_hours: 1, duration_minutes: 75 }, { duration_minutes: MINUTES_ERROR }],
  [{ ...start, duration_hours: null, duration_minutes: 0 }, { duration_hours: DURATION_ERROR }],
  [{ ...start, duration_hours: 24, duration_minutes: 1 }, { duration_hours: TOO_LONG_ERROR }],
  [{ ...start, duration_hours: 24, duration_minutes: 0 }, {}],
  [{ ...start, duration_hours: null, duration_minutes: 30 }, {}],
  [{ ...start, duration_hours: 1, duration_minutes: null }, {}],
])('finds in %j these errors: %j', (values, errors) => {
  expect(validateAppointment(values)).toEqual(errors);
});
