import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type SelectQueryBuilder, sql } from 'kysely';
import { jsonArrayFrom } from 'kysely/helpers/sqlite';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import * as figures from './figures';
import { type Bound, type FiguresDb, withFigures } from './withFigures';

/** The current minute by SQLite's clock. As a parameter, it would change the query each minute. */
const THIS_MINUTE = sql<string>`strftime('%Y-%m-%dT%H:%M:00.000Z', 'now')`;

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
    const asked = { organizationId, currency, start, end, at: THIS_MINUTE };
    const rows = Object.entries(PANELS).map(([name, panel]) =>
      jsonArrayFrom(panel(db as unknown as FiguresDb, asked) as SelectQueryBuilder<FiguresDb, never, object>)
        .$castTo<string>()
        .as(name as keyof Panels),
    );
    return withFigures(db, asked).selectNoFrom(rows);
  },
);
