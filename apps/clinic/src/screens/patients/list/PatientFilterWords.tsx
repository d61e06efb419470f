import { FilterWords } from '#/components/lists/FilterWords';
import type { DescribeFilter } from '#/library/export/ExportConfig';
import { useLocale } from '#/library/locale/LocaleProvider';
import { withLocalDigits } from '#/library/locale/withLocalDigits';
import type { PatientFilters } from '#/records/patients/list/patientFilters';
import { FLAG_CHOICES } from '../filters/filterChoices';
import { patientsExportConfig } from './patientsExportConfig';

type Props = { filters: PatientFilters; onClear: () => void };

const inFiles = patientsExportConfig.filterDescribers;
const flags = Object.fromEntries(FLAG_CHOICES.map(({ key, label }) => [key, () => label]));

/**
 * Names the chosen filters as their buttons do: the describers of files have other words and digits. Loaded lazily,
 * since the list can open without it.
 */
export default function PatientFilterWords(props: Props) {
  const { numberFormatter } = useLocale();
  const inLocalDigits =
    <Value,>(describe: DescribeFilter<Value> | null): DescribeFilter<Value> =>
    async (...filter) =>
      withLocalDigits((await describe?.(...filter)) ?? '', numberFormatter);
  const ages = { ageRange: inLocalDigits(inFiles.ageRange), ageBands: inLocalDigits(inFiles.ageBands) };
  return <FilterWords describers={{ ...inFiles, ...flags, ...ages }} {...props} />;
}
