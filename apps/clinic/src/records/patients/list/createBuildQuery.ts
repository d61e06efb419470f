import type { ClinicDatabase } from '@quorvelane/domain/tables';
import {
  LEAST_AMOUNT,
  PATIENT_CREDIT_DEPOSIT_KINDS,
  PATIENT_CREDIT_WITHDRAWAL_KINDS,
  PATIENT_PAYMENT_KINDS,
} from '@quorvelane/domain/transactionKinds';
import {
  type ExpressionBuilder,
  type Kysely,
  type OrderByItemBuilder,
  type RawBuilder,
  type SelectQueryBuilder,
  sql,
} from 'kysely';
import { jsonArrayFrom } from 'kysely/helpers/sqlite';
import { among } from '#/library/data/among';
import type { DbHelpers } from '#/library/data/dbHelpers';
import { type Completed, completedList } from '#/library/lists/paging/completedList';
import type { ListQuery } from '#/library/lists/paging/ListQuery';
import type { Weekday } from '#/library/locale/getWeekStartsOn';
import { creditEffectiveCurrencySql, creditSignedAmountSql } from '../patientCreditSql';
import { getAgePredicate } from './agePredicate';
import { getAppointmentDateRange, type Period } from './appointmentPeriods';
import type { PatientQueryRow } from './decodePatientRow';
import type { PatientFilters } from './patientFilters';
import { patientLists } from './patientLists';
import type { PatientSortKey } from './patientSorts';

/*
 * The query behind the list of patients, for clinics with tens of thousands of them. It has two steps, which
 * `completedList` puts together:
 * 1. A query of ids filters and sorts. Each filter adds one condition, mostly a subquery, and only the filters in use do.
 * 2. For the patients of one page, the rest of a row is read: labels, phone numbers, credit.
 *
 * Like all query builders here, `createBuildQuery(filters, ...)` returns a function of the database, so the same query
 * serves the live list, its count and the export.
 */

const LEAST = sql.lit(LEAST_AMOUNT);

type Patient = ExpressionBuilder<ClinicDatabase, 'patient_profiles'>;

const CREDIT_KINDS = among([...PATIENT_CREDIT_DEPOSIT_KINDS, ...PATIENT_CREDIT_WITHDRAWAL_KINDS]);

/** A patient's credit by currency; negative where more was used than deposited. */
const creditsOf = (row: Patient) =>
  row
    .selectFrom('transactions')
    .whereRef('transactions.patient_profile_id', '=', 'patient_profiles.id')
    .where('transactions.paid_at', 'is not', null)
    .where(sql<boolean>`transactions.kind in ${CREDIT_KINDS}`)
    .groupBy(creditEffectiveCurrencySql)
    .select([creditEffectiveCurrencySql.as('currency'), sql<number>`sum(${creditSignedAmountSql})`.as('amount')]);

/** Whether the member may read treatments with all their payments: their own, and those of others. */
export type ReadableBills = { memberId: string | null; own: boolean; others: boolean };

/**
 * What is left to pay, by patient and currency. A payment counts in its treatment's currency. Treatments whose payments
 * the member can't read are left out: they would look unpaid. Most treatments are fully paid, and grouping them would
 * cost the most, so the inner query drops them first; `limit -1` keeps SQLite from merging the two queries into one.
 */
const debtsIn = (bills: ReadableBills, where = sql<boolean>`true`) => sql<{
  currency: string;
  amount: number;
}>`(select patient_profile_id, currency, sum(amount) as amount from (
    select patient_profile_id, currency, coalesce(amount, 0) - coalesce((select sum(amount) from transactions
      where treatment_id = treatments.id and paid_at is not null and +kind in ${among(PATIENT_PAYMENT_KINDS)}), 0) as amount
    from treatments
    where case when assigned_organization_member_id = ${bills.memberId}
      then ${sql.lit(bills.own)} else ${sql.lit(bills.others)} end and ${where}
    order by id limit -1
  ) where amount <> 0 group by patient_profile_id, currency having sum(amount) >= ${LEAST})`;

