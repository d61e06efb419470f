import { type RawBuilder, sql } from 'kysely';
import { memberShareSql } from '../../../records/money/memberShare/memberCommissionSql';
import {
  getTreatmentStatusQueryBoundary,
  type TreatmentStatus,
  treatmentStatusesPredicate,
} from '../../../records/treatments/status/treatmentStatus';
import { type AskedFigures, type FiguresDb, isWithin, OWNERS, sumOf } from './withFigures';

/** What the panels show. Each is a query over the tables of `withFigures`. */

const total = (amount: unknown) => sql<number>`coalesce(sum(${amount}), 0)`;
const count = sql<number>`count(*)`;

const INCOME = sql`coalesce(known.income, 0)`;
const EXPENSES = sql`coalesce(known.expenses, 0)`;
const PAYOUTS = sql`coalesce(known.payouts, 0)`;
const PROFIT = sql`${INCOME} - ${EXPENSES} - ${PAYOUTS}`;

/** The headline: always one row. */
export const headline = (db: FiguresDb, { end }: AskedFigures) => {
  const isFinished = end ? sql`known.ends_at <= ${end.toISOString()}` : sql`known.ends_at is not null`;
  const finished = (amount: unknown) => total(sql`case when ${isFinished} then ${amount} end`);
  const expenses = sql`(select coalesce(${sumOf('expense')}, 0) from money)`;
  const generalExpenses = sql`(select coalesce(${sumOf('expense')}, 0) from money where money.treatment_id is null)`;
  const patients = sql<number>`count(distinct known.patient_id)`;
  return db
    .selectFrom('known')
    .select([
      sql<number>`${total(PROFIT)} - ${generalExpenses}`.as('total_org_profit'),
      total(PAYOUTS).as('total_doctor_profit'),
      total(sql`known.price`).as('total_treatment_amount'),
      total(INCOME).as('total_collected'),
      finished(sql`known.price`).as('total_finished_treatment_amount'),
      finished(INCOME).as('total_finished_collected'),
      sql<number>`${expenses}`.as('total_expenses'),
      total(PAYOUTS).as('non_owner_doctor_profit'),
      count.as('treatment_started_count'),
      patients.as('patient_treated_count'),
      count.as('treatment_with_transactions_in_period_count'),
      patients.as('patient_with_transactions_in_period_count'),
    ]);
};

const UNCATEGORIZED = 'غير مصنف';
const categoryName = sql<string>`case when service.category_id is null then ${UNCATEGORIZED} else service.category_name end`;

/**
 * Of the treatments that began in the period. Those for which nothing was paid in it count, too: their category is there
 * with 0.
 */
export const profitByCategory = (db: FiguresDb, asked: AskedFigures, limit = 8) => {
  const nothing = sql<number | null>`null`;
  const begun = db
    .selectFrom('known')
    .where(isWithin('known.starts_at', asked))
    .select(['treatment_type_id', 'income', 'expenses', 'payouts'])
    .unionAll(
      db
        .selectFrom('started')
        .distinct()
        .select(['treatment_type_id', nothing.as('income'), nothing.as('expenses'), nothing.as('payouts')]),
    );
  return db
    .selectFrom(begun.as('known'))
    .leftJoin('service', 'service.id', 'known.treatment_type_id')
    .groupBy('service.category_id')
    .select([
      'service.category_id',
      categoryName.as('category_name'),
      total(PROFIT).as('org_profit'),
      total(INCOME).as('total_income'),
      total(EXPENSES).as('total_expenses'),
      total(PAYOUTS).as('doctor_share'),
    ])
    .orderBy('org_profit', 'desc')
    .limit(limit);
};

/** What the doctor earns by a treatment, paid out or not. Owners earn the clinic's profit. */
const MEMBER_SHARE = sql`case when known.doctor_id not in ${OWNERS} then ${memberShareSql({
  base: sql`known.income`,
  expenses: sql`known.expenses`,
  profitShare: sql`known.profit_share`,
  expenseShare: sql`known.expense_share`,
})} else 0 end`;

const profitOfServices = (db: FiguresDb, memberPart: RawBuilder<unknown>) =>
  db
    .selectFrom('known')
    .leftJoin('service', 'service.id', 'known.treatment_type_id')
    .groupBy('known.treatment_type_id')
    .select([
      'known.treatment_type_id',
      'service.category_name',
      total(sql`${INCOME} - ${EXPENSES} - ${memberPart}`).as('org_profit'),
      total(INCOME).as('total_income'),
      total(EXPENSES).as('total_expenses'),
      total(memberPart).as('doctor_share'),
    ])
    .orderBy('org_profit', 'desc');

