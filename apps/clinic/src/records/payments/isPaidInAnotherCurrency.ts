import { walletCurrencyOf } from '@quorvelane/domain/transactionKinds';

/** Whether other money was handed over than that in which the row counts, as a lab or a doctor may be paid. */
export const isPaidInAnotherCurrency = (row: Parameters<typeof walletCurrencyOf<string | null>>[0]): boolean =>
  walletCurrencyOf(row) !== row.currency;
