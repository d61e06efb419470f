import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { MEMBER_PAYMENT_KINDS, ORG_EXPENSE_KINDS, PATIENT_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { treatmentChargeDateSql } from '../chargeDateSql';
import { type PaidOptions, paidForTreatmentSql } from '../treatmentPaymentSql';

/** Amounts count as equal up to this difference. */
export const SETTLED_TOLERANCE = 0.01;

type Amount = RawBuilder<number | null>;
type ShareColumns = {
  base: Amount;
  /** The price up to which payments are shared; null for no limit. */
  price: Amount;
  expenses: Amount;
  profitShare: Amount;
  expenseShare: Amount;
};

/** `computeMemberShare` as SQL. */
export const memberShareSql = ({
  base,
  price,
  expenses,
  profitShare,
  expenseShare,
}: ShareColumns): RawBuilder<number> =>
  sql`round(max(coalesce(min(${base}, coalesce(${price}, ${base})), 0) * coalesce(${profitShare}, 1) - coalesce(${expenses}, 0) * coalesce(${expenseShare}, 0), 0), 2)`;

// The unary plus keeps SQLite from the payee's index: a member has thousands of payouts, each treatment few.
const isPaidTo = (memberId: string): RawBuilder<boolean> =>
  sql`+payment.payee_organization_association_id = ${memberId}`;

/** Matches payouts that lower the clinic's profit. Payouts to its owners are no cost. */
const isPaidToNoOwner = sql<boolean>`exists (select 1 from user_organization_associations as payee
  where payee.id = payment.payee_organization_association_id
    and not exists (select 1 from json_each(payee.roles) as role where role.value = 'owner'))`;

/** The treatment's price; null if it was charged only after the instant `before`. */
const chargedPriceSql = (before: string | null | undefined): RawBuilder<number | null> =>
  before ? sql`case when ${treatmentChargeDateSql} < ${before} then treatments.amount end` : sql`treatments.amount`;

type Options = Pick<PaidOptions, 'paidFrom' | 'paidBefore'> & {
  /** Counts payouts to this member only; without one, those to everybody but owners. */
  payeeMemberId?: string;
} & (
    | { includeUnrealized?: boolean; convertTo?: undefined }
    // Prices are in the treatments' own currencies.
    | { includeUnrealized?: false; convertTo: string }
  );

/**
 * A subquery for the commissions of doctors: for each treatment that meets the condition, the doctor's share, and how
 * much of it was paid.
 *
 *     const commissions = memberCommissions(db, sql`treatments.assigned_organization_member_id = ${memberId}`, { payeeMemberId: memberId });
 *     db.selectFrom(commissions.as('commission')).innerJoin('treatments', 'treatments.id', 'commission.treatment_id')
 */
export const memberCommissions = (
  db: Kysely<ClinicDatabase>,
  treatments: RawBuilder<boolean>,
  { includeUnrealized = false, payeeMemberId, ...paid }: Options = {},
) => {
  const payees = payeeMemberId === undefined ? isPaidToNoOwner : isPaidTo(payeeMemberId);
  const sums = db
    .selectFrom('treatments')
    .where(treatments)
    .select([
      'treatments.id as treatment_id',
      'treatments.currency',
      (paid.convertTo === undefined
        ? sql<number | null>`treatments.amount`
        : // At the rates of the payments: a price that was paid in full is shared in full, whatever the rate was then.
          sql<number | null>`treatments.amount * ${paidForTreatmentSql(PATIENT_PAYMENT_KINDS, paid)}
            / nullif(${paidForTreatmentSql(PATIENT_PAYMENT_KINDS, { ...paid, convertTo: undefined })}, 0)`
      ).as('price'),
      (includeUnrealized ? chargedPriceSql(paid.paidBefore) : sql`null`).as('charged'),
      'treatments.assigned_organization_member_profit_share as profit_share',
      'treatments.assigned_organization_member_expense_share as expense_share',
      paidForTreatmentSql(PATIENT_PAYMENT_KINDS, paid).as('paid_by_patient'),
      paidForTreatmentSql(ORG_EXPENSE_KINDS, paid).as('expenses'),
      paidForTreatmentSql(MEMBER_PAYMENT_KINDS, { ...paid, where: payees }).as('paid_to_member'),
    ]);
  return (
    db
      // Materialized: otherwise SQLite would compute each sum again wherever it is used.
      .with(
        (table) => table('sums').materialized(),
        () => sums,
      )
      .selectFrom('sums')
      .select([
        'treatment_id',
        'currency',
        'paid_by_patient',
        'expenses',
        'paid_to_member',
        memberShareSql({
          base: sql.ref(includeUnrealized ? 'charged' : 'paid_by_patient'),
          price: sql.ref('price'),
          expenses: sql.ref('expenses'),
          profitShare: sql.ref('profit_share'),
          expenseShare: sql.ref('expense_share'),
        }).as('member_share'),
      ])
  );
};
