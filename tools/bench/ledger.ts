/*
 * Times the clinic's money, first as queries and then on the screen. `measureLedger` builds its
 * lists with the application's own query code and passes them through `add`, which runs them in
 * the page's database and in the native one and appends a line. The ids to filter by are taken
 * from the data, mostly the most frequent value of a column, so that the filters have many rows to
 * deal with. `measureLedgerOpening` leaves the queries aside and presses the tab in a newly loaded
 * page.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import type { JSHandle, Page } from 'playwright-core';
import { dbHelpers } from '../../apps/clinic/src/library/data/dbHelpers.ts';
import { createBuildDailyTransactionSumsQuery } from '../../apps/clinic/src/records/ledger/daySums/createBuildDailyTransactionSumsQuery.ts';
import { createBuildTransactionsListQuery } from '../../apps/clinic/src/records/ledger/list/createBuildTransactionsListQuery.ts';
import type { TransactionQueryRow } from '../../apps/clinic/src/records/ledger/list/transactionRows.ts';
import {
  EMPTY_TRANSACTION_FILTERS,
  type TransactionFilters,
} from '../../apps/clinic/src/records/ledger/transactionFilters.ts';
import { builder, type Query, toQuery } from '../../e2e/support/compileQuery.ts';
import type { DataSystem } from '../../e2e/support/dataSystemOf.ts';
import { busiest, firstPageOf, RUNS } from './lists.ts';
import { medianOf } from './medianOf.ts';
import type { openNativeDatabase } from './nativeDatabase.ts';
import { measureOpening, waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { measure, measureInPage } from './queries.ts';

const PAGE_LIMIT_MS = 100;
const NARROWED_LIMIT_MS = 300;
const SEARCH_LIMIT_MS = 500;
/**
 * Not the constant of the same name in `lists.ts`, which is 20,000.
 */
const FAR_DOWN = 5000;
const OPENINGS = 5;
/** Without the controls above the rows, whose test ids begin like those of rows. */
const ROW = '[data-testid^=transaction-]:not([data-testid^=transaction-s], [data-testid^=transaction-filters])';
const OPENING_LIMIT_MS = 100;
const NOBODY = ['nobody'];

/** Times the queries of the clinic's money: pages, filters (also such that nothing meets), searches, sums of days. */
export const measureLedger = async (
  system: JSHandle<DataSystem>,
  native: ReturnType<typeof openNativeDatabase>,
  organizationId: string,
): Promise<Line[]> => {
  // Counts back from now in steps of 24 hours, so `daysAgo(1)` is this time yesterday and not the
  // start of that day.
  const daysAgo = (days: number) => new Date(Date.now() - days * DAY_MS).toISOString();
  // Lays the given filters over the empty ones, so a call names just what differs. Without
  // arguments it is the whole list, most recently paid first.
  const listOf = (narrowed: Partial<TransactionFilters> = {}, typed = '') =>
    createBuildTransactionsListQuery(organizationId, { ...EMPTY_TRANSACTION_FILTERS, ...narrowed }, true, {
      sort: 'recentlyPaid',
    })(builder, 'sqlite3', dbHelpers, typed);

  const lines: Line[] = [];
  // Each call has to be awaited before the next: the queries would otherwise compete with each
  // other, and the lines would lose their order.
  const add = async (name: string, limit: number, queries: Query[]) => {
    const value = await measureInPage(system, queries, RUNS);
    lines.push({
      name: `money ${name}`,
      unit: 'ms',
      limit,
      value,
      native: await measure(native.prepare(queries), RUNS),
    });
  };

  await add('first page', PAGE_LIMIT_MS, firstPageOf(listOf()));
  // Fetches a single row after skipping 5000. This happens outside `add`, so the cost of the
  // skipping isn't measured.
  const [last] = await system.evaluate(
    ({ powersync }, { sql, parameters }) => powersync.getAll<TransactionQueryRow>(sql, parameters),
    toQuery(listOf().limit(1).offset(FAR_DOWN)),
  );
  // The page is asked for by the row that it follows, not by an offset, so the query timed here
  // contains no skipping of 5000 rows.
  const behind = listOf().between?.({ after: last }) ?? listOf();
  await add(`page behind row ${FAR_DOWN}`, PAGE_LIMIT_MS, firstPageOf(behind));

  // Gives a key, a start and an end for each: '0' from a day ago until now, '1' from two days ago
  // until one day ago, '2' from three until two. The end of one is the start of the one before it,
  // up to the milliseconds between the calls.
  const days = Array.from({ length: 3 }, (_, index) => [String(index), daysAgo(index + 1), daysAgo(index)] as const);
  const sums = createBuildDailyTransactionSumsQuery(organizationId, EMPTY_TRANSACTION_FILTERS, 'USD', days);
  await add('sums of three days', PAGE_LIMIT_MS, [toQuery(sums(builder))]);

  // The keys complete the names in the table, as in `money of last year`. The lookups with
  // `busiest` finish while this object is built, before any filter is timed.
  const filters: Record<string, Partial<TransactionFilters>> = {
    'of last year': { startDate: daysAgo(730), endDate: daysAgo(365) },
    'of a patient': { patientProfileIds: await busiest(system, 'patient_profile_id', 'transactions') },
    'of no patient': { patientProfileIds: NOBODY },
    'of a treatment': { treatmentId: (await busiest(system, 'treatment_id', 'transactions'))[0] ?? null },
    'in a wallet': { walletKeys: await busiest(system, 'wallet_id', 'transactions') },
    'in an empty wallet': { walletKeys: ['default:EUR'] },
    'for a member': {
      beneficiaryMemberIds: await busiest(system, 'payee_organization_association_id', 'transactions'),
    },
    'for no member': { beneficiaryMemberIds: NOBODY },
    'of a category': { expenseCategoryIds: await busiest(system, 'expense_category_id', 'transactions') },
    'of an unused category': { expenseCategoryIds: NOBODY },
    'of upcoming treatments': { treatmentStatuses: ['upcoming'] },
  };
  // One after the other, in the order in which the filters are written above.
  for (const [name, narrowed] of Object.entries(filters)) {
    await add(name, NARROWED_LIMIT_MS, firstPageOf(listOf(narrowed)));
  }
  // Goes from a single letter, through one and two words, to words in the place of a match and to
  // a number. Each text runs against the list without filters.
  for (const typed of ['م', 'محمد', 'محمد تاج', 'ثغضظ', 'محمد ثغضظ', '210']) {
    await add(`like ${typed}`, SEARCH_LIMIT_MS, firstPageOf(listOf({}, typed)));
  }
  return lines;
};

/** Times the list of the clinic's money from the press on its tab, each time in a newly loaded application. */
export const measureLedgerOpening = async (page: Page): Promise<Line> => {
  const times: number[] = [];
  for (let run = 0; run < OPENINGS; run++) {
    // A full load each time, so that no rows from the run before are at hand when the tab is
    // pressed.
    await page.goto('/patients');
    await page.getByTestId('patients').waitFor();
    await waitForRest(page);
    times.push(
      await measureOpening(page, {
        control: page.getByTestId('tab-transactions'),
        wanted: ROW,
      }),
    );
  }
  return { name: 'money, from the press', unit: 'ms', limit: OPENING_LIMIT_MS, value: medianOf(times) };
};
