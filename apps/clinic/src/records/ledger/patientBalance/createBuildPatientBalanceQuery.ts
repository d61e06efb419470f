import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { watchesTables } from '#/library/data/LiveQuery';
import { listOrNull } from '#/library/lists/selections';
import { treatmentChargeDateSql } from '#/records/money/chargeDateSql';
import { countedAmountSql, isCountedSql } from '#/records/money/treatmentPaymentSql';
import { readsBill, type TreatmentViewer } from '#/records/treatments/list/treatmentRows';
import { NOW, type TreatmentStatus, treatmentStatusesPredicate } from '#/records/treatments/status/treatmentStatus';
import { exclusiveEndOfLocalDate } from '#/utils/exclusiveEndOfLocalDate';

export type PatientBalanceFilters = {
  treatmentTypeIds?: readonly string[] | null;
  treatmentStatuses?: readonly TreatmentStatus[] | null;
  treatmentId?: string | null;
  /** The instants at which the first and the last day begin. */
  startDate: string | null;
  endDate: string | null;
};

export type PatientBalanceScope = {
  patientId: string;
  /** The treatment whose page is open; null on the patient's page. */
  treatmentId: string | null;
  filters: PatientBalanceFilters | null;
};

/** `total_…` are the amounts up to the end of the period, `period_…` those within it. */
export type PatientBalanceRow = {
  currency: string;
  total_cost: number;
  total_paid: number;
  period_cost: number;
  period_paid: number;
};

const all = (conditions: readonly (RawBuilder<unknown> | null | false)[]) =>
  sql.join(
    conditions.filter((condition) => condition !== null && condition !== false),
    sql` and `,
  );

/**
 * What a patient's treatments cost and what was paid, by currency. Only treatments whose whole bill the viewer reads
 * count: of others a part is missing on the device. The unary plus keeps SQLite from using an index that leads to the
 * whole clinic's treatments.
 */
export const createBuildPatientBalanceQuery = (
  { patientId, treatmentId, filters }: PatientBalanceScope,
  viewer: TreatmentViewer,
) => {
  const services = listOrNull(filters?.treatmentTypeIds);
  const statuses = listOrNull(filters?.treatmentStatuses);
  const chosenId = filters?.treatmentId;
  const start = filters?.startDate;
  const end = filters?.endDate && exclusiveEndOfLocalDate(filters.endDate);
  const countsCreditors = viewer.bills.others && !(treatmentId || chosenId || services || statuses);

  const isMatching = all([
    sql`treatments.patient_profile_id = ${patientId}`,
    treatmentId !== null && sql`treatments.id = ${treatmentId}`,
    chosenId ? sql`treatments.id = ${chosenId}` : null,
    services && sql`+treatments.treatment_type_id in (${sql.join(services)})`,
    statuses && treatmentStatusesPredicate(statuses, NOW),
    readsBill(viewer),
  ]);
  const isPaid = all([isCountedSql, sql`payment.amount is not null`, end ? sql`payment.paid_at < ${end}` : null]);
  // Rows after the period are excluded by `end` already.
  const isInPeriod = (instant: RawBuilder<unknown>) => (start ? sql`${instant} >= ${start}` : sql`1`);

  const rows = [
    sql`select treatments.currency, coalesce(treatments.amount, 0) as cost, 0 as paid,
        ${isInPeriod(treatmentChargeDateSql)} as is_in_period
      from treatments where ${isMatching} ${end ? sql`and ${treatmentChargeDateSql} < ${end}` : sql``}`,
    sql`select treatments.currency, 0, coalesce(${countedAmountSql}, 0), ${isInPeriod(sql`payment.paid_at`)}
      from treatments cross join transactions as payment
      where payment.treatment_id = treatments.id and ${isPaid} and ${isMatching}`,
    ...(countsCreditors
      ? [
          sql`select payment.currency, 0, payment.amount, ${isInPeriod(sql`payment.paid_at`)}
            from transactions as payment
            where payment.patient_profile_id = ${patientId} and +payment.treatment_id is null and ${isPaid}`,
        ]
      : []),
  ];
  return (db: Kysely<ClinicDatabase>) =>
    watchesTables(
      db
        .selectFrom(sql<PatientBalanceRow>`(${sql.join(rows, sql` union all `)})`.as('counted'))
        .select([
          'currency',
          sql<number>`sum(cost)`.as('total_cost'),
          sql<number>`sum(paid)`.as('total_paid'),
          sql<number>`sum(cost * is_in_period)`.as('period_cost'),
          sql<number>`sum(paid * is_in_period)`.as('period_paid'),
        ])
        .where('currency', 'is not', null)
        .groupBy('currency')
        .having(sql<boolean>`max(is_in_period)`)
        .orderBy('currency'),
      ['treatments', 'transactions', 'transaction_other_currency_amounts'],
    );
};
