/*
 * Builds the queries behind the insights figures, in two stages: the first call fixes the clinic,
 * the period and, for most of them, the currency, and the function it returns takes the database.
 * A figure's select is placed in a statement begun by withFigures and read back whole under the
 * name "figure". Two of the queries instead take their rows from the combined insights query, yet
 * still compile to a statement of their own. The calendar of appointments goes straight to the
 * tables and needs none of this.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type SelectQueryBuilder, sql } from 'kysely';
import type { DbHelpers } from '#/library/data/dbHelpers';
import type { Executable } from '#/library/data/LiveQuery';
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import { getTreatmentStatusQueryBoundary } from '#/records/treatments/status/treatmentStatus';
import { createBuildInsightsQuery, type InsightsFigures } from './createBuildInsightsQuery';
import * as figures from './figures';
import { type AskedFigures, type Bound, type FiguresDb, isWithin, withFigures } from './withFigures';

/**
 * Passes the same asked values to the figure and to withFigures, so the select and the statement
 * around it agree on clinic, currency, period and status boundary.
 */
const buildAlone =
  <Row>(
    asked: AskedFigures,
    // biome-ignore lint/suspicious/noExplicitAny: each figure reads tables of its own
    figure: (db: FiguresDb, asked: AskedFigures) => SelectQueryBuilder<any, any, Row>,
  ) =>
  (db: Kysely<ClinicDatabase>) => {
    // The cast changes the type alone, and building a select runs nothing. Names the figure reads
    // have to resolve only later, inside the statement that withFigures begins.
    const rows = figure(db as unknown as FiguresDb, asked) as SelectQueryBuilder<ClinicDatabase, never, object>;
    const query = withFigures(db, asked)
      .with('figure', () => rows)
      .selectFrom('figure')
      .selectAll();
    // Selecting everything from the one expression keeps the figure's columns, so its row type is
    // put back here after being widened to object above.
    return query as unknown as SelectQueryBuilder<ClinicDatabase, never, Row>;
  };

/** Makes the query of one figure alone, by clinic, currency and period. */
const alone =
  <Row, More extends unknown[]>(
    // biome-ignore lint/suspicious/noExplicitAny: each figure reads tables of its own
    figure: (db: FiguresDb, asked: AskedFigures, ...more: More) => SelectQueryBuilder<any, any, Row>,
  ) =>
  (organizationId: string, currency: string, start: Bound, end: Bound, ...more: More) =>
    buildAlone({ organizationId, currency, start, end, at: getTreatmentStatusQueryBoundary() }, (db, asked) =>
      figure(db, asked, ...more),
    );

/**
 * Makes the query of one figure that is put together from several statements. Live queries are told apart by their SQL,
 * so it names that of a panel of its own.
 */
const partOf = <Row>(panel: Parameters<typeof alone>[0], read: (figures: InsightsFigures) => Row[]) => {
  const createBuildPanel = alone(panel);
  return (...asked: Parameters<typeof createBuildInsightsQuery>) =>
    (db: Kysely<ClinicDatabase>): Executable<Row> => ({
      // This SQL identifies the panel but is not what execute runs. Without it, two panels that
      // share the combined query would look alike to live queries.
      compile: () => createBuildPanel(...asked)(db).compile(),
      // Each result of the combined query yields an array of rows, and flatMap joins them: an
      // empty array adds no row.
      execute: async () => (await createBuildInsightsQuery(...asked)(db).execute()).flatMap(read),
    });
};

/**
 * There is one kpi object per result, so it is wrapped in an array to come out as a single row.
 */
export const createBuildKPIQuery = partOf(figures.earnings, ({ kpi }) => [kpi]);
export const createBuildProfitByCategoryQueryFull = alone(figures.profitByCategory);
export const createBuildProfitByTreatmentTypeQuery = alone(figures.profitByTreatmentType);
export const createBuildProfitByServiceQuery = alone(figures.profitByService);
/**
 * Reads treatmentsByCategory; profitByCategory is behind the query whose name ends in Full.
 */
export const createBuildProfitByCategoryQuery = alone(figures.treatmentsByCategory);
export const createBuildRevenueByServiceQuery = alone(figures.revenueByService);
export const createBuildExpenseByCategoryQuery = alone(figures.expenseByCategory);
export const createBuildExpenseByTreatmentTypeQuery = alone(figures.expenseByTreatmentType);
export const createBuildDoctorPerformanceQuery = partOf(
  figures.doctorEarnings,
  ({ doctorPerformance }) => doctorPerformance,
);
export const createBuildTopPatientsQuery = alone(figures.topPatients);
/**
 * Unlike the queries made by alone, this one lets the caller set the status boundary. The default
 * is worked out anew on each call.
 */
export const createBuildTreatmentStatsQuery = (
  organizationId: string,
  currency: string,
  start: Bound,
  end: Bound,
  at = getTreatmentStatusQueryBoundary(),
) => buildAlone({ organizationId, currency, start, end, at }, figures.treatmentStats);
export const createBuildCurrencyDataStatusQuery = alone(figures.currencyDataStatus);

/**
 * The caller gives no currency here, and the limit travels to the figure as its extra argument,
 * undefined when left out.
 */
export const createBuildMostPerformedTreatmentTypesQuery = (
  organizationId: string,
  start: Bound,
  end: Bound,
  limit?: number,
) => alone(figures.mostPerformedTypes)(organizationId, '', start, end, limit);

/** How many appointments the clinic has on each day, in UTC, that has any. */
export const createBuildAppointmentsCalendarQuery =
  (organizationId: string, start: Bound, end: Bound) =>
  (db: Kysely<ClinicDatabase>, _dialect: PowerSyncSystem['dialect'], { utcDate }: DbHelpers) =>
    db
      .selectFrom('patient_appointments')
      .innerJoin('patient_profiles', 'patient_profiles.id', 'patient_appointments.patient_profile_id')
      .where('patient_profiles.organization_id', '=', organizationId)
      .where('patient_appointments.canceled_at', 'is', null)
      .where(isWithin('patient_appointments.starts_at', { start, end }))
      .groupBy(sql`date`)
      .select((row) => [
        utcDate(row.ref('patient_appointments.starts_at')).as('date'),
        row.fn.countAll<number>().as('count'),
      ])
      .orderBy('date');
