import { roundToCents } from '@quorvelane/domain/currencies';
import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import type { ToothIdsArray } from '#/records/treatments/useTreatmentToothIds';
import type { PaymentItem } from '../paymentItem';
import { distributeQuickPayment, ROUNDING_TOLERANCE } from './distributeQuickPayment';

/** Something that can be paid for: a treatment, lab work, or a doctor's share of a treatment. */
export type PayableRow = {
  id: string;
  /** The row's name, also for lab work. */
  treatment_type_name?: string | null;
  /** A line below the name, as lab work has. */
  subtitle?: string | null;
  /** Without one, the clinic's default currency. */
  currency?: string | null;
  amount?: number | null;
  remaining_amount?: number | null;
  /** For doctors' shares, where only a part of the price is owed: that part, and what was paid of it. */
  progress_total?: number | null;
  progress_paid?: number | null;
  notes?: string | null;
  tooth_ids_array?: ToothIdsArray;
  assigned_organization_member_id?: string | null;
};

type Asked<Row> = {
  /** Null while no valid amount is entered. */
  amount: number | null;
  /** The entered currency, in which the money is handed over. */
  currency: string;
  defaultCurrency: string;
  /** In the order in which they are paid off. */
  rows: readonly Row[];
  /** Whether more rows are still to be loaded, or the rows may still change because of the first sync. */
  isIncomplete?: boolean;
  /** What one unit of the entered currency is worth in another: null without a rate, undefined until it is known. */
  factorOf: (currency: string) => number | null | undefined;
  canPay: (row: Row) => boolean;
  unticked: ReadonlySet<string>;
  /** The row that is paid off before all others. */
  preselectedId?: string | null;
  isOnlyCurrency?: boolean;
};

export type PlannedRow<Row = PayableRow> = {
  row: Row;
  currency: string;
  isTicked: boolean;
  /** Why the row can't be paid: the member lacks the right, or there is no exchange rate. */
  refusal?: 'right' | 'rate';
  /** What the row gets, in its own currency and in the entered one. */
  share: number;
  enteredShare: number;
  isPartlyPaid: boolean;
};

export type QuickPaymentPlan<Row = PayableRow> = {
  items: PaymentItem[];
  rows: PlannedRow<Row>[];
  /** What is left over after all rows, in the entered currency. */
  excess: number;
  /** Whether rates or rows are still being loaded; until then, nothing may be saved. */
  isWaiting: boolean;
};

/** Amounts that differ by less count as equal. */
const CENT = 0.01 - ROUNDING_TOLERANCE;

type Share = { id: string; entered: number; amount: number };

const sum = (amounts: readonly number[]) => roundToCents(amounts.reduce((total, amount) => total + amount, 0));

/**
 * Distributes the amount in whole cents that add up to it. Conversions seldom give whole cents: a debt that is paid to
 * within a cent counts as paid off, and the rounding difference goes to the shares that were converted.
 */
const shareOut = (
  entered: number,
  currency: string,
  debts: readonly { id: string; currency: string; remaining_amount: number }[],
  factorByCurrency: ReadonlyMap<string, number>,
): { shares: Share[]; excess: number } => {
  const spread = distributeQuickPayment({ enteredAmount: entered, treatments: debts, factorByCurrency });
  const owed = new Map(debts.map((debt) => [debt.id, debt.remaining_amount]));
  const filled = spread.allocations.map((allocation) => {
    const remaining = owed.get(allocation.id) ?? 0;
    const factor = factorByCurrency.get(allocation.treatmentCurrency) ?? 1;
    const missing = remaining / factor - allocation.amountInEnteredCurrency;
    return {
      id: allocation.id,
      remaining,
      factor,
      isConverted: allocation.treatmentCurrency !== currency,
      exact: allocation.amountInEnteredCurrency,
      isSettled: missing < CENT,
    };
  });
  let left = spread.excessInEnteredCurrency;
  const last = filled.at(-1);
  if (last && !last.isSettled && last.exact < CENT) {
    left += last.exact;
    filled.pop();
  }
  const partly = filled.at(-1)?.isSettled === false ? filled.at(-1) : undefined;
  const settled = filled.filter((share) => share !== partly);
  const converted = settled.filter(({ isConverted }) => isConverted);
  const own = sum(settled.filter(({ isConverted }) => !isConverted).map(({ remaining }) => remaining));
  const needed = roundToCents(converted.reduce((total, { exact }) => total + exact, 0));
  const isUsedUp = !partly && left < CENT;
  const forConverted = isUsedUp ? roundToCents(entered - own) : needed;

  const enteredOf = new Map<string, number>();
  let exactSoFar = 0;
  let givenSoFar = 0;
  for (const share of converted) {
    exactSoFar += share.exact;
    const upTo = share === converted.at(-1) ? forConverted : Math.min(roundToCents(exactSoFar), forConverted);
    enteredOf.set(share.id, roundToCents(upTo - givenSoFar));
    givenSoFar = upTo;
  }
  const rest = roundToCents(entered - own - (converted.length > 0 ? forConverted : 0));
  const shares = settled.map(
    ({ id, remaining }): Share => ({
      id,
      entered: enteredOf.get(id) ?? remaining,
      amount: remaining,
    }),
  );
  const partOfDebt = partly ? Math.min(roundToCents(rest * partly.factor), partly.remaining) : 0;
  // A rest that is worth less than a cent in the debt's currency can't pay any of it.
  if (!partly || partOfDebt === 0) return { shares, excess: Math.max(0, rest) };
  return { shares: [...shares, { id: partly.id, entered: rest, amount: partOfDebt }], excess: 0 };
};

