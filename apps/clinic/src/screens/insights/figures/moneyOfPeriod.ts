/*
 * Builds the common table expressions from which the figures of one organization, period and
 * currency are read. Paid transactions are filtered and converted into `money`, added up by
 * treatment into `paid`, and joined with their treatments and patients into `known`; `service`
 * names the treatment types and depends on none of these. The steps must keep this order, because
 * `paid` reads `money` and `known` reads `paid`. Queries have to start from the object that
 * `withMoneyOfPeriod` returns, since these tables exist only within its statement.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { MEMBER_PAYMENT_KINDS, ORG_EXPENSE_KINDS, PATIENT_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, type QueryCreator, type RawBuilder, sql } from 'kysely';
import { among } from '../../../library/data/among';
import type { DbHelpers } from '../../../library/data/dbHelpers';
import { amountInCurrencySql } from '../../../records/money/convertedAmountSql';
import {
  treatmentTypeCustomizationsByOrg,
  treatmentTypeNameExpr,
  treatmentTypeTranslationsByType,
} from '../../../records/services/treatmentTypeNames';

/** Null is unbounded; both ends belong to the period. */
export type Bound = Date | null;

/**
 * The bounds are ISO strings in UTC, so the column must hold text of the same form for the
 * comparison to follow time. Once a bound is set, a row whose column is null drops out; with
 * neither, it stays.
 */
export const isWithin = (column: string, start: Bound, end: Bound): RawBuilder<boolean> => {
  const bounds = [
    ...(start ? [sql`${sql.ref(column)} >= ${start.toISOString()}`] : []),
    ...(end ? [sql`${sql.ref(column)} <= ${end.toISOString()}`] : []),
  ];
  // The parentheses keep the `and` together inside a larger condition. Without bounds there is
  // nothing to join and `()` would be invalid SQL, hence `true`.
  return bounds.length > 0 ? sql`(${sql.join(bounds, sql` and `)})` : sql`true`;
};

/**
 * A transaction of a kind outside these three lists doesn't enter `money`, and so reaches none of
 * the sums.
 */
const COUNTED_KINDS = [...PATIENT_PAYMENT_KINDS, ...ORG_EXPENSE_KINDS, ...MEMBER_PAYMENT_KINDS];

export type Money = {
  id: string;
  kind: string;
  /**
   * In the asked currency, with the sign it is stored with. It is 0 where the conversion gives
   * null, which can't be told from a real zero afterwards.
   */
  amount: number;
  /**
   * Money without a treatment stays out of `paid` and `known`; queries that need it must read
   * `money` itself.
   */
  treatment_id: string | null;
  patient_profile_id: string | null;
  member_id: string | null;
  expense_category_id: string | null;
};
/** A sum is null where the treatment had no such money. */
export type Paid = {
  treatment_id: string;
  income: number | null;
  expenses: number | null;
  /**
   * Adds the absolute value of each amount: expenses of -30 and 20 give 50 here, but -10 in
   * `expenses`.
   */
  absolute_expenses: number | null;
  payouts: number | null;
};
/**
 * A row of `paid` whose treatment was found and whose patient belongs to the organization. The
 * inner joins drop the others, so `paid` can have more rows than this.
 */
export type Known = Paid & {
  patient_id: string;
  treatment_type_id: string | null;
  doctor_id: string | null;
  profit_share: number | null;
  expense_share: number | null;
  starts_at: string | null;
  ends_at: string | null;
  /**
   * The whole price of the treatment, however little of it was paid in the period; 0 where the
   * conversion gives null.
   */
  price: number;
};
/**
 * Queries join this by `id`, so it has to keep one row for each treatment type: a second one would
 * double the sums of that type.
 */
export type Service = {
  id: string;
  name: string | null;
  /**
   * Comes from the organization's own customization of the type, and is null where that gives no
   * category.
   */
  category_id: string | null;
  category_name: string | null;
};
type Figures = ClinicDatabase & { money: Money; paid: Paid; known: Known; service: Service };
/** Where a query of figures finds the tables that `withMoneyOfPeriod` makes. */
export type FiguresDb = QueryCreator<Figures>;

/**
 * Payments to members count only if the payee's roles lack `owner`. A member payment without a
 * payee drops out too, as null is in no list; for other kinds the payee doesn't matter.
 */
