/*
 * Builds one SQL statement that answers all the money panels together. Its single row has a JSON
 * column for each panel; the panel's query comes from `moneyQueries` and is nested in the
 * statement that `withMoneyOfPeriod` starts. The columns are typed as strings, while
 * `InsightsMoney` describes the rows inside them, so the text has to be parsed before that type
 * fits.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely, SelectQueryBuilder } from 'kysely';
import type { DbHelpers } from '../../../library/data/dbHelpers';
import type { PowerSyncSystem } from '../../../library/data/PowerSyncSystem';
import { type Bound, type FiguresDb, withMoneyOfPeriod } from './moneyOfPeriod';
import * as queries from './moneyQueries';

/**
 * Takes the row type from the builder that a query function returns, so a column added to its
 * select shows up here without a second declaration.
 */
type RowsOf<Create extends (...given: never[]) => SelectQueryBuilder<never, never, unknown>> =
  ReturnType<Create> extends SelectQueryBuilder<infer _Db, infer _Table, infer Row> ? Row[] : never;

/** The rows of all panels that show money. */
export type InsightsMoney = {
  kpi: RowsOf<typeof queries.headline>;
  profitByCategory: RowsOf<typeof queries.profitByCategory>;
  profitByTreatmentType: RowsOf<typeof queries.profitByTreatmentType>;
  expenseByCategory: RowsOf<typeof queries.expenseByCategory>;
  expenseByTreatmentType: RowsOf<typeof queries.expenseByTreatmentType>;
  doctorPerformance: RowsOf<typeof queries.doctorPerformance>;
  topPatients: RowsOf<typeof queries.topPatients>;
};

/** All sums of money that the insights show, in one statement: each reads the period's money only once. */
export const createBuildInsightsMoneyQuery =
  (organizationId: string, currency: string, start: Bound, end: Bound) =>
  (db: Kysely<ClinicDatabase>, _dialect: PowerSyncSystem['dialect'], dbHelpers: DbHelpers) => {
    const { jsonArrayFrom } = dbHelpers;
    // A change of types alone, with the same `db` behind it.
    const figures = db as unknown as FiguresDb;
    // Nothing ties these aliases to the keys of `InsightsMoney`: rename a panel in both places.
    return withMoneyOfPeriod(db, dbHelpers, organizationId, currency, start, end).selectNoFrom([
      jsonArrayFrom(queries.headline(figures, end)).$castTo<string>().as('kpi'),
      jsonArrayFrom(queries.profitByCategory(figures, organizationId, start, end))
        .$castTo<string>()
        .as('profitByCategory'),
      jsonArrayFrom(queries.profitByTreatmentType(figures)).$castTo<string>().as('profitByTreatmentType'),
      jsonArrayFrom(queries.expenseByCategory(figures)).$castTo<string>().as('expenseByCategory'),
      jsonArrayFrom(queries.expenseByTreatmentType(figures)).$castTo<string>().as('expenseByTreatmentType'),
      jsonArrayFrom(queries.doctorPerformance(figures)).$castTo<string>().as('doctorPerformance'),
      jsonArrayFrom(queries.topPatients(figures)).$castTo<string>().as('topPatients'),
    ]);
  };