/**
 * The calculation behind every form in which one amount pays for several things: how much each of them gets, what is
 * left over, and the state of each row.
 */
export const quickPaymentItems = <Row extends PayableRow>({
  amount,
  currency,
  defaultCurrency,
  rows,
  isIncomplete = false,
  factorOf,
  canPay,
  unticked,
  preselectedId,
  isOnlyCurrency = false,
}: Asked<Row>): QuickPaymentPlan<Row> => {
  const entered = Math.max(0, roundToCents(amount ?? 0));
  const payable = rows
    .map((row) => ({ row, currency: row.currency || defaultCurrency }))
    .filter((each) => hasPositiveAmount(Number(each.row.remaining_amount ?? 0)))
    .filter((each) => !isOnlyCurrency || each.currency === currency || each.row.id === preselectedId);
  // Debts in the entered currency come first, so that nothing is converted without need.
  const rankOf = ({ row, currency: own }: (typeof payable)[number]) =>
    row.id === preselectedId ? 0 : own === currency ? 1 : 2;
  const ordered = [...payable].sort((one, other) => rankOf(one) - rankOf(other));
  const factors = new Map(ordered.map((each) => [each.currency, factorOf(each.currency)]));
  const judged = ordered.map((each) => {
    const refusal = !canPay(each.row)
      ? ('right' as const)
      : factors.get(each.currency) === null
        ? ('rate' as const)
        : undefined;
    return { ...each, refusal, isTicked: !refusal && !unticked.has(each.row.id) };
  });
  const chosen = judged.filter(({ isTicked }) => isTicked);
  const isRateUnknown = chosen.some((each) => factors.get(each.currency) === undefined);

  const { shares, excess } = isRateUnknown
    ? { shares: [], excess: 0 }
    : shareOut(
        entered,
        currency,
        chosen.map((each) => ({
          id: each.row.id,
          currency: each.currency,
          remaining_amount: roundToCents(Number(each.row.remaining_amount)),
        })),
        new Map([...factors].map(([code, factor]) => [code, factor ?? 0])),
      );
  const shareOf = new Map(shares.map((share) => [share.id, share]));
  const isWaiting = entered > 0 && (isRateUnknown || (isIncomplete && excess > 0));

  return {
    rows: judged.map((each) => {
      const share = shareOf.get(each.row.id);
      return {
        ...each,
        share: share?.amount ?? 0,
        enteredShare: share?.entered ?? 0,
        isPartlyPaid: share !== undefined && hasPositiveAmount(Number(each.row.remaining_amount) - share.amount),
      };
    }),
    items: isWaiting
      ? []
      : judged.flatMap(({ row, currency: own }): PaymentItem[] => {
          const share = shareOf.get(row.id);
          if (!share) return [];
          const item = { id: row.id, amount: share.amount, currency: own };
          return [own === currency ? item : { ...item, enteredCurrency: currency, enteredAmount: share.entered }];
        }),
    excess,
    isWaiting,
  };
};
