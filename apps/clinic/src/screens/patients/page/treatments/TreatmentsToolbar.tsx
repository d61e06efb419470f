/*
 * Lays out the search field, the filter pills, the export menu and the add button above a
 * patient's treatments, followed by notes and the active filters in words. Searching and adding
 * are passed up to the parent, while the pills and the clearing of filters go through
 * usePatientTreatmentsFilters. The export maps the treatments already given to the toolbar instead
 * of querying them again, so it holds the rows of the list.
 */
import Plus from 'lucide-react-native/icons/plus';
import { useMemo } from 'react';
import { View } from 'react-native';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { ExportMenuButton } from '#/components/export/ExportMenuButton';
import { FilterWords } from '#/components/lists/FilterWords';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { RefusedOnceNotice } from '#/components/permissions/refusedOnce';
import { useIsAtLeast, useIsTouch } from '#/components/viewport';
import { useLocale } from '#/library/locale/LocaleProvider';
import { readPatientName } from '#/records/patients/filters/patientNamesQueries';
import { PatientTabToolbar } from '#/records/patients/PatientTabToolbar';
import { OnlyOwnNote } from '#/records/team/OnlyOwnNote';
import { usePartRemark } from '#/records/team/usePartRemark';
import type { PatientTreatmentRow } from '#/records/treatments/list/patientTreatmentRow';
import type { PatientTreatmentsFilters } from '#/records/treatments/list/patientTreatmentsFilters';
import { ADD_TREATMENT_LABEL, ADD_TREATMENTS } from '#/records/treatments/treatmentAbilities';
import { PatientTreatmentsPills } from './filters/PatientTreatmentsPills';
import { usePatientTreatmentsFilters } from './filters/usePatientTreatmentsFilters';
import { patientTreatmentsExportConfig, patientTreatmentsExportFilters } from './patientTreatmentsExport';

type Props = {
  patientId: string;
  /**
   * Kept apart from the filters: the export gets both, while the words below the toolbar get the
   * filters with their search set to null and so don't repeat the text.
   */
  searchText: string;
  onSearch: (text: string) => void;
  /** The shown treatments, and the filters by which they were found. */
  treatments: readonly PatientTreatmentRow[];
  filters: PatientTreatmentsFilters;
  onAdd: () => void;
};

/** Searches, filters and exports a patient's treatments, and adds one. */
export function TreatmentsToolbar({ patientId, searchText, onSearch, treatments, filters, onAdd }: Props) {
  const isOneLine = useIsAtLeast('xl');
  // On touch screens the add button is left out here; TreatmentsFab offers it there, under the
  // same test ID.
  const isTouch = useIsTouch();
  const { locale } = useLocale();
  const { clearFilters } = usePatientTreatmentsFilters();
  const remarks = usePartRemark('treatments');
  // One config serves both the export menu and the words of the filters, which take their
  // describers from it. It is built again only when the locale changes.
  const config = useMemo(() => patientTreatmentsExportConfig(locale), [locale]);
  // The element is created once and placed in one of two spots: inside the toolbar from the xl
  // width on, where it takes the remaining width, or in a row of its own below. The class differs
  // because the separate row needs its own edge padding.
  const pills = <PatientTreatmentsPills patientId={patientId} className={isOneLine ? 'py-px' : 'px-edge pt-0'} />;
  return (
    <>
      <PatientTabToolbar
        search={{
          value: searchText,
          onChangeText: onSearch,
          label: 'بحث في المعالجات',
          testID: 'patient-treatments-search',
        }}
      >
        {isOneLine && <View className="min-w-0 flex-1">{pills}</View>}
        <ExportMenuButton
          config={config}
          filters={patientTreatmentsExportFilters(filters, searchText)}
          fetchRows={async (toItem) => treatments.map(toItem)}
          whose={readPatientName(patientId)}
          remarks={remarks}
          isEmpty={treatments.length === 0}
        />
        {!isTouch && (
          <ProtectedButton ability={ADD_TREATMENTS} size="sm" onPress={onAdd} testID="add-treatment-button">
            <ButtonIcon as={Plus} />
            <ButtonText>{ADD_TREATMENT_LABEL}</ButtonText>
          </ProtectedButton>
        )}
      </PatientTabToolbar>
      {!isOneLine && pills}
      <OnlyOwnNote work="treatments" />
      <RefusedOnceNotice />
      <FilterWords describers={config.filterDescribers} filters={{ ...filters, search: null }} onClear={clearFilters} />
    </>
  );
}
