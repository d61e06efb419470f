/*
 * Works out what each lab and each doctor earned and was paid, once through the queries behind the
 * application's account screens and once by plain addition over the rows. It returns the two
 * results side by side, by currency, and leaves the comparison to its caller. The payments,
 * treatments and conversion come from the caller, while the lab work is read here.
 */
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createBuildLabBalanceQuery } from '../../apps/clinic/src/screens/transactions/labs/balance/createBuildLabBalanceQuery';
import { createBuildMemberBalanceQuery } from '../../apps/clinic/src/screens/transactions/members/balance/createBuildMemberBalanceQuery';

type Payment = StoredRow<'transactions'>;
type Sums = Record<string, number>;
/**
 * `worthIn` gives the worth of a payment in another currency. The caller's version returns NaN
 * where none is recorded, and that NaN carries through the sums, so the gap cannot pass as a
 * correct total.
 */
type Money = {
  payments: readonly Payment[];
  treatments: ReadonlyMap<string, StoredRow<'treatments'>>;
  worthIn(payment: Payment, currency: string): number;
};

const add = (sums: Sums, currency: string | null | undefined, amount: number) => {
  sums[currency ?? ''] = (sums[currency ?? ''] ?? 0) + amount;
};

const EXPENSES = ['paid_by_organization_as_expense'];
const PAYOUTS = ['paid_by_organization_to_organization_member'];
const BY_PATIENTS = ['paid_by_patient_to_organization', 'patient_credit_applied_to_treatment'];

/** What each lab and doctor earned and was paid: as their accounts show it, and added up by hand. */
export const findAccountGaps = async (
  db: Kysely<ClinicDatabase>,
  { payments, treatments, worthIn }: Money,
): Promise<[what: string, shown: Sums, counted: Sums][]> => {
  // Payments without `paid_at` count for nobody here.
  const paid = payments.filter(({ paid_at }) => paid_at);
  // Rows of other kinds add 0, so a caller can pass all the payments of a treatment and choose by
  // kind.
  const sumOf = (rows: readonly Payment[], kinds: readonly string[], currency: string | null) =>
    rows.reduce((sum, row) => sum + (kinds.includes(row.kind ?? '') ? worthIn(row, currency ?? '') : 0), 0);
  // Expects one row per currency: of two with the same currency, the later would replace the
  // earlier.
  const columnOf = <Name extends string>(rows: readonly ({ currency: string } & Record<Name, number>)[], name: Name) =>
    Object.fromEntries(rows.map((row) => [row.currency, row[name]]));
  const accounts: [string, Sums, Sums][] = [];

  const works = await db.selectFrom('lab_work_items').selectAll().execute();
  for (const labId of new Set(works.map(({ lab_id }) => lab_id ?? ''))) {
    const [cost, got]: [Sums, Sums] = [{}, {}];
    for (const { id, amount, currency } of works.filter(({ lab_id }) => lab_id === labId)) {
      add(cost, currency, amount ?? 0);
      const forWork = paid.filter(({ lab_work_item_id }) => lab_work_item_id === id);
      // Counted in the currency of the work, whatever currency the lab was paid in.
      add(got, currency, sumOf(forWork, EXPENSES, currency));
    }
    const shown = await createBuildLabBalanceQuery(labId)(db).execute();
    accounts.push([`The work of lab ${labId}`, columnOf(shown, 'total_cost'), cost]);
    accounts.push([`What lab ${labId} got`, columnOf(shown, 'total_paid'), got]);
  }

  const doctorIds = [...treatments.values()].map((row) => row.assigned_organization_member_id ?? '');
  for (const memberId of new Set(doctorIds)) {
    const [earned, got]: [Sums, Sums] = [{}, {}];
    for (const treatment of treatments.values()) {
      if (treatment.assigned_organization_member_id !== memberId) continue;
      const { id, currency } = treatment;
      const money = paid.filter(({ treatment_id }) => treatment_id === id);
      // Without shares of their own, a doctor gets all of the income and bears none of the
      // expenses.
      const ofPayments = treatment.assigned_organization_member_profit_share ?? 1;
      const ofExpenses = treatment.assigned_organization_member_expense_share ?? 0;
      const [income, spent] = [sumOf(money, BY_PATIENTS, currency), sumOf(money, EXPENSES, currency)];
      // What was paid beyond the price still is the patient's.
      const counted = Math.min(income, treatment.amount ?? income);
      // For a price of 100, 120 paid, a profit share of 0.4, and expenses of 50 at a share of 0.5:
      // 100 × 0.4 − 50 × 0.5 = 15. With expenses of 100 it would be −10, which becomes 0. The
      // floor applies to each treatment, so a loss on one takes nothing from another.
      add(earned, currency, Math.max(0, counted * ofPayments - spent * ofExpenses));
    }
    for (const payout of paid.filter((row) => row.payee_organization_association_id === memberId)) {
      // A payout for a treatment counts in that treatment's currency, to stand against what was
      // earned there. One without a known treatment keeps its own.
      const currency = treatments.get(payout.treatment_id ?? '')?.currency ?? payout.currency;
      add(got, currency, sumOf([payout], PAYOUTS, currency));
    }
    const shown = await createBuildMemberBalanceQuery(memberId, false)(db).execute();
    accounts.push([`What ${memberId} earned`, columnOf(shown, 'total_share'), earned]);
    accounts.push([`What ${memberId} got`, columnOf(shown, 'paid'), got]);
  }
  return accounts;
};
