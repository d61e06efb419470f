import { listOrNull } from '#/library/lists/selections';
import { hasActiveFilters } from '#/library/lists/urlState/hasActiveFilters';
import {
  EMPTY_TRANSACTION_FILTERS,
  type TransactionFilterField,
  type TransactionFilters,
  withoutWalletFilters,
} from '../transactionFilters';
import type { PatientTransactionsUrlState } from './patientBalanceScope';
import { patientTransactionsParsers } from './patientPageParsers';

/** Whose money a page shows: a patient's, or what belongs to one of their treatments. */
type PatientTransactionsContext = { patientId: string; treatmentId: string | null };
type Treatment = Pick<PatientTransactionsContext, 'treatmentId'>;
type FilterKey = keyof PatientTransactionsUrlState;

const KEYS = Object.keys(patientTransactionsParsers) as FilterKey[];
/** On a treatment's page they are given by the treatment. */
const KEYS_OF_TREATMENTS: readonly FilterKey[] = ['xStatus', 'xServices', 'xTreatment'];

export const patientTransactionsFilterKeys = ({ treatmentId }: Treatment) =>
  treatmentId ? KEYS.filter((key) => !KEYS_OF_TREATMENTS.includes(key)) : KEYS;

/** What the page's address says of its money, as lists of money are narrowed. */
export const patientTransactionsFilterState = (
  { xType, xFrom, xTo, xCategory, xStatus, xServices, xTreatment }: PatientTransactionsUrlState,
  { patientId, treatmentId }: PatientTransactionsContext,
): TransactionFilters =>
  withoutWalletFilters({
    ...EMPTY_TRANSACTION_FILTERS,
    transactionTypes: xType,
    startDate: xFrom,
    endDate: xTo,
    expenseCategoryIds: xCategory,
    patientProfileIds: [patientId],
    ...(treatmentId
      ? { treatmentId }
      : { treatmentStatuses: xStatus, treatmentTypeIds: xServices, treatmentId: xTreatment }),
  });

/** What changed filters write into the page's address. */
export const patientTransactionsUrlPatch = (
  filters: TransactionFilters,
  { treatmentId }: Treatment,
): Partial<PatientTransactionsUrlState> => {
  const ofList = {
    xType: listOrNull(filters.transactionTypes),
    xFrom: filters.startDate,
    xTo: filters.endDate,
    xCategory: listOrNull(filters.expenseCategoryIds),
  };
  if (treatmentId) return ofList;
  return {
    ...ofList,
    xStatus: listOrNull(filters.treatmentStatuses),
    xServices: listOrNull(filters.treatmentTypeIds),
    xTreatment: filters.treatmentId,
  };
};

/** What the page says by itself. */
export const patientTransactionsHiddenFields = ({ treatmentId }: Treatment): readonly TransactionFilterField[] => [
  'patientProfileIds',
  'beneficiaryMemberIds',
  'walletKeys',
  ...(treatmentId ? (['treatmentId', 'treatmentTypeIds', 'treatmentStatuses'] as const) : []),
];

export const hasPatientTransactionsFilters = (state: PatientTransactionsUrlState, treatment: Treatment) =>
  hasActiveFilters(
    Object.fromEntries(
      patientTransactionsFilterKeys(treatment).map((key) => [
        key,
        key === 'xType' ? state.xType?.filter((type) => type !== 'transfer') : state[key],
      ]),
    ),
  );
