import type { BuildQuery } from '#/library/data/LiveQuery';
import type { BuildFilteredQuery } from '#/library/lists/paging/ListQuery';
import type { PayableRow } from '#/records/payments/quickPayment/quickPaymentItems';
import type { DescribedPayable } from './payableRowSubtitle';

export type PayablesOptions = {
  /** That of the payment: what is owed in it comes first. */
  currency: string;
  /** Comes before all others. */
  preselectedId?: string | null;
  /** Only these. */
  ids?: readonly string[];
};

/** What a lab or a member is owed. */
export type PayablesSource = {
  /** What the account says is left: less than the rows add up to, where others were paid too much. */
  buildLeftQuery: BuildQuery<{ currency: string; left: number }>;
  /** What the rows depend on beside the options. */
  key: readonly unknown[];
  createBuildQuery: (options: PayablesOptions) => BuildFilteredQuery<PayableRow & DescribedPayable>;
  canPay: (row: PayableRow) => boolean;
  /** Why others can't be paid. */
  refusal: string;
};
