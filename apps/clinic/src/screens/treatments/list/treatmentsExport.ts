/*
 * Defines the export of the treatments list: its columns, and for each filter a describer that
 * turns the chosen values into a line of the summary. The search text is added to the filters
 * first, so that it is described in the same way as they are. Describers that other exports of
 * treatments can share come from `treatmentFilterDescribers`, while those for teeth and patient
 * labels query the database here.
 */
import type { ExportConfig } from '#/library/export/ExportConfig';
import { PATIENT_NAME_COLUMN } from '#/records/patients/namesakes/patientNameInFile';
import { createBuildToothNumberingSystemQuery, toothNumberingSystemOf } from '#/records/teeth/toothNumberingSystem';
import { formatToothIds } from '#/records/teeth/toothNumbers';
import type { ClinicTreatmentRow } from '#/records/treatments/list/clinicTreatmentRow';
import {
  lineOf,
  patientsLine,
  searchForExport,
  TREATMENT_EXPORT_COLUMNS,
  treatmentFilterDescribers,
} from '#/records/treatments/list/treatmentExport';
import type { TreatmentsFilters } from '#/records/treatments/list/treatmentsFilters';

/**
 * Used for the normal line and for the one without a name, so that both begin alike.
 */
const DOCTOR = 'الطبيب المعالج';

type ExportFilters = TreatmentsFilters & { search: string | null };

export const treatmentsExportFilters = (filters: TreatmentsFilters, searchText: string): ExportFilters => ({
  ...filters,
  search: searchForExport(searchText),
});

export const treatmentsExportConfig = (locale: string): ExportConfig<ClinicTreatmentRow, ExportFilters> => {
  // The locale is bound here, once for all the shared describers.
  const { statuses, services, startDate, endDate, doctors, labels, search } = treatmentFilterDescribers(locale);
  return {
    title: 'المعالجات',
    filename: 'treatments',
    columns: {
      patient_name: PATIENT_NAME_COLUMN,
      ...TREATMENT_EXPORT_COLUMNS,
    },
    filterDescribers: {
      patientProfileIds: patientsLine('المريض'),
      // Mentioned even if the doctor's name is unknown: a list of one doctor must not pass for everybody's.
      assignedDoctorIds: async (...chosen) => (await doctors(DOCTOR)(...chosen)) ?? `${DOCTOR}: `,
      treatmentTypeIds: services,
      involvedTeeth: async (teeth, db, organizationId) => {
        // `stored` is undefined if the query finds no row, and `toothNumberingSystemOf` is given
        // that as it is.
        const [stored] = await createBuildToothNumberingSystemQuery(organizationId)(db).execute();
        // The same teeth read differently by clinic: `Tooth36` is written as 19 under the `uns`
        // preference.
        return `الأسنان: ${formatToothIds({
          value: teeth,
          numberingSystem: toothNumberingSystemOf(stored),
          numberFormatter: new Intl.NumberFormat(locale),
          listFormatter: new Intl.ListFormat(locale, { type: 'conjunction' }),
        })}`;
      },
      treatmentLabelIds: labels,
      patientLabelIds: async (ids, db) => {
        // Ids without a row drop out, and the labels come in the order of the query's result, not
        // in that of `ids`.
        const chosen = await db.selectFrom('patient_profile_labels').where('id', 'in', ids).select('label').execute();
        return lineOf(
          'وسوم المريض',
          chosen.map(({ label }) => label),
        );
      },
      treatmentStatuses: statuses,
      startDate,
      endDate,
      search,
    },
  };
};
