import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type SelectQueryBuilder, sql } from 'kysely';
import { jsonArrayFrom } from 'kysely/helpers/sqlite';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import * as figures from './figures';
import { type Bound, type FiguresDb, withFigures } from './withFigures';

/** As the database works it out: with a time from here, each minute would ask another question. */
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
 * All that the insights show, in one statement: it reads the period's money and treatments once, the panels' own
 * queries would do so ten times. One row, with each panel's rows as JSON. Remembered, as each panel asks for it, and the
 * text takes its time to make.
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
