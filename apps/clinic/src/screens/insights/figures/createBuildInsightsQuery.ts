import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely, SelectQueryBuilder } from 'kysely';
import { jsonArrayFrom } from 'kysely/helpers/sqlite';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { NOW } from '#/records/treatments/status/treatmentStatus';
import * as figures from './figures';
import { type Bound, type FiguresDb, withFigures } from './withFigures';

const PANELS = {
  kpi: figures.headline,
  profitByCategory: figures.profitByCategory,
  profitByTreatmentType: figures.profitByTreatmentType,
  expenseByCategory: figures.expenseByCategory,
  expenseByTreatmentType: figures.expenseByTreatmentType,
  doctorPerformance: figures.doctorPerformance,
  topPatients: figures.topPatients,
  treatmentStats: figures.treatmentStats,
  mostPerformedTypes: figures.mostPerformedTypes,
  currencyDataStatus: figures.currencyDataStatus,
};
type Panels = typeof PANELS;

/** The rows of each panel. */
export type InsightsFigures = {
  [Name in keyof Panels]: ReturnType<Panels[Name]> extends SelectQueryBuilder<infer _Db, infer _Table, infer Row>
    ? Row[]
    : never;
};

/**
 * All that the insights show, in one statement, which reads the period's money and treatments once: a query for each
 * panel would do so ten times. The result is one row, with each panel's rows as JSON. Memoised, since each panel asks
 * for it, and building the SQL takes time.
 */
export const createBuildInsightsQuery = rememberBuilders(
  (organizationId: string, currency: string, start: Bound, end: Bound) => (db: Kysely<ClinicDatabase>) => {
    const asked = { organizationId, currency, start, end, at: NOW };
    const rows = Object.entries(PANELS).map(([name, panel]) =>
      jsonArrayFrom(panel(db as unknown as FiguresDb, asked) as SelectQueryBuilder<FiguresDb, never, object>)
        .$castTo<string>()
        .as(name as keyof Panels),
    );
    return withFigures(db, asked).selectNoFrom(rows);
  },
);
