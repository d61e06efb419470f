import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely, SelectQueryBuilder } from 'kysely';
import * as figures from './figures';
import { type AskedFigures, type Bound, type FiguresDb, withFigures } from './withFigures';

/** One figure alone, for a clinic, a currency and a period. */
const alone =
  <Row, More extends unknown[]>(
    // biome-ignore lint/suspicious/noExplicitAny: each figure reads tables of its own
    figure: (db: FiguresDb, asked: AskedFigures, ...more: More) => SelectQueryBuilder<any, any, Row>,
  ) =>
  (organizationId: string, currency: string, start: Bound, end: Bound, ...more: More) =>
  (db: Kysely<ClinicDatabase>) => {
    const asked = { organizationId, currency, start, end };
    const rows = figure(db as unknown as FiguresDb, asked, ...more) as SelectQueryBuilder<
      ClinicDatabase,
      never,
      object
    >;
    const query = withFigures(db, asked)
      .with('figure', () => rows)
      .selectFrom('figure')
      .selectAll();
    return query as unknown as SelectQueryBuilder<ClinicDatabase, never, Row>;
  };

export const createBuildKPIQuery = alone(figures.headline);
export const createBuildProfitByCategoryQueryFull = alone(figures.profitByCategory);
export const createBuildProfitByTreatmentTypeQuery = alone(figures.profitByTreatmentType);
export const createBuildProfitByServiceQuery = alone(figures.profitByService);
export const createBuildProfitByCategoryQuery = alone(figures.treatmentsByCategory);
export const createBuildRevenueByServiceQuery = alone(figures.revenueByService);
export const createBuildExpenseByCategoryQuery = alone(figures.expenseByCategory);
export const createBuildExpenseByTreatmentTypeQuery = alone(figures.expenseByTreatmentType);
export const createBuildDoctorPerformanceQuery = alone(figures.doctorPerformance);
export const createBuildTopPatientsQuery = alone(figures.topPatients);
export const createBuildTreatmentStatsQuery = alone(figures.treatmentStats);
export const createBuildCurrencyDataStatusQuery = alone(figures.currencyDataStatus);
