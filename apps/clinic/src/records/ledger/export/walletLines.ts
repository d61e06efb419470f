/*
 * Sums up exported transactions into one line per wallet and currency. `add` takes the rows one at
 * a time and `lines` turns the sums into amounts with remarks; both share the map `wallets`, so
 * `lines` covers only the rows added before it is called.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import { isOfKind, NEGATIVE_AMOUNT_KINDS, walletCurrencyOf } from '@quorvelane/domain/transactionKinds';
import type { Totals } from '#/library/export/ExportConfig';
import { walletTotalKinds } from '#/records/money/walletTotals/walletCredits';
import { leftOutWarning } from '../daySums/leftOutWarning';
import type { TransactionListRow } from '../list/TransactionListRow';
import { hasActiveTransactionFilters, type TransactionFilters } from '../transactionFilters';

type Options = {
  /** Whether the clinic's wallets count patients' credit once it is deposited. */
  includeCredits: boolean;
  walletOf: (row: TransactionListRow) => string;
};

/** The row's amount in its wallet; null if it is not recorded in the wallet's currency. */
const amountInWallet = (row: TransactionListRow, held: string) =>
  held === row.currency
    ? row.amount
    : (row.other_currency_amounts.find(({ currency }) => currency === held)?.amount ?? null);

/** What came into each wallet less what left it, counted as on the wallets' cards. */
export const walletLines = (
  filters: TransactionFilters,
  { includeCredits, walletOf }: Options,
): Totals<TransactionListRow> => {
  const countedKinds = walletTotalKinds(includeCredits);
  const wallets = new Map<string, { wallet: string; currency: string; amount: number; missing: number }>();
  const add = (row: TransactionListRow) => {
    const currency = walletCurrencyOf(row);
    // A row that is unpaid or has no amount or no wallet currency adds nothing and creates no
    // line.
    if (!row.paid_at || row.amount === null || !currency) return;
    // The currency is part of the key, so rows without a wallet id are still summed separately for
    // each currency.
    const key = `${row.wallet_id} ${currency}`;
    const sum = wallets.get(key) ?? { wallet: walletOf(row), currency, amount: 0, missing: 0 };
    // The entry is stored before the kind is checked, so a wallet whose rows are all of uncounted
    // kinds still gets a line, with 0.
    wallets.set(key, sum);
    if (!isOfKind(countedKinds, row.kind)) return;
    const amount = amountInWallet(row, currency);
    // A row of 100 TRY in a USD wallet with 3 USD recorded adds 3, or -3 for a negative kind.
    // Without a USD amount it is counted as missing, and `lines` warns of it.
    if (amount === null) sum.missing++;
    else sum.amount += isOfKind(NEGATIVE_AMOUNT_KINDS, row.kind) ? -amount : amount;
  };
  const isOfPeriod = Boolean(filters.startDate || filters.endDate);
  const isNarrowed = hasActiveTransactionFilters(filters, ['walletKeys', 'dates']);
  const lines = () =>
    [...wallets.values()].map(({ wallet, currency, amount, missing }) => {
      const remarks = [
        isNarrowed && 'من المعاملات المختارة وحدها، لا من كلّ ما في المحفظة.',
        missing > 0 && leftOutWarning(missing),
      ];
      return {
        kind: isOfPeriod ? 'حركة المحفظة في هذه الفترة' : 'حركة المحفظة',
        amount: roundToCents(amount),
        currency,
        wallet,
        notes: remarks.filter(Boolean).join(' '),
      };
    });
  return { add, lines };
};
