import { COUNTRY_PRESETS, presetFor } from '@quorvelane/domain/countryPresets';
import type { ClinicPreset } from '../../../records/schedules/week/scheduleWeek';

/** Until a country says otherwise. */
const USUAL_HOURS: ClinicPreset = {
  workingDays: ['saturday', 'sunday', 'monday', 'tuesday', 'wednesday', 'thursday'],
  shifts: [{ start: '09:00', end: '17:00' }],
};

/** When clinics of a country usually work; where it is unknown, as in Syria. */
export const hoursPresetFor = (country?: string | null): ClinicPreset => {
  const { workingDays, shifts } = { ...USUAL_HOURS, ...(presetFor(country) ?? COUNTRY_PRESETS.SY) };
  return { workingDays, shifts };
};
