import type { BuildQuery } from '#/library/data/LiveQuery';
import type { BuildFilteredQuery } from '#/library/lists/paging/ListQuery';
import type { PayableRow } from '#/records/payments/quickPayment/quickPaymentItems';
import type { DescribedPayable } from './payableRowSubtitle';

export type PayablesOptions = {
  /** The payment's currency: items in it come first. */
  currency: string;
  /** This item comes before all others. */
  preselectedId?: string | null;
  /** Restricts the items to these. */
  ids?: readonly string[];
};

/** Reads the items for which a lab or a member is owed money. */
export type PayablesSource = {
  /** What is left to pay by the account's balance: less than the items add up to, where others were overpaid. */
  buildLeftQuery: BuildQuery<{ currency: string; left: number }>;
  /** What the rows depend on beside the options. */
  key: readonly unknown[];
  createBuildQuery: (options: PayablesOptions) => BuildFilteredQuery<PayableRow & DescribedPayable>;
  canPay: (row: PayableRow) => boolean;
  /** Says why the items that `canPay` refuses can't be paid. */
  refusal: string;
};
