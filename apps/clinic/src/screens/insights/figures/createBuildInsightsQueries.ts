import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely, SelectQueryBuilder } from 'kysely';
import { jsonArrayFrom } from 'kysely/helpers/sqlite';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { NOW } from '#/records/treatments/status/treatmentStatus';
import * as figures from './figures';
import { type AskedFigures, type Bound, type FiguresDb, withFigures } from './withFigures';

// biome-ignore lint/suspicious/noExplicitAny: each panel reads tables of its own
type Panels = Record<string, (db: FiguresDb, asked: AskedFigures) => SelectQueryBuilder<any, any, object>>;

/** The panels that need what each treatment earned, which takes longest. */
const EARNED = {
  kpi: figures.headline,
  profitByPaidCategory: figures.profitByPaidCategory,
  profitByTreatmentType: figures.profitByTreatmentType,
  expenseByTreatmentType: figures.expenseByTreatmentType,
  doctorPerformance: figures.doctorPerformance,
} satisfies Panels;

const OTHERS = {
  expenseByCategory: figures.expenseByCategory,
  topPatients: figures.topPatients,
  treatmentStats: figures.treatmentStats,
  treatmentsByCategory: (db, asked) => figures.treatmentsByCategory(db, asked, figures.ALL),
  mostPerformedTypes: figures.mostPerformedTypes,
  currencyDataStatus: figures.currencyDataStatus,
} satisfies Panels;

type RowsOf<Some extends Panels> = {
  [Name in keyof Some]: ReturnType<Some[Name]> extends SelectQueryBuilder<infer _Db, infer _Table, infer Row>
    ? Row[]
    : never;
};

/** A statement with one row, which has each panel's rows as JSON. */
const buildTogether =
  <Some extends Panels>(panels: Some, asked: AskedFigures) =>
  (db: Kysely<ClinicDatabase>) => {
    const rows = Object.entries(panels).map(([name, panel]) =>
      jsonArrayFrom(panel(db as unknown as FiguresDb, asked) as SelectQueryBuilder<FiguresDb, never, object>)
        .$castTo<string>()
        .as(name as keyof Some & string),
    );
    return withFigures(db, asked).selectNoFrom(rows);
  };

/**
 * All that the insights show, in two statements that run at the same time. Each reads the period's money and treatments
 * once: a query for each panel would do so ten times. Memoised, since each panel asks for them, and building the SQL
 * takes time.
 */
export const createBuildInsightsQueries = rememberBuilders(
  (organizationId: string, currency: string, start: Bound, end: Bound) => {
    const asked = { organizationId, currency, start, end, at: NOW };
    return { earned: buildTogether(EARNED, asked), others: buildTogether(OTHERS, asked) };
  },
);

/** The first row of each of the two statements. */
type Answers = { earned: Record<string, string> | undefined; others: Record<string, string> | undefined };

const parse = <Some extends Panels>(row: Record<string, string> | undefined) =>
  Object.fromEntries(Object.entries(row ?? {}).map(([name, rows]) => [name, JSON.parse(rows)])) as RowsOf<Some>;

/** The rows of each panel. */
export const insightsFiguresOf = ({ earned, others }: Answers) => {
  const { profitByPaidCategory, ...earnings } = parse<typeof EARNED>(earned);
  const { treatmentsByCategory, ...rest } = parse<typeof OTHERS>(others);
  const paid = new Set(profitByPaidCategory.map((row) => row.category_id));
  const unpaid = treatmentsByCategory
    .filter((row) => !paid.has(row.category_id))
    .map((row) => ({ ...row, org_profit: 0 }));
  const profitByCategory = [...profitByPaidCategory, ...unpaid].sort((one, other) => other.org_profit - one.org_profit);
  return { ...earnings, ...rest, profitByCategory };
};
