import { LEGACY_SYP, REDENOMINATED_SYP } from '@quorvelane/domain/currencies';
import { isFixedSyrianPoundPair } from '@quorvelane/domain/syrianPounds';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { MEMBER_PAYMENT_KINDS, ORG_EXPENSE_KINDS, PATIENT_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, type QueryCreator, type RawBuilder, sql } from 'kysely';
import { among } from '#/library/data/among';
import { TRANSACTION_ID } from '#/records/ledger/transactionConditions';
import { amountInCurrencySql } from '#/records/money/convertedAmountSql';
import { memberShareSql } from '#/records/money/memberShare/memberCommissionSql';
import { paidForTreatmentSql } from '#/records/money/treatmentPaymentSql';
import {
  treatmentTypeCustomizationsByOrg,
  treatmentTypeNameExpr,
  treatmentTypeTranslationsByType,
} from '#/records/services/treatmentTypeNames';
import { TREATMENT_ID } from '#/records/treatments/list/treatmentOrderColumns';
import { type TreatmentStatus, treatmentStatusesPredicate } from '#/records/treatments/status/treatmentStatus';

/** The kinds of transactions that count as the clinic's income, its expenses, and payouts to members. */
const KINDS = { income: PATIENT_PAYMENT_KINDS, expense: ORG_EXPENSE_KINDS, payout: MEMBER_PAYMENT_KINDS };
type Role = keyof typeof KINDS;

/** The first or last instant of the period; null where it is unbounded. */
export type Bound = Date | null;

/** Which figures are asked for. */
export type AskedFigures = {
  organizationId: string;
  currency: string;
  start: Bound;
  end: Bound;
  /** The moment at which treatments are upcoming, ongoing or done. */
  at: string | RawBuilder<string>;
};

/** What was paid in the period, of the kinds that the figures add up. */
type Money = {
  role: Role;
  /** In the asked currency; null for a positive amount that can't be converted into it. */
  amount: number | null;
  /** Whether its own currency is another, which takes an exchange rate. */
  is_foreign: 0 | 1;
  treatment_id: string | null;
  /** The patient who paid, the category of the expense, or the member who was paid. */
  subject_id: string | null;
  /** The rowid of the transaction, by which indexes tell more of it without reading its row. */
  place: number;
};

/** `Money` added up by treatment, without deleted ones. A sum is null where the treatment had no such money. */
type Treated = {
  treatment_id: string;
  income: number | null;
  expenses: number | null;
  /** The expenses by their absolute amounts: some are stored as negative ones. */
  absolute_expenses: number | null;
  payouts: number | null;
  /** How many rows of money were added up. */
  payments: number;
  /** Null for whoever is no patient of the clinic. */
  patient_id: string | null;
  treatment_type_id: string | null;
  doctor_id: string | null;
  /** What the doctor earns by it, paid out or not; 0 for owners, who earn the clinic's profit. */
  member_share: number;
  /** Whether it began in the period, and whether it ended before the period did. */
  has_begun: 0 | 1;
  is_finished: 0 | 1;
  price: number;
};

/** `Treated` added up: by service, by doctor, by whether they began in the period, and by whose they are. */
type Earned = {
  treatment_type_id: string | null;
  doctor_id: string | null;
  has_begun: 0 | 1;
  /** 0 for treatments of people who are no patients of the clinic. */
  is_of_patient: 0 | 1;
  treatments: number;
  payments: number;
  income: number;
  expenses: number;
  /** Null where nothing was spent. */
  absolute_expenses: number | null;
  payouts: number;
  member_share: number;
  has_income_or_expenses: 0 | 1;
  price: number;
  finished_price: number;
  finished_income: number;
};

/** The treatments that began in the period, by service. */
type Begun = {
  treatment_type_id: string | null;
  treatments: number;
  upcoming: number;
  ongoing: number;
  done: number;
  price: number;
  /** How many have a price in another currency that could be converted, and how many one that couldn't. */
  converted: number;
  missing: number;
};

