import { LEGACY_SYP, REDENOMINATED_SYP } from '@quorvelane/domain/currencies';
import { isFixedSyrianPoundPair } from '@quorvelane/domain/syrianPounds';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { MEMBER_PAYMENT_KINDS, ORG_EXPENSE_KINDS, PATIENT_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, type QueryCreator, type RawBuilder, sql } from 'kysely';
import { among } from '../../../library/data/among';
import { TRANSACTION_ID } from '../../../records/ledger/transactionConditions';
import { amountInCurrencySql } from '../../../records/money/convertedAmountSql';
import {
  treatmentTypeCustomizationsByOrg,
  treatmentTypeNameExpr,
  treatmentTypeTranslationsByType,
} from '../../../records/services/treatmentTypeNames';
import { TREATMENT_ID } from '../../../records/treatments/list/treatmentOrderColumns';

/** How money counts for the clinic. */
const KINDS = { income: PATIENT_PAYMENT_KINDS, expense: ORG_EXPENSE_KINDS, payout: MEMBER_PAYMENT_KINDS };
type Role = keyof typeof KINDS;

/** An end of the period, which belongs to it; null is unbounded. */
export type Bound = Date | null;

export type AskedFigures = { organizationId: string; currency: string; start: Bound; end: Bound };

/** Whether a rate was needed, or would be. */
type Foreign = { is_foreign: 0 | 1 };

/** What was paid in the period, of the kinds that the figures add up. */
type Money = Foreign & {
  role: Role;
  /** In the asked currency; null where there is one that can't be told in it. */
  amount: number | null;
  treatment_id: string | null;
  /** The patient who paid, the expense itself, or the member who was paid. */
  subject_id: string | null;
};
/** The same by treatment. A sum is null where the treatment had no such money. */
type Paid = {
  treatment_id: string;
  income: number | null;
  expenses: number | null;
  absolute_expenses: number | null;
  payouts: number | null;
};
/** Of treatments of the clinic's patients. */
type Known = Omit<Paid, 'absolute_expenses'> & {
  patient_id: string;
  treatment_type_id: string | null;
  doctor_id: string | null;
  profit_share: number | null;
  expense_share: number | null;
  starts_at: string | null;
  ends_at: string | null;
  price: number | null;
};
/** The treatments that began in the period. */
type Started = Foreign & {
  treatment_type_id: string | null;
  starts_at: string | null;
  ends_at: string | null;
  price: number | null;
};
type Service = { id: string; name: string | null; category_id: string | null; category_name: string | null };

type Figures = ClinicDatabase & { money: Money; paid: Paid; known: Known; started: Started; service: Service };
export type FiguresDb = QueryCreator<Figures>;

const membersWhere = (condition: RawBuilder<unknown>) =>
  sql`(select id from user_organization_associations as member where ${condition})`;
const isOwner = sql`exists (select 1 from json_each(member.roles) as role where role.value = 'owner')`;
/** As lists, each is read once, not once for each treatment. */
export const OWNERS = membersWhere(isOwner);
const OTHER_MEMBERS = membersWhere(sql`not ${isOwner}`);

export const isWithin = (instant: string, { start, end }: AskedFigures): RawBuilder<boolean> => {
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

const moneyOf = (db: FiguresDb, asked: AskedFigures) => {
  const { amount, isForeign } = amountsOf('payment', asked.currency);
  const isOf = (role: Role) => sql<boolean>`payment.kind in ${among(KINDS[role])}`;
  const payments = db
    .selectFrom('transactions')
    // Without a beginning, too: this leaves out what is not paid yet, and finds the rest in `transaction_order`.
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
        when ${isOf('expense')} then payment.id else payment.payee_id end`.as('subject_id'),
    ]);
};

/** What money of a role adds up to; null where there is none. */
export const sumOf = (role: Role, amount = sql`money.amount`) =>
  sql<number | null>`sum(case money.role when ${sql.lit(role)} then coalesce(${amount}, 0) end)`;

const paidOf = (db: FiguresDb) =>
  db
    .selectFrom('money')
    .where('money.treatment_id', 'is not', null)
    .groupBy('money.treatment_id')
    .select([
      sql<string>`money.treatment_id`.as('treatment_id'),
      sumOf('income').as('income'),
      sumOf('expense').as('expenses'),
      sumOf('expense', sql`abs(money.amount)`).as('absolute_expenses'),
      sumOf('payout').as('payouts'),
    ]);

const ofClinic = ({ organizationId }: AskedFigures) =>
  sql<boolean>`patient_profiles.id = treatments.patient_profile_id and patient_profiles.organization_id = ${organizationId}`;

// Cross joins keep SQLite from beginning with the patients, and so from reading all of them.
const knownOf = (db: FiguresDb, asked: AskedFigures) =>
  db
    .selectFrom('paid')
    .crossJoin('treatments')
    .crossJoin('patient_profiles')
    .whereRef('treatments.id', '=', 'paid.treatment_id')
    .where(ofClinic(asked))
    .select([
      'paid.treatment_id',
      'paid.income',
      'paid.expenses',
      'paid.payouts',
      'patient_profiles.id as patient_id',
      'treatments.treatment_type_id',
      'treatments.assigned_organization_member_id as doctor_id',
      'treatments.assigned_organization_member_profit_share as profit_share',
      'treatments.assigned_organization_member_expense_share as expense_share',
      'treatments.starts_at',
      'treatments.ends_at',
      amountsOf('treatments', asked.currency).amount.as('price'),
    ]);

const startedOf = (db: FiguresDb, asked: AskedFigures) => {
  const { amount, isForeign } = amountsOf('treatments', asked.currency);
  return db
    .selectFrom(
      db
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
        ])
        .as('treatments'),
    )
    .crossJoin('patient_profiles')
    .where(ofClinic(asked))
    .select([
      'treatments.treatment_type_id',
      'treatments.starts_at',
      'treatments.ends_at',
      amount.as('price'),
      isForeign.as('is_foreign'),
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
 * A query that can read the period's `money`, what was `paid` for each treatment, which of these are `known`, the
 * treatments that `started`, and each `service`. What it uses of them is read once, however many figures need it.
 */
export const withFigures = (db: Kysely<ClinicDatabase>, asked: AskedFigures) => {
  const figures = db as unknown as FiguresDb;
  return db
    .with(
      (table) => table('money').materialized(),
      () => moneyOf(figures, asked),
    )
    .with(
      (table) => table('paid').materialized(),
      () => paidOf(figures),
    )
    .with(
      (table) => table('known').materialized(),
      () => knownOf(figures, asked),
    )
    .with(
      (table) => table('started').materialized(),
      () => startedOf(figures, asked),
    )
    .with(
      (table) => table('service').materialized(),
      () => servicesOf(figures, asked),
    );
};
