/*
 * Labels an age band in Arabic, followed by its years from the shared presets.
 */
import { AGE_PRESET_RANGES, type AgeBand } from '#/records/patients/list/patientFilters';

const AGE_BAND_NAMES: Readonly<Record<AgeBand, string>> = {
  children: 'أطفال',
  teens: 'مراهقون',
  adults: 'بالغون',
  seniors: 'كبار السن',
};

export const nameAgeBand = (band: AgeBand) => {
  // A null `max` means no upper limit: a `min` of 18 would read as above 17.
  const { min, max } = AGE_PRESET_RANGES[band];
  return `${AGE_BAND_NAMES[band]} (${max === null ? `فوق ${min - 1}` : `${min}-${max}`})`;
};
