/*
 * Describes how the list of a member's treatments becomes a file: its columns, and the text for
 * each filter that was set. The columns read the same rows as the list and take the share and the
 * remainder as the query calculated them, so the file agrees with the screen. The filters are
 * those of the page's address without the ones of the transactions tab, plus the search text.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import type { ExportConfig } from '#/library/export/ExportConfig';
import { effectiveExpenseShare, effectiveProfitShare } from '#/records/money/memberShare/memberShare';
import { PATIENT_NAME_COLUMN } from '#/records/patients/namesakes/patientNameInFile';
import { lineOf, searchForExport, treatmentFilterDescribers } from '#/records/treatments/list/treatmentExport';
import { getTreatmentStatus, TREATMENT_STATUS_LABELS } from '#/records/treatments/status/treatmentStatus';
import {
  describeCurrency,
  describeDayRange,
  describePatients,
  describeTreatmentTypes,
} from '#/screens/transactions/accounts/export/accountFilterDescribers';
import type { MemberPageState, TRANSACTIONS_TAB_FILTER_KEYS } from '../memberPage';
import { MEMBER_PAYMENT_STATUS_LABELS, UNREALIZED_TOGGLE_LABEL } from '../memberTexts';
import type { MemberTreatmentRow } from './createBuildMemberTreatmentsQuery';

/**
 * The search is not part of the page's state, so it is added here to be described like a filter.
 */
type ExportFilters = Omit<MemberPageState, (typeof TRANSACTIONS_TAB_FILTER_KEYS)[number]> & { search: string | null };

export const memberTreatmentsExportFilters = (state: MemberPageState, searchText: string): ExportFilters => ({
  ...state,
  search: searchForExport(searchText),
});

/**
 * Shared by the column and both date filters, so that the file calls the date by one name. The
 * column is filled from `anchor_date`, not from `starts_at`.
 */
const START = 'تاريخ البدء';

export const memberTreatmentsExportConfig = (locale: string): ExportConfig<MemberTreatmentRow, ExportFilters> => ({
  title: 'معالجات الطبيب',
  filename: 'member-treatments',
  columns: {
    patient_name: PATIENT_NAME_COLUMN,
    treatment_type_name: { header: 'الخدمة', accessor: (row) => row.treatment_type_name ?? '', width: 20 },
    starts_at: { header: START, type: 'date', accessor: ({ anchor_date }) => anchor_date, width: 12 },
    status: { header: 'الحالة', accessor: (row) => TREATMENT_STATUS_LABELS[getTreatmentStatus(row)], width: 10 },
    amount: { header: 'مبلغ المعالجة', type: 'currency', accessor: ({ amount }) => amount, width: 12 },
    currency: { header: 'العملة', type: 'currencyName', accessor: ({ currency }) => currency ?? '', width: 8 },
    profit_share: {
      header: 'نسبة الأرباح',
      type: 'share',
      // The stored share may be null. The helper gives the share that the calculation uses in its
      // place.
      accessor: (row) => effectiveProfitShare(row.assigned_organization_member_profit_share),
      width: 10,
    },
    expense_share: {
      header: 'نسبة النفقات',
      type: 'share',
      accessor: (row) => effectiveExpenseShare(row.assigned_organization_member_expense_share),
      width: 10,
    },
    member_share: { header: 'حصة الطبيب', type: 'currency', accessor: (row) => row.member_share, width: 12 },
    paid_to_member: {
      header: 'المدفوع للطبيب',
      type: 'currency',
      // A sum of payments can carry a tiny error, such as 79.99999999999999, which would end up in
      // the cell. The share and the remainder are written as they come.
      accessor: (row) => roundToCents(row.paid_to_member),
      width: 12,
    },
    remaining: { header: 'المتبقي', type: 'currency', accessor: ({ remaining }) => remaining, width: 12 },
  },
  filterDescribers: {
    unrealized: () => UNREALIZED_TOGGLE_LABEL,
    tPatients: describePatients,
    tTypes: describeTreatmentTypes,
    tStatus: (statuses) =>
      lineOf(
        'حالة المعالجة',
        statuses.map((status) => TREATMENT_STATUS_LABELS[status]),
      ),
    tPay: (statuses) =>
      lineOf(
        'حالة الدفع',
        statuses.map((status) => MEMBER_PAYMENT_STATUS_LABELS[status]),
      ),
    // Each end of the range is a filter of its own, so each describes a range that is open on the
    // other side.
    tFrom: (day) => describeDayRange(START, day, null, locale),
    tTo: (day) => describeDayRange(START, null, day, locale),
    tCur: describeCurrency,
    search: treatmentFilterDescribers(locale).search,
  },
});
