import { roundToCents } from '@quorvelane/domain/currencies';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type SelectQueryBuilder, sql } from 'kysely';
import { jsonArrayFrom } from 'kysely/helpers/sqlite';
import type { Executable } from '#/library/data/LiveQuery';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { NOW } from '#/records/treatments/status/treatmentStatus';
import { LONG_READ } from '#/utils/longRead';
import * as figures from './figures';
import { type AskedFigures, type Bound, type FiguresDb, withFigures } from './withFigures';

// biome-ignore lint/suspicious/noExplicitAny: each panel reads tables of its own
type Panels = Record<string, (db: FiguresDb, asked: AskedFigures) => SelectQueryBuilder<any, any, object>>;

/** What needs the sums of each treatment, which take longest. */
const EARNED = {
  earnings: figures.earnings,
  profitByPaidCategory: figures.profitByPaidCategory,
  profitByTreatmentType: figures.profitByTreatmentType,
  expenseByTreatmentType: figures.expenseByTreatmentType,
  doctorEarnings: figures.doctorEarnings,
} satisfies Panels;

const OTHERS = {
  expenses: figures.expenses,
  payouts: figures.payouts,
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

/** A statement that gives the rows of several panels. It has one row, in which they are JSON. */
const together = <Some extends Panels>(db: Kysely<ClinicDatabase>, asked: AskedFigures, panels: Some) => {
  const columns = Object.entries(panels).map(([name, panel]) =>
    jsonArrayFrom(panel(db as unknown as FiguresDb, asked) as SelectQueryBuilder<FiguresDb, never, object>)
      .$castTo<string>()
      .as(name as keyof Some & string),
  );
  const statement = withFigures(db, asked).selectNoFrom(columns).modifyFront(sql.raw(LONG_READ));
  const read = async () => {
    const row = (await statement.executeTakeFirstOrThrow()) as Record<string, string>;
    return Object.fromEntries(Object.entries(row).map(([name, rows]) => [name, JSON.parse(rows)])) as RowsOf<Some>;
  };
  return { compile: () => statement.compile(), read };
};

/**
 * The statements behind the insights, which run at the same time. Each reads the period's money and treatments once: a
 * query for each panel would do so ten times.
 */
export const insightsStatements = (db: Kysely<ClinicDatabase>, asked: AskedFigures) => ({
  earned: together(db, asked, EARNED),
  others: together(db, asked, OTHERS),
});

type Earned = RowsOf<typeof EARNED>;
type Others = RowsOf<typeof OTHERS>;
type SumsOfMember = Earned['doctorEarnings'][number];

const headlineOf = (earnings: Earned['earnings'][number], expenses: Others['expenses'][number]) => {
  const { profit, payments: _, ...rest } = earnings;
  return { ...rest, total_org_profit: roundToCents(profit - expenses.general), total_expenses: expenses.total };
};

/** With the categories for which nothing was paid. */
const profitByCategoryOf = (paid: Earned['profitByPaidCategory'], begun: Others['treatmentsByCategory']) => {
  const known = new Set(paid.map((row) => row.category_id));
  const unpaid = begun.filter((row) => !known.has(row.category_id)).map((row) => ({ ...row, org_profit: 0 }));
  return [...paid, ...unpaid].sort((one, other) => other.org_profit - one.org_profit);
};

/**
 * By member: the clinic's profit from the member's treatments, what patients paid for them, and what the member was
 * paid, also for a colleague's treatment. So each column adds up to its figure in the headline; the profit to that
 * before general expenses, which belong to no doctor.
 */
const doctorPerformanceOf = (earnings: readonly SumsOfMember[], payouts: readonly SumsOfMember[]) => {
  const members = new Map(earnings.map((row) => [row.member_id, row]));
  for (const row of payouts) {
    const { doctor_profit } = row;
    members.set(row.member_id, { ...(members.get(row.member_id) ?? row), doctor_profit });
  }
  return [...members.values()].sort((one, other) => other.org_profit - one.org_profit);
};

/** The row of a panel that always has one. */
const only = <Row>([row]: readonly Row[]): Row => {
  if (!row) throw new Error('This panel has no row');
  return row;
};

const readFigures = async (db: Kysely<ClinicDatabase>, asked: AskedFigures) => {
  const statements = insightsStatements(db, asked);
  const [earned, others] = await Promise.all([statements.earned.read(), statements.others.read()]);
  const [earnings, expenses] = [only(earned.earnings), only(others.expenses)];
  // In a first download, money arrives before its treatment, and doesn't count yet. To leave it out takes longer.
  const { payouts } =
    earnings.payments === expenses.payments
      ? others
      : await together(db, asked, { payouts: figures.payoutsForPatients }).read();
  return {
    kpi: headlineOf(earnings, expenses),
    profitByCategory: profitByCategoryOf(earned.profitByPaidCategory, others.treatmentsByCategory),
    profitByTreatmentType: earned.profitByTreatmentType,
    expenseByCategory: others.expenseByCategory,
    expenseByTreatmentType: earned.expenseByTreatmentType,
    doctorPerformance: doctorPerformanceOf(earned.doctorEarnings, payouts),
    topPatients: others.topPatients,
    treatmentStats: only(others.treatmentStats),
    mostPerformedTypes: others.mostPerformedTypes,
    currencyDataStatus: only(others.currencyDataStatus),
  };
};

export type InsightsFigures = Awaited<ReturnType<typeof readFigures>>;

/** All that the insights show, in one row. Memoised, since each panel asks for it. */
export const createBuildInsightsQuery = rememberBuilders(
  (organizationId: string, currency: string, start: Bound, end: Bound) => {
    const asked = { organizationId, currency, start, end, at: NOW };
    return (db: Kysely<ClinicDatabase>): Executable<InsightsFigures> => ({
      // It reads all the tables that the other statement does.
      compile: () => together(db, asked, OTHERS).compile(),
      execute: async () => [await readFigures(db, asked)],
    });
  },
);
