import { type RawBuilder, type SelectQueryBuilder, sql } from 'kysely';
import { namesakeNumberExpr } from '#/records/patients/namesakes/namesakeSql';
import { type AskedFigures, type FiguresDb, sumOf } from './withFigures';

/**
 * What the panels show: queries over the tables of `withFigures`. Money counts by the day on which it was paid,
 * whenever its treatment began. An amount that can't be converted into the asked currency counts as 0, and
 * `currencyDataStatus` reports it. Owners take the clinic's own profit: what they are paid is no cost.
 */

/** SQLite's limit for all rows, which panels with a total need. Those panels merge what they have no room for. */
export const ALL = -1;

const count = (ones: RawBuilder<unknown>) => sql<number>`coalesce(sum(${ones}), 0)`;
/** In floating point, 0.3 - 0.1 - 0.2 is slightly below 0, and is rounded to -0; adding 0.0 makes that 0. */
const toCents = (amount: RawBuilder<unknown>) => sql<number>`(round(${amount}, 2) + 0.0)`;
const total = (amount: RawBuilder<unknown>) => toCents(sql`coalesce(sum(${amount}), 0)`);

const PROFIT = sql`earned.income - earned.expenses - earned.payouts`;

const ofPatients = (db: FiguresDb) => db.selectFrom('earned').where('is_of_patient', '=', 1);

/** What the headline says of the treatments: always one row. */
export const earnings = (db: FiguresDb) => {
  const sums = ofPatients(db).select([
    total(PROFIT).as('profit'),
    total(sql`earned.payouts`).as('payouts'),
    total(sql`earned.price`).as('total_treatment_amount'),
    total(sql`earned.income`).as('total_collected'),
    total(sql`earned.finished_price`).as('total_finished_treatment_amount'),
    total(sql`earned.finished_income`).as('total_finished_collected'),
    count(sql`earned.treatments`).as('treatments'),
    count(sql`earned.payments`).as('payments'),
    sql<number>`(select count(distinct patient_id) from treated)`.as('patients'),
  ]);
  return db
    .selectFrom(sums.as('sums'))
    .select([
      'profit',
      'payments',
      'payouts as total_doctor_profit',
      'total_treatment_amount',
      'total_collected',
      'total_finished_treatment_amount',
      'total_finished_collected',
      'payouts as non_owner_doctor_profit',
      'treatments as treatment_started_count',
      'patients as patient_treated_count',
      'treatments as treatment_with_transactions_in_period_count',
      'patients as patient_with_transactions_in_period_count',
    ]);
};

/** What the headline says of all other money: always one row. */
export const expenses = (db: FiguresDb) => {
  const sumWhere = (condition: RawBuilder<unknown>) =>
    toCents(sql`coalesce(${sumOf('expense', sql`case when ${condition} then money.amount end`)}, 0)`);
  return db
    .selectFrom('money')
    .select([
      sumWhere(sql`true`).as('total'),
      sumWhere(sql`money.treatment_id is null`).as('general'),
      sql<number>`count(money.treatment_id)`.as('payments'),
    ]);
};

const categoryName = sql<string>`case when service.category_id is null then 'غير مصنف' else service.category_name end`;

/** The treatments that began in the period and for which something was paid in it. */
const begunAndPaid = (db: FiguresDb) =>
  ofPatients(db).where('has_begun', '=', 1).select(['treatment_type_id', 'income', 'expenses', 'payouts']);

const profitOfCategories = (db: FiguresDb, earned: ReturnType<typeof begunAndPaid>) =>
  db
    .selectFrom(earned.as('earned'))
    .leftJoin('service', 'service.id', 'earned.treatment_type_id')
    .groupBy('service.category_id')
    .select([
      'service.category_id',
      categoryName.as('category_name'),
      total(PROFIT).as('org_profit'),
      total(sql`earned.income`).as('total_income'),
      total(sql`earned.expenses`).as('total_expenses'),
      total(sql`earned.payouts`).as('doctor_share'),
    ])
    .orderBy('org_profit', 'desc');

/** The profit by category, without those for which nothing was paid. */
export const profitByPaidCategory = (db: FiguresDb) => profitOfCategories(db, begunAndPaid(db));

/**
 * The profit by category, of the treatments that began in the period. A category for which nothing was paid in it is
 * listed with 0.
 */
export const profitByCategory = (db: FiguresDb, _asked: AskedFigures, limit = ALL) => {
  const nothing = sql<number>`0`;
  const begun = db
    .selectFrom('begun')
    .select(['treatment_type_id', nothing.as('income'), nothing.as('expenses'), nothing.as('payouts')]);
  return profitOfCategories(db, begunAndPaid(db).unionAll(begun)).limit(limit);
};

const profitOfServices = (db: FiguresDb, memberPart: RawBuilder<unknown>) =>
  ofPatients(db)
    .leftJoin('service', 'service.id', 'earned.treatment_type_id')
    .groupBy('earned.treatment_type_id')
    .select([
      'earned.treatment_type_id',
      'service.category_name',
      total(sql`earned.income - earned.expenses - ${memberPart}`).as('org_profit'),
      total(sql`earned.income`).as('total_income'),
      total(sql`earned.expenses`).as('total_expenses'),
      total(memberPart).as('doctor_share'),
    ])
    .orderBy('org_profit', 'desc');