type Service = { id: string; name: string | null; category_id: string | null; category_name: string | null };

type Figures = ClinicDatabase & {
  transaction_places: ClinicDatabase['transactions'] & { place: number };
  money: Money;
  treated: Treated;
  earned: Earned;
  begun: Begun;
  service: Service;
};
export type FiguresDb = QueryCreator<Figures>;

const membersWhere = (condition: RawBuilder<unknown>) =>
  sql`(select id from user_organization_associations as member where ${condition})`;
const isOwner = sql`exists (select 1 from json_each(member.roles) as role where role.value = 'owner')`;
/** SQLite runs these subqueries once, not for each treatment, since they depend on none. */
const OWNERS = membersWhere(isOwner);
const OTHER_MEMBERS = membersWhere(sql`not ${isOwner}`);

export const isWithin = (instant: string, { start, end }: Pick<AskedFigures, 'start' | 'end'>): RawBuilder<boolean> => {
  const bounds = [
    ...(start ? [sql`${sql.ref(instant)} >= ${start.toISOString()}`] : []),
    ...(end ? [sql`${sql.ref(instant)} <= ${end.toISOString()}`] : []),
  ];
  return bounds.length > 0 ? sql`(${sql.join(bounds, sql` and `)})` : sql`true`;
};

const amountsOf = (row: 'payment' | 'treatments', currency: string) => {
  const [amount, own] = [sql.ref(`${row}.amount`), sql.ref(`${row}.currency`)];
  // Between the two Syrian pounds no rate is needed.
  const same = [
    currency,
    ...[LEGACY_SYP, REDENOMINATED_SYP].filter((pound) => isFixedSyrianPoundPair(pound, currency)),
  ];
  return {
    amount: sql<
      number | null
    >`coalesce(${amountInCurrencySql(row, sql.val(currency))}, case when ${amount} > 0 then null else 0 end)`,
    isForeign: sql<0 | 1>`coalesce(${own} not in (${sql.join(same)}), 0)`,
  };
};

/** This limit keeps SQLite from flattening a subquery, whose columns it would then compute at each of their uses. */
const ONCE = sql.lit(-1);

const moneyOf = (db: FiguresDb, asked: AskedFigures) => {
  const { amount, isForeign } = amountsOf('payment', asked.currency);
  const isOf = (role: Role) => sql<boolean>`payment.kind in ${among(KINDS[role])}`;
  const payments = db
    .selectFrom('transaction_places as transactions')
    // Also where the period has no beginning: it excludes what is not paid yet, and lets SQLite use
    // `transaction_order`.
    .where('transactions.paid_at', '>=', asked.start?.toISOString() ?? '')
    .where(isWithin('transactions.paid_at', { ...asked, start: null }))
    .where('transactions.organization_id', '=', asked.organizationId)
    .where(sql<boolean>`transactions.kind in ${among(Object.values(KINDS).flat())}`)
    .select([
      TRANSACTION_ID.as('id'),
      'transactions.kind',
      'transactions.amount',
      'transactions.currency',
      'transactions.treatment_id',
      'transactions.patient_profile_id',
      'transactions.payee_organization_association_id as payee_id',
      'transactions.expense_category_id as category_id',
      'transactions.place',
    ]);
  return db
    .selectFrom(payments.as('payment'))
    .where((eb) => eb.or([eb.not(isOf('payout')), sql<boolean>`+payment.payee_id in ${OTHER_MEMBERS}`]))
    .select([
      sql<Role>`case when ${isOf('income')} then 'income' when ${isOf('expense')} then 'expense' else 'payout' end`.as(
        'role',
      ),
      amount.as('amount'),
      isForeign.as('is_foreign'),
      'payment.treatment_id',
      sql<string | null>`case when ${isOf('income')} then payment.patient_profile_id
        when ${isOf('expense')} then payment.category_id else payment.payee_id end`.as('subject_id'),
      'payment.place',
    ]);
};