export const profitByTreatmentType = (db: FiguresDb) =>
  profitOfServices(db, MEMBER_SHARE)
    .where((eb) => eb.or([eb('known.income', 'is not', null), eb('known.expenses', 'is not', null)]))
    .select('service.name as treatment_type_name');

/** With what doctors were paid, in place of what they earned. */
export const profitByService = (db: FiguresDb, _asked: AskedFigures, limit = 8) =>
  profitOfServices(db, PAYOUTS).select('service.name as service_name').limit(limit);

/** How many treatments of each category began. */
export const treatmentsByCategory = (db: FiguresDb, _asked: AskedFigures, limit = 8) => {
  const none = sql<number>`0`;
  return db
    .selectFrom('started')
    .leftJoin('service', 'service.id', 'started.treatment_type_id')
    .groupBy('service.category_id')
    .select([
      'service.category_id',
      categoryName.as('category_name'),
      count.as('org_profit'),
      none.as('total_income'),
      none.as('total_expenses'),
      none.as('doctor_share'),
    ])
    .orderBy('org_profit', 'desc')
    .limit(limit);
};

/** What patients paid in the asked currency itself. */
export const revenueByService = (db: FiguresDb) =>
  db
    .selectFrom('money')
    .leftJoin('treatments', 'treatments.id', 'money.treatment_id')
    .leftJoin('service', 'service.id', 'treatments.treatment_type_id')
    .where('money.role', '=', 'income')
    .where('money.is_foreign', '=', 0)
    .groupBy('treatments.treatment_type_id')
    .select(['treatments.treatment_type_id', 'service.name as service_name', total(sql`money.amount`).as('revenue')])
    .orderBy('revenue', 'desc');

export const LAB_EXPENSE_GROUP_ID = '__lab_work__';
export const LAB_EXPENSE_GROUP_NAME = 'أعمال مخبرية';
export const LAB_EXPENSE_COLOR = '#0d9488';

/** What was paid for lab work is a group of its own, whatever category it has. */
export const expenseByCategory = (db: FiguresDb, _asked: AskedFigures, limit = 10) => {
  const unlessLab = (lab: string, other: RawBuilder<unknown>) =>
    sql`case when transactions.lab_work_item_id is null then ${other} else ${lab} end`;
  return db
    .selectFrom('money')
    .innerJoin('transactions', 'transactions.id', 'money.subject_id')
    .leftJoin('expense_categories', 'expense_categories.id', 'transactions.expense_category_id')
    .where('money.role', '=', 'expense')
    .groupBy(sql`group_id`)
    .select([
      sql<string | null>`${unlessLab(LAB_EXPENSE_GROUP_ID, sql`expense_categories.id`)}`.as('group_id'),
      sql<string>`${unlessLab(
        LAB_EXPENSE_GROUP_NAME,
        sql`case when expense_categories.id is null then 'غير مصنفة' else expense_categories.name end`,
      )}`.as('group_name'),
      sql<string | null>`${unlessLab(LAB_EXPENSE_COLOR, sql`expense_categories.hex_color`)}`.as('hex_color'),
      total(sql`abs(money.amount)`).as('total_expenses'),
    ])
    .orderBy('total_expenses', 'desc')
    .limit(limit);
};

/** Of what was spent on treatments. */
export const expenseByTreatmentType = (db: FiguresDb, _asked: AskedFigures, limit = 10) =>
  db
    .selectFrom('paid')
    .crossJoin('treatments')
    .leftJoin('service', 'service.id', 'treatments.treatment_type_id')
    .whereRef('treatments.id', '=', 'paid.treatment_id')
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
 * What each member's treatments left to the clinic and what patients paid for them, and what the member was paid, also
 * for a colleague's treatment. So each column adds up to its headline: the profit to that before general expenses, which
 * are no doctor's. What has no doctor, or one without a name, is the owner's.
 */