/** The profit by service, less what doctors earned, paid out or not. */
export const profitByTreatmentType = (db: FiguresDb) =>
  profitOfServices(db, sql`earned.member_share`)
    .having(sql<boolean>`max(earned.has_income_or_expenses)`)
    .select('service.name as treatment_type_name');

/** The profit by service, less what doctors were paid. */
export const profitByService = (db: FiguresDb, _asked: AskedFigures, limit = 8) =>
  profitOfServices(db, sql`earned.payouts`).select('service.name as service_name').limit(limit);

/** How many treatments of each category began. */
export const treatmentsByCategory = (db: FiguresDb, _asked: AskedFigures, limit = 8) => {
  const none = sql<number>`0`;
  return db
    .selectFrom('begun')
    .leftJoin('service', 'service.id', 'begun.treatment_type_id')
    .groupBy('service.category_id')
    .select([
      'service.category_id',
      categoryName.as('category_name'),
      count(sql`begun.treatments`).as('org_profit'),
      none.as('total_income'),
      none.as('total_expenses'),
      none.as('doctor_share'),
    ])
    .orderBy('org_profit', 'desc')
    .limit(limit);
};

/** What patients paid by service, in the asked currency alone: nothing is converted. */
export const revenueByService = (db: FiguresDb) =>
  db
    .selectFrom('money')
    .leftJoin('treated', 'treated.treatment_id', 'money.treatment_id')
    .leftJoin('service', 'service.id', 'treated.treatment_type_id')
    .where('money.role', '=', 'income')
    .where('money.is_foreign', '=', 0)
    .groupBy('treated.treatment_type_id')
    .select(['treated.treatment_type_id', 'service.name as service_name', total(sql`money.amount`).as('revenue')])
    .orderBy('revenue', 'desc');

export const LAB_EXPENSE_GROUP_ID = '__lab_work__';
export const LAB_EXPENSE_GROUP_NAME = 'أعمال مخبرية';
export const LAB_EXPENSE_COLOR = '#0d9488';

/** What was paid for lab work is a group of its own, whatever category it has. */
export const expenseByCategory = (db: FiguresDb, _asked: AskedFigures, limit = ALL) => {
  // Read from their index alone: each row of an expense would be another page of the database.
  const labWork = db.selectFrom('transaction_places').where('lab_work_item_id', '>', '').select('place');
  const spent = db
    .selectFrom('money')
    .where('money.role', '=', 'expense')
    .groupBy([sql`category_id`, sql`is_lab`])
    .select([
      'money.subject_id as category_id',
      sql<0 | 1>`money.place in ${labWork}`.as('is_lab'),
      sql<number>`sum(abs(money.amount))`.as('amount'),
    ]);
  const unlessLab = <T>(lab: string, other: RawBuilder<unknown>) =>
    sql<T>`case when spent.is_lab then ${lab} else ${other} end`;
  const groupName = sql`case when expense_categories.id is null then 'غير مصنفة' else expense_categories.name end`;
  return db
    .selectFrom(spent.as('spent'))
    .leftJoin('expense_categories', 'expense_categories.id', 'spent.category_id')
    .groupBy(sql`group_id`)
    .select([
      unlessLab<string | null>(LAB_EXPENSE_GROUP_ID, sql`expense_categories.id`).as('group_id'),
      unlessLab<string>(LAB_EXPENSE_GROUP_NAME, groupName).as('group_name'),
      unlessLab<string | null>(LAB_EXPENSE_COLOR, sql`expense_categories.hex_color`).as('hex_color'),
      total(sql`spent.amount`).as('total_expenses'),
    ])
    .orderBy('total_expenses', 'desc')
    .limit(limit);
};

/** Expenses for treatments, by service. */
export const expenseByTreatmentType = (db: FiguresDb, _asked: AskedFigures, limit = ALL) =>
  db
    .selectFrom('earned')
    .leftJoin('service', 'service.id', 'earned.treatment_type_id')
    .where('earned.absolute_expenses', 'is not', null)
    .groupBy('earned.treatment_type_id')
    .select([
      'earned.treatment_type_id as group_id',
      sql<string>`coalesce(service.name, 'غير معروف')`.as('group_name'),
      sql<string | null>`null`.as('hex_color'),
      total(sql`earned.absolute_expenses`).as('total_expenses'),
    ])
    .orderBy('total_expenses', 'desc')
    .limit(limit);

type SumsOfDoctors = SelectQueryBuilder<
  never,
  never,
  { doctor_id: string | null; org_profit: number; total_collected: number; doctor_profit: number }
>;