/** The sum of the money that has this role; null where there is none. */
export const sumOf = (role: Role, amount = sql`money.amount`) =>
  sql<number | null>`sum(case money.role when ${sql.lit(role)} then coalesce(${amount}, 0) end)`;

const treatedOf = (db: FiguresDb, asked: AskedFigures) => {
  // Not from the table `money`: a statement that needs only the treatments then never stores that one.
  const money = moneyOf(db, asked).where('payment.treatment_id', 'is not', null).limit(ONCE);
  const paid = db
    .selectFrom(money.as('money'))
    .groupBy('money.treatment_id')
    .select([
      sql<string>`money.treatment_id`.as('treatment_id'),
      sumOf('income').as('income'),
      sumOf('expense').as('expenses'),
      sumOf('expense', sql`abs(money.amount)`).as('absolute_expenses'),
      sumOf('payout').as('payouts'),
      sql<number>`count(*)`.as('payments'),
    ]);
  const found = db
    .selectFrom(paid.as('paid'))
    // By the index `treatment_earnings`, without reading rows: a left join would read them.
    .crossJoin('treatments')
    .where(sql`CAST(${sql.ref('treatments.id')} || '' as TEXT)`, '=', sql.ref('paid.treatment_id'))
    .selectAll('paid')
    .select([
      'paid.treatment_id as id',
      'treatments.patient_profile_id',
      'treatments.treatment_type_id',
      'treatments.assigned_organization_member_id as doctor_id',
      'treatments.assigned_organization_member_profit_share as profit_share',
      'treatments.assigned_organization_member_expense_share as expense_share',
      'treatments.starts_at',
      'treatments.ends_at',
      'treatments.amount',
      'treatments.currency',
    ])
    .limit(ONCE);
  const patients = sql`(select id from patient_profiles where organization_id = ${asked.organizationId})`;
  const price = amountInCurrencySql('treatments', sql.val(asked.currency));
  const [start, end] = [asked.start?.toISOString(), asked.end?.toISOString()];
  // What was paid before has been shared already. Its sum costs a search for each treatment.
  const paidBefore = start ? paidForTreatmentSql(PATIENT_PAYMENT_KINDS, { paidBefore: start }) : sql`0`;
  // In the treatment's own currency: its price and its payments are converted at the rates of different days.
  const paidWithin = paidForTreatmentSql(PATIENT_PAYMENT_KINDS, {
    paidFrom: start,
    where: end ? sql`payment.paid_at <= ${end}` : undefined,
  });
  const memberShare = memberShareSql({
    base: sql`income`,
    price: sql`case when income > 0 then max(amount - ${paidBefore}, 0)
      * case when currency = ${asked.currency} then 1 else income / ${paidWithin} end end`,
    expenses: sql`expenses`,
    profitShare: sql`profit_share`,
    expenseShare: sql`expense_share`,
  });
  const isFinished = asked.end ? sql`coalesce(ends_at <= ${asked.end.toISOString()}, 0)` : sql`ends_at is not null`;
  return db
    .selectFrom(found.as('treatments'))
    .select(['treatment_id', 'income', 'expenses', 'absolute_expenses', 'payouts', 'payments'])
    .select(['treatment_type_id', 'doctor_id'])
    .select([
      sql<string | null>`case when patient_profile_id in ${patients} then patient_profile_id end`.as('patient_id'),
      sql<number>`case when doctor_id not in ${OWNERS} then ${memberShare} else 0 end`.as('member_share'),
      sql<0 | 1>`coalesce(${isWithin('starts_at', asked)}, 0)`.as('has_begun'),
      sql<0 | 1>`${isFinished}`.as('is_finished'),
      sql<number>`coalesce(${price}, 0)`.as('price'),
    ]);
};