/** What one patient still owes, by currency. */
export const createBuildPatientDebtsQuery = (patientId: string, bills: ReadableBills) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom(debtsIn(bills, sql`patient_profile_id = ${patientId}`).as('debts'))
    .select(['debts.currency', 'debts.amount']);

const debtorsOf = (primaryCurrency: string, bills: ReadableBills) => sql<{
  patient_profile_id: string;
  remaining_amounts_json: string;
  in_primary: number;
  in_another: number;
}>`(select patient_profile_id,
    json_group_array(json_object('currency', currency, 'amount', amount)) as remaining_amounts_json,
    max(case when currency = ${primaryCurrency} then amount else -1 end) as in_primary,
    max(case when currency = ${primaryCurrency} then -1 else amount end) as in_another
  from ${debtsIn(bills)} group by patient_profile_id)`;

const hasAppointmentWithin = ({ start, end }: Period) => sql<boolean>`patient_profiles.id in (
  select patient_profile_id from patient_appointments where starts_at >= ${start} and starts_at < ${end})`;

const firstAppointmentWithin = ({ start, end }: Period) => sql`(select min(starts_at) from patient_appointments
  where patient_profile_id = patient_profiles.id and starts_at >= ${start} and starts_at < ${end})`;

const hasNothingUnfinished = (now: string) => sql<boolean>`not exists (select 1 from treatments
  where patient_profile_id = patient_profiles.id and (ends_at is null or ends_at > ${now}))`;

/** A cheap condition before the credit is summed, because most patients never had any. */
const hasEverPaidAhead = sql<boolean>`exists (select 1 from transactions
  where patient_profile_id = patient_profiles.id and kind in ${among(PATIENT_CREDIT_DEPOSIT_KINDS)} and paid_at is not null)`;

const isTreatedByAnyOf = (memberIds: readonly string[]) => {
  const members = sql`(${sql.join(memberIds)})`;
  return sql<boolean>`patient_profiles.id in (
    select patient_profile_id from treatments where assigned_organization_member_id in ${members}
    union all
    select patient_profile_id from patient_appointments where assigned_organization_member_id in ${members})`;
};

const hasAnyLabelOf = (labelIds: readonly string[]) => sql<boolean>`patient_profiles.id in (
  select patient_profile_id from patient_profile_label_associations
  where patient_profile_label_id in (${sql.join(labelIds)}))`;

const getGenderPredicate = (genders: readonly string[]) => {
  const gender = sql.ref('patient_profiles.gender');
  const known = genders.filter((value) => value !== 'unset');
  const accepted = [
    ...(known.length > 0 ? [sql`${gender} in (${sql.join(known)})`] : []),
    ...(genders.includes('unset') ? [sql`${gender} is null`, sql`${gender} = ''`] : []),
  ];
  return sql<boolean>`(${sql.join(accepted, sql` or `)})`;
};

type Direction = (order: OrderByItemBuilder) => OrderByItemBuilder;
type Term = [value: RawBuilder<unknown>, direction: Direction];

const ascending: Direction = (order) => order.asc();
const ascendingNullsLast: Direction = (order) => order.asc().nullsLast();
/** In descending order, SQLite sorts null last anyway. */
const descending: Direction = (order) => order.desc();

/** The most significant term comes first. */
const getSortOrderBys = (sort: PatientSortKey, now: string, period: Period | undefined): readonly Term[] => {
  const updated: Term = [sql.ref('patient_profiles.updated_at'), descending];
  const created = sql.ref('patient_profiles.created_at');
  const recent: readonly Term[] = [updated, [created, descending]];
  const lastEnd = sql`(select max(ends_at) from treatments
    where patient_profile_id = patient_profiles.id and ends_at <= ${now})`;
  switch (sort) {
    case 'recentlyAdded':
      return [[created, descending]];
    case 'oldestAdded':
      return [[created, ascending]];
    case 'largestOutstanding':
      return [[sql.ref('debtors.in_primary'), descending], [sql.ref('debtors.in_another'), descending], updated];
    case 'oldestTreatmentEnd':
      return [[lastEnd, ascendingNullsLast], ...recent];
    case 'newestTreatmentEnd':
      return [[lastEnd, descending], ...recent];
    case 'earliestAppointment':
      return period ? [[firstAppointmentWithin(period), ascendingNullsLast], ...recent] : recent;
    default:
      return recent;
  }
};