/** A treatment without a doctor, or with a nameless one, counts as the owner's. */
const byMember = (db: FiguresDb, sums: SumsOfDoctors) => {
  const hasName = sql`coalesce(user_profiles.first_name, '') || coalesce(user_profiles.last_name, '') <> ''`;
  return db
    .selectFrom(sums.as('sums'))
    .leftJoin('user_organization_associations', 'user_organization_associations.id', 'sums.doctor_id')
    .leftJoin('user_profiles', 'user_profiles.user_id', 'user_organization_associations.user_id')
    .groupBy(sql`member_id`)
    .select([
      sql<string | null>`case when ${hasName} then sums.doctor_id end`.as('member_id'),
      'user_profiles.first_name',
      'user_profiles.last_name',
      total(sql`sums.org_profit`).as('org_profit'),
      total(sql`sums.total_collected`).as('total_collected'),
      total(sql`sums.doctor_profit`).as('doctor_profit'),
    ]);
};

const NONE = sql<number>`0`;

/** By member: the clinic's profit from the member's treatments, and what patients paid for them. */
export const doctorEarnings = (db: FiguresDb) => {
  const sums = ofPatients(db)
    .groupBy('doctor_id')
    .select([
      'doctor_id',
      total(PROFIT).as('org_profit'),
      total(sql`earned.income`).as('total_collected'),
      NONE.as('doctor_profit'),
    ]);
  return byMember(db, sums as unknown as SumsOfDoctors);
};

const payoutsWhere = (db: FiguresDb, condition: RawBuilder<boolean>) => {
  const sums = db
    .selectFrom('money')
    .where('money.role', '=', 'payout')
    .where(condition)
    .groupBy('money.subject_id')
    .select([
      'money.subject_id as doctor_id',
      NONE.as('org_profit'),
      NONE.as('total_collected'),
      total(sql`money.amount`).as('doctor_profit'),
    ]);
  return byMember(db, sums as unknown as SumsOfDoctors);
};

/** What each member was paid for treatments. */
export const payouts = (db: FiguresDb) => payoutsWhere(db, sql`money.treatment_id is not null`);

/** What each member was paid for treatments that are there, and whose patients are the clinic's. */
export const payoutsForPatients = (db: FiguresDb) => {
  const known = db.selectFrom('treated').where('patient_id', 'is not', null).select('treatment_id');
  return payoutsWhere(db, sql`money.treatment_id in ${known}`);
};

/** The patients who paid most. All deleted patients count as one. */
export const topPatients = (db: FiguresDb, _asked: AskedFigures, limit = 10) => {
  const payers = db
    .selectFrom('money')
    .where('money.role', '=', 'income')
    .groupBy('money.subject_id')
    .select(['money.subject_id', total(sql`money.amount`).as('paid')]);
  const found = db
    .selectFrom(payers.as('payer'))
    .select([
      sql<string | null>`(select id from patient_profiles where id = payer.subject_id)`.as('patient_id'),
      'payer.paid',
    ])
    // Otherwise SQLite would look for each patient twice.
    .limit(ALL);
  // Names are read for the first ones alone.
  const first = db
    .selectFrom(found.as('payer'))
    .groupBy('patient_id')
    .select(['patient_id', total(sql`payer.paid`).as('total_paid')])
    .orderBy('total_paid', 'desc')
    .limit(limit);
  return db
    .selectFrom(first.as('payer'))
    .leftJoin('patient_profiles', 'patient_profiles.id', 'payer.patient_id')
    .select([
      'payer.patient_id',
      'patient_profiles.first_name',
      'patient_profiles.last_name',
      namesakeNumberExpr.as('patient_number'),
      'payer.total_paid',
    ])
    .orderBy('payer.total_paid', 'desc');
};

/** The treatments that began in the period, by status: always one row. */
export const treatmentStats = (db: FiguresDb) => {
  const sum = (column: 'upcoming' | 'ongoing' | 'done' | 'price') =>
    sql<number | null>`sum(${sql.ref(`begun.${column}`)})`;
  return db
    .selectFrom('begun')
    .select([
      count(sql`begun.treatments`).as('total_count'),
      sum('upcoming').as('upcoming_count'),
      sum('ongoing').as('ongoing_count'),
      sum('done').as('done_count'),
      sum('price').as('total_amount'),
      sql<number | null>`${sum('price')} / sum(begun.treatments)`.as('avg_amount'),
    ]);
};

export const mostPerformedTypes = (db: FiguresDb, _asked: AskedFigures, limit = ALL) =>
  db
    .selectFrom('begun')
    .leftJoin('service', 'service.id', 'begun.treatment_type_id')
    .select([
      'begun.treatment_type_id',
      'service.name as treatment_type_name',
      'service.category_name',
      'begun.treatments as treatment_count',
    ])
    .orderBy('treatment_count', 'desc')
    .limit(limit);

/** Whether amounts were converted, and how many couldn't be: always one row. */
export const currencyDataStatus = (db: FiguresDb) => {
  const countMoney = (condition: RawBuilder<unknown>) =>
    sql<number>`(select count(*) from money where money.is_foreign and ${condition})`;
  return db
    .selectFrom('begun')
    .select([
      sql<0 | 1>`${count(sql`begun.converted`)} > 0 or ${countMoney(sql`money.amount > 0`)} > 0`.as(
        'has_mixed_currencies',
      ),
      count(sql`begun.missing`).as('missing_treatment_conversions'),
      countMoney(sql`money.amount is null`).as('missing_transaction_conversions'),
    ]);
};
