/*
 * Gives the Arabic name of a gender code, and returns an unknown code unchanged.
 */
import type { PatientGender } from './list/patientFilters';

const GENDER_NAMES: Readonly<Record<PatientGender, string>> = { m: 'ذكر', f: 'أنثى', unset: 'غير محدد' };

export const nameGender = (gender: string) => GENDER_NAMES[gender as PatientGender] ?? gender;
