/*
 * Checks that the hours proposed for a country survive the conversion to schedule form values as a
 * usable week.
 */
import { COUNTRY_PRESETS } from '@quorvelane/domain/countryPresets';
import { expect, it } from 'vitest';
import { presetScheduleFormValues } from '#/records/schedules/week/scheduleWeek';
import { hoursPresetFor } from './hoursPresetFor';

it('proposes hours that the schedule editor can read, in every country', () => {
  for (const country of [...Object.keys(COUNTRY_PRESETS), 'DE', null]) {
    const { days } = presetScheduleFormValues(hoursPresetFor(country));
    expect(days.filter(({ status }) => status === 'open').length).toBeGreaterThanOrEqual(5);
    // This compares text, so it orders times rightly only if hours have two digits: '9:00' >
    // '17:00' is true as text.
    for (const { start, end } of days.flatMap(({ segments }) => segments)) expect(`${end}` > `${start}`).toBe(true);
  }
  expect(hoursPresetFor('DE')).toEqual(hoursPresetFor('SY'));
  expect(hoursPresetFor('AE')).not.toEqual(hoursPresetFor('SY'));
});
