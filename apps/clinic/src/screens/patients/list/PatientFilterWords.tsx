import { FilterWords } from '#/components/lists/FilterWords';
import type { PatientFilters } from '#/records/patients/list/patientFilters';
import { FLAG_CHOICES } from '../filters/filterChoices';
import { patientsExportConfig } from './patientsExportConfig';

type Props = { filters: PatientFilters; onClear: () => void };

const inFiles = patientsExportConfig.filterDescribers;
const flags = Object.fromEntries(FLAG_CHOICES.map(({ key, label }) => [key, () => label]));

/**
 * Names the chosen filters as their buttons do: the describers of files have other words. Loaded lazily, since the list
 * can open without it.
 */
export default function PatientFilterWords(props: Props) {
  return <FilterWords describers={{ ...inFiles, ...flags }} {...props} />;
}
