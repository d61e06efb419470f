/*
 * Describes how a lab's work is written to an exported file: its columns, and the wording of the
 * filters that were in force. labWorkItemsExportFilters joins the page's state with the search
 * text, and each entry of filterDescribers turns one key of that object into text. The columns
 * read rows of the same type as the list on the screen, so amounts paid and remaining come ready
 * from the query.
 */
import type { ExportConfig } from '#/library/export/ExportConfig';
import { labWorkStatusText } from '#/records/labs/labWorkStatus';
import { PATIENT_NAME_COLUMN } from '#/records/patients/namesakes/patientNameInFile';
import { searchForExport, treatmentFilterDescribers } from '#/records/treatments/list/treatmentExport';
import {
  describeCurrency,
  describeDayRange,
  describeDoctors,
  describeLabPaymentStatuses,
  describeLabWorkStatuses,
  describePatients,
  describeServices,
} from '#/screens/transactions/accounts/export/accountFilterDescribers';
import type { LabPageState, TRANSACTIONS_TAB_FILTER_KEYS } from '../labPage';
import type { LabWorkItem } from './createBuildLabWorkItemsQuery';

/**
 * Leaves out the keys of the payments tab, which have no describer here. This narrows the type
 * only: the spread below still copies whatever the state holds.
 */
type ExportFilters = Omit<LabPageState, (typeof TRANSACTIONS_TAB_FILTER_KEYS)[number]> & { search: string | null };

export const labWorkItemsExportFilters = (state: LabPageState, searchText: string): ExportFilters => ({
  ...state,
  search: searchForExport(searchText),
});

/**
 * Shared by the column and the two day filters, so the described range names the column it applies
 * to.
 */
const CREATED_AT = 'تاريخ الإنشاء';

export const labWorkItemsExportConfig = (locale: string): ExportConfig<LabWorkItem, ExportFilters> => ({
  title: 'الأعمال المخبرية',
  filename: 'lab-work-items',
  columns: {
    name: { header: 'العمل المخبري', accessor: ({ name }) => name ?? '', width: 20 },
    patient_name: PATIENT_NAME_COLUMN,
    treatment_type_name: { header: 'المعالجة', accessor: (row) => row.treatment_type_name ?? '', width: 20 },
    created_at: { header: CREATED_AT, type: 'date', accessor: ({ created_at }) => created_at, width: 12 },
    status: {
      header: 'الحالة',
      // A null status is passed on as null and never reaches labWorkStatusText.
      accessor: ({ status }) => status && labWorkStatusText(status),
      width: 18,
    },
    amount: { header: 'التكلفة', type: 'currency', accessor: ({ amount }) => amount, width: 12 },
    currency: { header: 'العملة', type: 'currencyName', accessor: ({ currency }) => currency ?? '', width: 8 },
    paid: { header: 'المدفوع', type: 'currency', accessor: ({ paid }) => paid, width: 12 },
    remaining: { header: 'المتبقي', type: 'currency', accessor: ({ remaining }) => remaining, width: 12 },
    notes: { header: 'ملاحظات', accessor: ({ notes }) => notes ?? '', width: 30 },
  },
  filterDescribers: {
    wPatients: describePatients,
    wServices: describeServices,
    wDoctors: describeDoctors,
    wStatus: describeLabWorkStatuses,
    wPay: describeLabPaymentStatuses,
    // Each end of the range is its own filter, so the other end is given as null; a range with
    // both ends is described in two parts.
    wFrom: (day) => describeDayRange(CREATED_AT, day, null, locale),
    wTo: (day) => describeDayRange(CREATED_AT, null, day, locale),
    wCur: describeCurrency,
    search: treatmentFilterDescribers(locale).search,
  },
});
