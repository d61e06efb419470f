import { FilterWords } from '#/components/lists/FilterWords';
import type { PatientFilters } from '#/records/patients/list/patientFilters';
import { patientsExportConfig } from './patientsExportConfig';

type Props = { filters: PatientFilters; onClear: () => void };

/** A part of its own: the list opens without the words of its filters. */
export default function PatientFilterWords(props: Props) {
  return <FilterWords describers={patientsExportConfig.filterDescribers} {...props} />;
}
