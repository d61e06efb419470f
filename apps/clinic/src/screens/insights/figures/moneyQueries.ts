/*
 * Turns the tables of `withMoneyOfPeriod` into totals and ranked lists; each function only builds
 * a query, which runs when the caller executes it. Where a query starts decides what it counts:
 * `known` has the clinic's treatments with money in the period, `money` also has payments without
 * a treatment, and `treatments` also has those without payments. Profit is reckoned in two ways:
 * `profit` subtracts what was paid out to members, while `share` is what a doctor's terms give for
 * the same income and expenses.
 */
import { ORG_EXPENSE_KINDS, PATIENT_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { sql } from 'kysely';
import { among } from '../../../library/data/among';
import { memberShareSql } from '../../../records/money/memberShare/memberCommissionSql';
import type { Bound, FiguresDb } from './moneyOfPeriod';
import { isWithin } from './moneyOfPeriod';

/**
 * Each term needs its own `coalesce`, since one null would make the whole difference null. Income
 * 100, no expenses and payouts of 30 give 70.
 */
const profit = sql`coalesce(known.income, 0) - coalesce(known.expenses, 0) - coalesce(known.payouts, 0)`;
/**
 * `sum` is null when it meets no row or only nulls; this makes it 0.
 */
const total = (amount: unknown) => sql<number>`coalesce(sum(${amount}), 0)`;

/**
 * Without a `group by` this gives exactly one row, with zeros when the period had no money.
 */
export const headline = (db: FiguresDb, end: Bound) => {
  // With an end, a treatment is finished if it ended by then; without one, any end date will do. A
  // missing `ends_at` doesn't count in either case.
  const isFinished = end ? sql`known.ends_at <= ${end.toISOString()}` : sql`known.ends_at is not null`;
  // Unfinished treatments give null, which `sum` skips, so one pass over `known` yields both the
  // full and the finished totals.
  const finished = (amount: unknown) => total(sql`case when ${isFinished} then ${amount} end`);
  // Reads `money` in a subquery of its own because `known` lacks the expenses that belong to no
  // treatment.
  const expenses = (condition: unknown) =>
    sql`(select coalesce(sum(amount), 0) from money where kind in ${among(ORG_EXPENSE_KINDS)} and ${condition})`;
  // Expenses without a treatment are subtracted once from the sum over treatments: profits of 700
  // and such expenses of 200 leave 500. Both doctor totals are the same sum of payouts, as
  // payments to owners never entered `money`.
  return db
    .selectFrom('known')
    .select([
      sql<number>`${total(profit)} - ${expenses(sql`treatment_id is null`)}`.as('total_org_profit'),
      total(sql`payouts`).as('total_doctor_profit'),
      total(sql`price`).as('total_treatment_amount'),
      total(sql`income`).as('total_collected'),
      finished(sql`price`).as('total_finished_treatment_amount'),
      finished(sql`income`).as('total_finished_collected'),
      sql<number>`${expenses(sql`true`)}`.as('total_expenses'),
      total(sql`payouts`).as('non_owner_doctor_profit'),
      sql<number>`count(*)`.as('treatment_started_count'),
      sql<number>`count(distinct patient_id)`.as('patient_treated_count'),
      sql<number>`count(*)`.as('treatment_with_transactions_in_period_count'),
      sql<number>`count(distinct patient_id)`.as('patient_with_transactions_in_period_count'),
    ]);
};

/**
 * Starts from treatments that began in the period, so money paid now for an earlier one is left
 * out, and a category whose treatments had no payments still appears with 0. `start` and `end`
 * must be those given to `withMoneyOfPeriod`, or treatments and money would be of different
 * periods. Treatments without a category form one group.
 */
export const profitByCategory = (db: FiguresDb, organizationId: string, start: Bound, end: Bound, limit = 8) =>
  db
    .selectFrom('treatments')
    .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
    .leftJoin('known', 'known.treatment_id', 'treatments.id')
    .leftJoin('service', 'service.id', 'treatments.treatment_type_id')
    .where('patient_profiles.organization_id', '=', organizationId)
    .where(isWithin('treatments.starts_at', start, end))
    .groupBy(['service.category_id', 'service.category_name'])
    .select([
      'service.category_id',
      sql<string>`case when service.category_id is null then 'غير مصنف' else service.category_name end`.as(
        'category_name',
      ),
      total(profit).as('org_profit'),
      total(sql`known.income`).as('total_income'),
      total(sql`known.expenses`).as('total_expenses'),
      total(sql`known.payouts`).as('doctor_share'),
    ])
    .orderBy('org_profit', 'desc')
    .limit(limit);

/**
 * Looks at the doctor of the current row of `known`, so it works only in queries that select from
 * that table. `json_each` makes a row of each role in the JSON array.
 */
const isOwner = sql`exists (select 1 from user_organization_associations as doctor, json_each(doctor.roles) as role
  where doctor.id = known.doctor_id and role.value = 'owner')`;
/**
 * Treatments without a doctor need their own test, because `isOwner` is false for them. Owners get
 * 0, which leaves the profit with the clinic.
 */
const share = sql`case when known.doctor_id is null or ${isOwner} then 0 else ${memberShareSql({
  base: sql`known.income`,
  expenses: sql`known.expenses`,
  profitShare: sql`known.profit_share`,
  expenseShare: sql`known.expense_share`,
})} end`;

/**
 * Subtracts the reckoned share instead of the payouts: income 100, expenses 20 and a share of 32
 * leave 48, even if nothing was paid out yet. Treatments that had only payouts in the period are
 * left out.
 */
export const profitByTreatmentType = (db: FiguresDb) =>
  db
    .selectFrom('known')
    .leftJoin('service', 'service.id', 'known.treatment_type_id')
    .where((eb) => eb.or([eb('income', 'is not', null), eb('expenses', 'is not', null)]))
    .groupBy('known.treatment_type_id')
    .select([
      'known.treatment_type_id',
      'service.name as treatment_type_name',
      'service.category_name',
      total(sql`coalesce(known.income, 0) - coalesce(known.expenses, 0) - ${share}`).as('org_profit'),
      total(sql`known.income`).as('total_income'),
      total(sql`known.expenses`).as('total_expenses'),
      total(share).as('doctor_share'),
    ])
    .orderBy('org_profit', 'desc');

/**
 * Stands in `group_id` where other rows have the id of an expense category, so it must differ from
 * all of those.
 */
export const LAB_EXPENSE_GROUP_ID = '__lab_work__';
export const LAB_EXPENSE_GROUP_NAME = 'أعمال مخبرية';
export const LAB_EXPENSE_COLOR = '#0d9488';

export const expenseByCategory = (db: FiguresDb, limit = 10) => {
  // Tested first in each `case` below, so a lab expense goes to the lab group even if it has a
  // category. The column isn't in `money`, hence the join back to `transactions`.
  const isLab = sql`transactions.lab_work_item_id is not null`;
  // The `3` in `groupBy` means the third selected column, `hex_color`, whose name is also a column
  // of `expense_categories`. Whoever reorders the selected columns must change that number.
  return db
    .selectFrom('money')
    .innerJoin('transactions', 'transactions.id', 'money.id')
    .leftJoin('expense_categories', 'expense_categories.id', 'money.expense_category_id')
    .where(sql<boolean>`money.kind in ${among(ORG_EXPENSE_KINDS)}`)
    .groupBy([sql`group_id`, sql`group_name`, sql`3`])
    .select([
      sql<string | null>`case when ${isLab} then ${LAB_EXPENSE_GROUP_ID} else expense_categories.id end`.as('group_id'),
      sql<string>`case when ${isLab} then ${LAB_EXPENSE_GROUP_NAME}
        when expense_categories.id is null then 'غير مصنفة' else expense_categories.name end`.as('group_name'),
      sql<string | null>`case when ${isLab} then ${LAB_EXPENSE_COLOR} else expense_categories.hex_color end`.as(
        'hex_color',
      ),
      total(sql`abs(money.amount)`).as('total_expenses'),
    ])
    .orderBy('total_expenses', 'desc')
    .limit(limit);
};

/**
 * Gives the same columns as `expenseByCategory`, with a null colour. Only expenses tied to a
 * treatment can appear, as it starts from `paid`.
 */
export const expenseByTreatmentType = (db: FiguresDb, limit = 10) =>
  db
    .selectFrom('paid')
    .innerJoin('treatments', 'treatments.id', 'paid.treatment_id')
    .leftJoin('service', 'service.id', 'treatments.treatment_type_id')
    .where('paid.expenses', 'is not', null)
    .groupBy('treatments.treatment_type_id')
    .select([
      'treatments.treatment_type_id as group_id',
      sql<string>`coalesce(service.name, 'غير معروف')`.as('group_name'),
      sql<string | null>`null`.as('hex_color'),
      total(sql`paid.absolute_expenses`).as('total_expenses'),
    ])
    .orderBy('total_expenses', 'desc')
    .limit(limit);

/**
 * Payouts are credited to the doctor assigned to the treatment, whichever member received them.
 * The left joins keep treatments without a doctor, as one row with a null `member_id`.
 */
export const doctorPerformance = (db: FiguresDb) =>
  db
    .selectFrom('known')
    .leftJoin('user_organization_associations as doctor', 'doctor.id', 'known.doctor_id')
    .leftJoin('user_profiles', 'user_profiles.user_id', 'doctor.user_id')
    .groupBy('doctor.id')
    .select([
      'doctor.id as member_id',
      'user_profiles.first_name',
      'user_profiles.last_name',
      total(profit).as('org_profit'),
      total(sql`known.income`).as('total_collected'),
      total(sql`known.payouts`).as('doctor_profit'),
    ])
    .orderBy('org_profit', 'desc');

/**
 * Reads `money` directly, so payments that belong to no treatment count as well. Those without a
 * known patient share one row with a null id, which can take a place within the limit.
 */
export const topPatients = (db: FiguresDb, limit = 10) =>
  db
    .selectFrom('money')
    .leftJoin('patient_profiles', 'patient_profiles.id', 'money.patient_profile_id')
    .where(sql<boolean>`money.kind in ${among(PATIENT_PAYMENT_KINDS)}`)
    .groupBy('patient_profiles.id')
    .select([
      'patient_profiles.id as patient_id',
      'patient_profiles.first_name',
      'patient_profiles.last_name',
      total(sql`money.amount`).as('total_paid'),
    ])
    .orderBy('total_paid', 'desc')
    .limit(limit);
