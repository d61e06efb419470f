import { COUNTRY_PRESETS, type CountryPreset, presetFor } from '@quorvelane/domain/countryPresets';
import type { ClinicPreset } from '#/records/schedules/week/scheduleWeek';

/** When clinics of a country usually work; as in Syria where that is unknown. */
export const hoursPresetFor = (country?: string | null): ClinicPreset => {
  const { workingDays, shifts } = presetFor(country) ?? (COUNTRY_PRESETS.SY as CountryPreset);
  return { workingDays, shifts };
};