export const withMoneyOfPeriod = (
  db: Kysely<ClinicDatabase>,
  { jsonArrayIncludes }: DbHelpers,
  organizationId: string,
  currency: string,
  start: Bound,
  end: Bound,
) => {
  // The `case` has no `else`, so other kinds give null, which `sum` skips. A treatment with a
  // single income of 100 thus has an income of 100 and null expenses, and `profitByTreatmentType`
  // relies on that null to tell "none" from 0.
  const sumOf = (kinds: readonly string[], amount = sql`money.amount`) =>
    sql<number | null>`sum(case when money.kind in ${among(kinds)} then ${amount} end)`;
  // Materialized tables are computed once though several queries or subqueries read them. The cast
  // at the end changes only the type, so a column renamed in a `select` must be renamed by hand in
  // the types above.
  return db
    .with(
      (table) => table('money').materialized(),
      (db) =>
        db
          .selectFrom('transactions')
          .where('transactions.organization_id', '=', organizationId)
          .where('transactions.paid_at', 'is not', null)
          .where(isWithin('transactions.paid_at', start, end))
          .where(sql<boolean>`transactions.kind in ${among(COUNTED_KINDS)}`)
          .where((eb) =>
            eb.or([
              sql<boolean>`transactions.kind not in ${among(MEMBER_PAYMENT_KINDS)}`,
              sql<boolean>`transactions.payee_organization_association_id in (select id from user_organization_associations
                where not ${jsonArrayIncludes(sql.ref('user_organization_associations.roles'), 'owner')})`,
            ]),
          )
          .select([
            'transactions.id',
            'transactions.kind',
            sql<number>`coalesce(${amountInCurrencySql('transactions', sql.val(currency))}, 0)`.as('amount'),
            'transactions.treatment_id',
            'transactions.patient_profile_id',
            'transactions.payee_organization_association_id as member_id',
            'transactions.expense_category_id',
          ]),
    )
    .with(
      (table) => table('paid').materialized(),
      (db) =>
        db
          .selectFrom('money')
          .where('treatment_id', 'is not', null)
          .groupBy('treatment_id')
          .select([
            'treatment_id',
            sumOf(PATIENT_PAYMENT_KINDS).as('income'),
            sumOf(ORG_EXPENSE_KINDS).as('expenses'),
            sumOf(ORG_EXPENSE_KINDS, sql`abs(money.amount)`).as('absolute_expenses'),
            sumOf(MEMBER_PAYMENT_KINDS).as('payouts'),
          ]),
    )
    .with(
      (table) => table('known').materialized(),
      (db) =>
        db
          .selectFrom('paid')
          .innerJoin('treatments', 'treatments.id', 'paid.treatment_id')
          .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
          .where('patient_profiles.organization_id', '=', organizationId)
          .selectAll('paid')
          .select([
            'patient_profiles.id as patient_id',
            'treatments.treatment_type_id',
            'treatments.assigned_organization_member_id as doctor_id',
            'treatments.assigned_organization_member_profit_share as profit_share',
            'treatments.assigned_organization_member_expense_share as expense_share',
            'treatments.starts_at',
            'treatments.ends_at',
            sql<number>`coalesce(${amountInCurrencySql('treatments', sql.val(currency))}, 0)`.as('price'),
          ]),
    )
    .with(
      (table) => table('service').materialized(),
      (db) =>
        db
          .selectFrom('treatment_types')
          .leftJoin(
            treatmentTypeCustomizationsByOrg(db, { organizationId, withCategory: true }),
            'treatment_type_organization_customizations.treatment_type_id',
            'treatment_types.id',
          )
          .leftJoin(
            treatmentTypeTranslationsByType(db, { locale: null }),
            'treatment_types_translations.treatment_type_id',
            'treatment_types.id',
          )
          .leftJoin(
            'treatment_type_categories',
            'treatment_type_categories.id',
            'treatment_type_organization_customizations.category_id',
          )
          .select([
            'treatment_types.id',
            treatmentTypeNameExpr().as('name'),
            'treatment_type_categories.id as category_id',
            'treatment_type_categories.name as category_name',
          ]),
    ) as unknown as FiguresDb;
};