type Ids = SelectQueryBuilder<ClinicDatabase, 'patient_profiles', { id: string }>;

/** All tables that the query may read, with any filter. A change in one of them runs it again. */
export const PATIENT_LIST_TABLES = [
  'patient_profiles',
  'patient_phone_numbers',
  'patient_profile_label_associations',
  'patient_profile_labels',
  'treatments',
  'transactions',
  'transaction_other_currency_amounts',
  'patient_appointments',
] as const;

/** A clinic's patients with all columns that the list shows, filtered and sorted. */
export const createBuildQuery =
  (
    filters: PatientFilters,
    organizationId: string,
    sort: PatientSortKey,
    weekStartsOn: Weekday,
    primaryCurrency: string,
    bills: ReadableBills,
  ) =>
  (db: Kysely<ClinicDatabase>, _dialect: 'sqlite3', dbHelpers: DbHelpers): ListQuery<PatientQueryRow> => {
    const now = new Date();
    const period = getAppointmentDateRange(filters, weekStartsOn, now);
    const age = getAgePredicate(filters, now);
    const { treatmentCompleted, overdue, hasBalance, assignedToMemberIds, labelIds, gender } = filters;

    let ids: Ids = db
      .selectFrom('patient_profiles')
      .select('patient_profiles.id')
      .where('patient_profiles.organization_id', '=', organizationId)
      .where('patient_profiles.archived_at', filters.archived ? 'is not' : 'is', null);
    if (hasBalance) {
      ids = ids
        .where(hasEverPaidAhead)
        .where((row) => row.exists(creditsOf(row).having(sql`sum(${creditSignedAmountSql})`, '>=', LEAST)));
    }
    if (treatmentCompleted) ids = ids.where(hasNothingUnfinished(now.toISOString()));
    if (period) ids = ids.where(hasAppointmentWithin(period));
    if (assignedToMemberIds) ids = ids.where(isTreatedByAnyOf(assignedToMemberIds));
    if (labelIds) ids = ids.where(hasAnyLabelOf(labelIds));
    if (age) ids = ids.where(age);
    if (gender) ids = ids.where(getGenderPredicate(gender));
    if (overdue) {
      ids = ids
        .innerJoin(debtorsOf(primaryCurrency, bills).as('debtors'), 'debtors.patient_profile_id', 'patient_profiles.id')
        .select('debtors.remaining_amounts_json') as unknown as Ids;
    }
    // The id makes the order unique. Otherwise, patients who were imported together, and so have equal times, might
    // swap places.
    const terms: readonly Term[] = [
      ...getSortOrderBys(sort, now.toISOString(), period),
      [sql.ref('patient_profiles.id'), ascending],
    ];
    terms.forEach(([value, direction], index) => {
      ids = ids.select(value.as(`sort_${index}`)).orderBy(sql.ref(`sort_${index}`), direction) as Ids;
    });

    return completedList(ids, (found) => {
      let rows = db
        .selectFrom(found.as('found'))
        .innerJoin('patient_profiles', 'patient_profiles.id', 'found.id')
        .selectAll('patient_profiles')
        .select((row) => {
          const patient = row as unknown as Patient;
          return [
            'patient_profiles.id as key',
            ...patientLists(patient, dbHelpers),
            jsonArrayFrom(creditsOf(patient).having(sql`abs(sum(${creditSignedAmountSql}))`, '>=', LEAST)).as(
              'credit_balances_json',
            ),
            ...(overdue ? [sql.ref('found.remaining_amounts_json').as('remaining_amounts_json')] : []),
            ...(treatmentCompleted ? [sql.lit(0).as('remaining_treatments')] : []),
          ];
        });
      terms.forEach(([, direction], index) => {
        rows = rows.orderBy(sql.ref(`found.sort_${index}`), direction);
      });
      return rows as unknown as Completed<PatientQueryRow>;
    });
  };
