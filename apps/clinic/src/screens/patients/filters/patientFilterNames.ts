/*
 * Gives the Arabic names of genders and age bands, the latter with their years.
 */
import { AGE_PRESET_RANGES, type AgeBand, type PatientGender } from '../../../records/patients/list/patientFilters';

const GENDER_NAMES: Readonly<Record<PatientGender, string>> = { m: 'ذكر', f: 'أنثى', unset: 'غير محدد' };
/**
 * Accepts any string: one that the table lacks comes back unchanged.
 */
export const nameGender = (gender: string) => GENDER_NAMES[gender as PatientGender] ?? gender;

const AGE_BAND_NAMES: Readonly<Record<AgeBand, string>> = {
  children: 'أطفال',
  teens: 'مراهقون',
  adults: 'بالغون',
  seniors: 'كبار السن',
};
export const nameAgeBand = (band: AgeBand) => {
  // Without a `max`, the label names the age just below `min`.
  const { min, max } = AGE_PRESET_RANGES[band];
  return `${AGE_BAND_NAMES[band]} (${max === null ? `فوق ${min - 1}` : `${min}-${max}`})`;
};