const total = (amount: RawBuilder<unknown>) => sql<number>`coalesce(sum(${amount}), 0)`;

const earnedOf = (db: FiguresDb) =>
  db
    .selectFrom('treated')
    .groupBy(['treatment_type_id', 'doctor_id', 'has_begun', sql`is_of_patient`])
    .select([
      'treatment_type_id',
      'doctor_id',
      'has_begun',
      sql<0 | 1>`patient_id is not null`.as('is_of_patient'),
      sql<number>`count(*)`.as('treatments'),
      total(sql`payments`).as('payments'),
      total(sql`income`).as('income'),
      total(sql`expenses`).as('expenses'),
      sql<number | null>`sum(absolute_expenses)`.as('absolute_expenses'),
      total(sql`payouts`).as('payouts'),
      total(sql`member_share`).as('member_share'),
      sql<0 | 1>`max(income is not null or expenses is not null)`.as('has_income_or_expenses'),
      total(sql`price`).as('price'),
      total(sql`is_finished * price`).as('finished_price'),
      total(sql`is_finished * income`).as('finished_income'),
    ]);

const begunOf = (db: FiguresDb, asked: AskedFigures) => {
  const { amount, isForeign } = amountsOf('treatments', asked.currency);
  const begun = db
    .selectFrom('treatments')
    .where(isWithin('treatments.starts_at', asked))
    .select([
      TREATMENT_ID.as('id'),
      'treatments.patient_profile_id',
      'treatments.treatment_type_id',
      'treatments.starts_at',
      'treatments.ends_at',
      'treatments.amount',
      'treatments.currency',
    ]);
  const priced = db
    .selectFrom(begun.as('treatments'))
    // A cross join keeps SQLite from beginning with the patients, and so from reading all of them.
    .crossJoin('patient_profiles')
    .whereRef('patient_profiles.id', '=', 'treatments.patient_profile_id')
    .where('patient_profiles.organization_id', '=', asked.organizationId)
    .select(['treatments.treatment_type_id', 'treatments.starts_at', 'treatments.ends_at'])
    .select([amount.as('price'), isForeign.as('is_foreign')])
    .limit(ONCE);
  const dates = { startsAt: 'treatments.starts_at', endsAt: 'treatments.ends_at' };
  const countOf = (condition: RawBuilder<unknown>) => sql<number>`count(case when ${condition} then 1 end)`;
  const countWith = (status: TreatmentStatus) => countOf(treatmentStatusesPredicate([status], asked.at, dates));
  return db
    .selectFrom(priced.as('treatments'))
    .groupBy('treatment_type_id')
    .select([
      'treatment_type_id',
      sql<number>`count(*)`.as('treatments'),
      countWith('upcoming').as('upcoming'),
      countWith('ongoing').as('ongoing'),
      countWith('done').as('done'),
      total(sql`price`).as('price'),
      countOf(sql`is_foreign and price > 0`).as('converted'),
      countOf(sql`is_foreign and price is null`).as('missing'),
    ]);
};

const servicesOf = (db: FiguresDb, { organizationId }: AskedFigures) =>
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
    ]);

/**
 * Begins a query that has these tables as common table expressions. They are materialised: each is computed once,
 * however many figures read it.
 */
export const withFigures = (db: Kysely<ClinicDatabase>, asked: AskedFigures) => {
  const figures = db as unknown as FiguresDb;
  return db
    .with(
      (table) => table('money').materialized(),
      () => moneyOf(figures, asked),
    )
    .with(
      (table) => table('treated').materialized(),
      () => treatedOf(figures, asked),
    )
    .with(
      (table) => table('earned').materialized(),
      () => earnedOf(figures),
    )
    .with(
      (table) => table('begun').materialized(),
      () => begunOf(figures, asked),
    )
    .with(
      (table) => table('service').materialized(),
      () => servicesOf(figures, asked),
    );
};