export const doctorPerformance = (db: FiguresDb) => {
  const treated = db
    .selectFrom('known')
    .groupBy('known.doctor_id')
    .select([
      'known.doctor_id',
      total(PROFIT).as('org_profit'),
      total(INCOME).as('total_collected'),
      sql<number>`0`.as('doctor_profit'),
    ]);
  const paid = db
    .selectFrom('money')
    .where('money.role', '=', 'payout')
    .where('money.treatment_id', 'in', db.selectFrom('known').select('known.treatment_id'))
    .groupBy('money.subject_id')
    .select([
      'money.subject_id as doctor_id',
      sql<number>`0`.as('org_profit'),
      sql<number>`0`.as('total_collected'),
      total(sql`money.amount`).as('doctor_profit'),
    ]);
  const name = (column: string) => sql<string | null>`nullif(${sql.ref(`user_profiles.${column}`)}, '')`;
  return db
    .selectFrom(treated.unionAll(paid).as('sums'))
    .leftJoin('user_organization_associations', 'user_organization_associations.id', 'sums.doctor_id')
    .leftJoin('user_profiles', 'user_profiles.user_id', 'user_organization_associations.user_id')
    .groupBy(sql`member_id`)
    .select([
      sql<
        string | null
      >`case when coalesce(${name('first_name')}, ${name('last_name')}) is not null then sums.doctor_id end`.as(
        'member_id',
      ),
      'user_profiles.first_name',
      'user_profiles.last_name',
      total(sql`sums.org_profit`).as('org_profit'),
      total(sql`sums.total_collected`).as('total_collected'),
      total(sql`sums.doctor_profit`).as('doctor_profit'),
    ])
    .orderBy('org_profit', 'desc');
};

/** Patients who are no longer there are one. */
export const topPatients = (db: FiguresDb, _asked: AskedFigures, limit = 10) => {
  const payers = db
    .selectFrom('money')
    .where('money.role', '=', 'income')
    .groupBy('money.subject_id')
    .select(['money.subject_id', total(sql`money.amount`).as('paid')]);
  // Names are read for the first ones alone.
  const first = db
    .selectFrom(payers.as('payer'))
    .groupBy(sql`patient_id`)
    .select([
      sql<string | null>`(select id from patient_profiles where id = payer.subject_id)`.as('patient_id'),
      sql<number>`sum(payer.paid)`.as('total_paid'),
    ])
    .orderBy('total_paid', 'desc')
    .limit(limit);
  return db
    .selectFrom(first.as('payer'))
    .leftJoin('patient_profiles', 'patient_profiles.id', 'payer.patient_id')
    .select(['payer.patient_id', 'patient_profiles.first_name', 'patient_profiles.last_name', 'payer.total_paid'])
    .orderBy('payer.total_paid', 'desc');
};

/** How far the treatments are that began in the period: always one row. */
export const treatmentStats = (
  db: FiguresDb,
  _asked: AskedFigures,
  at: string | RawBuilder<string> = getTreatmentStatusQueryBoundary(),
) => {
  const dates = { startsAt: 'started.starts_at', endsAt: 'started.ends_at' };
  const countOf = (status: TreatmentStatus) =>
    sql<number | null>`sum(coalesce(${treatmentStatusesPredicate([status], at, dates)}, 0))`;
  return db
    .selectFrom('started')
    .select([
      count.as('total_count'),
      countOf('upcoming').as('upcoming_count'),
      countOf('ongoing').as('ongoing_count'),
      countOf('done').as('done_count'),
      sql<number | null>`sum(coalesce(started.price, 0))`.as('total_amount'),
      sql<number | null>`avg(coalesce(started.price, 0))`.as('avg_amount'),
    ]);
};

export const mostPerformedTypes = (db: FiguresDb, _asked: AskedFigures, limit = 8) =>
  db
    .selectFrom('started')
    .leftJoin('service', 'service.id', 'started.treatment_type_id')
    .groupBy('started.treatment_type_id')
    .select([
      'started.treatment_type_id',
      'service.name as treatment_type_name',
      'service.category_name',
      count.as('treatment_count'),
    ])
    .orderBy('treatment_count', 'desc')
    .limit(limit);

/** Whether recorded rates were used, and what lacks one: always one row. */
export const currencyDataStatus = (db: FiguresDb) => {
  const ofMoney = (condition: RawBuilder<unknown>) =>
    sql<number>`(select count(*) from money where money.is_foreign and ${condition})`;
  const ofTreatments = (condition: RawBuilder<unknown>) =>
    sql<number>`(select count(*) from started where started.is_foreign and ${condition})`;
  return db
    .selectFrom(sql`(select 1)`.as('one'))
    .select([
      sql<0 | 1>`${ofMoney(sql`money.amount > 0`)} > 0 or ${ofTreatments(sql`started.price > 0`)} > 0`.as(
        'has_mixed_currencies',
      ),
      ofTreatments(sql`started.price is null`).as('missing_treatment_conversions'),
      ofMoney(sql`money.amount is null`).as('missing_transaction_conversions'),
    ]);
};
