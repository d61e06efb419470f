import { sql } from 'kysely';
import { transactionConditions } from '#/records/ledger/transactionConditions';
import { EMPTY_TRANSACTION_FILTERS } from '#/records/ledger/transactionFilters';
import { transactionDisplayCurrencySql } from '#/records/money/convertedAmountSql';
import { type DayRange, dayRangeBounds } from '#/utils/dayRange';

type Ids = readonly (string | null)[] | null;

type Filters = {
  patientIds?: Ids;
  treatmentTypeIds?: Ids;
  treatmentId?: string | null;
  /** The days on which it was paid. */
  dates?: DayRange;
  /** The currency in which lists show the payment. */
  currency?: string | null;
};

const known = (ids: Ids = null) => ids?.filter((id) => id !== null) ?? null;

/** The filters that the payments of labs and members share, as conditions on `transactions`. */
export const accountPaymentConditions = ({ patientIds, treatmentTypeIds, treatmentId, dates, currency }: Filters) => {
  const { start, endExclusive } = dayRangeBounds(dates ?? { from: null, to: null });
  return [
    ...transactionConditions({
      ...EMPTY_TRANSACTION_FILTERS,
      patientProfileIds: known(patientIds),
      treatmentTypeIds: known(treatmentTypeIds),
      treatmentId: treatmentId ?? null,
    }),
    ...(start ? [sql<boolean>`+transactions.paid_at >= ${start}`] : []),
    ...(endExclusive ? [sql<boolean>`+transactions.paid_at < ${endExclusive}`] : []),
    ...(currency ? [sql<boolean>`${transactionDisplayCurrencySql} = ${currency}`] : []),
  ];
};
