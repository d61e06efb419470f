import { walletCurrencyOf } from '@quorvelane/domain/transactionKinds';

/** Whether another currency was handed over than the row's own. Labs and doctors may be paid in that way. */
export const isPaidInAnotherCurrency = (row: Parameters<typeof walletCurrencyOf<string | null>>[0]): boolean =>
  walletCurrencyOf(row) !== row.currency;
