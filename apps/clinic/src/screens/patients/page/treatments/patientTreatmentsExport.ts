/*
 * Describes the export of a patient's treatments: its title, file name, columns and the wording of
 * each filter. The list's filters and search text are first joined into one object, whose fields
 * the describers then turn into summary lines.
 */
import type { ExportConfig } from '#/library/export/ExportConfig';
import { TREATMENT_PAYMENT_STATUS_LABELS } from '#/records/treatments/filters/treatmentPaymentStatus';
import type { PatientTreatmentRow } from '#/records/treatments/list/patientTreatmentRow';
import type { PatientTreatmentsFilters } from '#/records/treatments/list/patientTreatmentsFilters';
import {
  lineOf,
  searchForExport,
  TREATMENT_EXPORT_COLUMNS,
  treatmentFilterDescribers,
} from '#/records/treatments/list/treatmentExport';

/**
 * The search is treated as one more filter, so it gets its summary line from a describer like the
 * rest.
 */
type ExportFilters = PatientTreatmentsFilters & { search: string | null };

export const patientTreatmentsExportFilters = (
  filters: PatientTreatmentsFilters,
  searchText: string,
): ExportFilters => ({ ...filters, search: searchForExport(searchText) });

export const patientTreatmentsExportConfig = (locale: string): ExportConfig<PatientTreatmentRow, ExportFilters> => {
  const { statuses, services, startDate, endDate, doctors, labels, search } = treatmentFilterDescribers(locale);
  return {
    title: 'معالجات المريض',
    filename: 'patient-treatments',
    columns: TREATMENT_EXPORT_COLUMNS,
    filterDescribers: {
      statuses,
      treatmentTypeIds: services,
      startDate,
      endDate,
      // Written here because the shared describers taken above don't include payment statuses. For
      // ['partial'] the line reads 'حالة الدفع: مدفوعة جزئيًا'.
      paymentStatuses: (chosen) =>
        lineOf(
          'حالة الدفع',
          chosen.map((status) => TREATMENT_PAYMENT_STATUS_LABELS[status]),
        ),
      doctorIds: doctors('الطبيب'),
      labelIds: labels,
      search,
    },
  };
};
