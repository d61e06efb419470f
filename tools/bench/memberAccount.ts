/*
 * Measures a doctor's account at two levels. One part builds the clinic app's own queries and
 * times each both in the page's database and in native SQLite, so that a line shows the two side
 * by side. The other part drives the real screens and times them from the press to the first
 * matching element. Both give table lines; the first finds the busiest doctor itself, while the
 * second is given an id.
 */
import type { JSHandle, Locator, Page } from 'playwright-core';
import { createBuildMemberBalanceQuery } from '../../apps/clinic/src/screens/transactions/members/balance/createBuildMemberBalanceQuery.ts';
import type { MemberTreatmentsFilters } from '../../apps/clinic/src/screens/transactions/members/memberPage.ts';
import { createBuildMemberOverpaidSummaryQuery } from '../../apps/clinic/src/screens/transactions/members/treatments/createBuildMemberOverpaidSummaryQuery.ts';
import { createBuildMemberTreatmentsQuery } from '../../apps/clinic/src/screens/transactions/members/treatments/createBuildMemberTreatmentsQuery.ts';
import { builder, type Query, toQuery } from '../../e2e/support/compileQuery.ts';
import type { DataSystem } from '../../e2e/support/dataSystemOf.ts';
import { busiest, firstPageOf, PAGE_SIZE, RUNS } from './lists.ts';
import { medianOf } from './medianOf.ts';
import type { openNativeDatabase } from './nativeDatabase.ts';
import { measureOpening, waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { measure, measureInPage } from './queries.ts';

const PAGE_LIMIT_MS = 100;
const SUM_LIMIT_MS = 500;
/**
 * Used as an offset, so SQLite has to step over 5,000 rows before it returns the first one of the
 * page.
 */
const FAR_DOWN = 5000;
const OPENINGS = 5;
const OPENING_LIMIT_MS = 500;
const BALANCE_LIMIT_MS = 1000;
const TREATMENT = '[data-testid^=member-treatment-]';
const NO_FILTERS: MemberTreatmentsFilters = {
  patientIds: null,
  treatmentTypeIds: null,
  statuses: null,
  paymentStatuses: null,
  dates: { from: null, to: null },
  currency: null,
};

/**
 * An empty list gives an empty string instead of undefined, so that the result can go into a query
 * or a path as it is.
 */
export const busiestDoctor = async (system: JSHandle<DataSystem>) =>
  (await busiest(system, 'assigned_organization_member_id', 'treatments'))[0] ?? '';

/** Times the queries of what the doctor with the most treatments earned by them: pages and sums. */
export const measureMemberAccount = async (
  system: JSHandle<DataSystem>,
  native: ReturnType<typeof openNativeDatabase>,
  organizationId: string,
): Promise<Line[]> => {
  const memberId = await busiestDoctor(system);
  // Whatever is narrowed replaces the same key of NO_FILTERS and the rest stays open, so each
  // entry below differs from the plain list only in what it names.
  const listOf = (narrowed: Partial<MemberTreatmentsFilters> = {}, searchText = '') =>
    createBuildMemberTreatmentsQuery(
      { memberId, includeUnrealized: false, filters: { ...NO_FILTERS, ...narrowed } },
      { searchText, organizationId, country: 'SY', toothNumbering: 'iso_3950' },
    )(builder);
  // Pages have to keep the tight limit. A filter, a search or a sum may have to read far more rows
  // than it returns, and gets the wider one.
  const measured: [name: string, limit: number, queries: Query[]][] = [
    ['first page', PAGE_LIMIT_MS, firstPageOf(listOf())],
    [`row ${FAR_DOWN}`, PAGE_LIMIT_MS, [toQuery(listOf().limit(PAGE_SIZE).offset(FAR_DOWN))]],
    ['still owed', SUM_LIMIT_MS, firstPageOf(listOf({ paymentStatuses: ['unpaid', 'partially-paid'] }))],
    ['like محمد', SUM_LIMIT_MS, firstPageOf(listOf({}, 'محمد'))],
    ['balance', SUM_LIMIT_MS, [toQuery(createBuildMemberBalanceQuery(memberId, false)(builder))]],
    [
      'paid too much',
      SUM_LIMIT_MS,
      [toQuery(createBuildMemberOverpaidSummaryQuery(memberId, false, NO_FILTERS)(builder))],
    ],
  ];
  const lines: Line[] = [];
  // The loop awaits each measurement, first in the page and then in native SQLite, so that no two
  // of them compete for the processor.
  for (const [name, limit, queries] of measured) {
    lines.push({
      name: `a doctor's share, ${name}`,
      unit: 'ms',
      limit,
      value: await measureInPage(system, queries, RUNS),
      native: await measure(native.prepare(queries), RUNS),
    });
  }
  return lines;
};

/**
 * Times the busiest doctor's account and what is owed from the press on the doctor, and the treatments from the press
 * on their tab, each time in a newly loaded application.
 */
export const measureMemberAccountOpening = async (page: Page, memberId: string): Promise<Line[]> => {
  const account = page.getByTestId(`member-account-${memberId}`);
  const treatments = page.getByTestId('account-tab-treatments');
  // Loading the path anew drops what the former run had opened. The control has to be there and
  // the prefetching over before the press, or their cost would be counted as well. Of five runs
  // the third fastest is reported.
  const timeOf = async (path: string, control: Locator, wanted: string) => {
    const times: number[] = [];
    for (let run = 0; run < OPENINGS; run++) {
      await page.goto(path);
      await control.waitFor();
      await waitForRest(page);
      times.push(await measureOpening(page, { control, wanted }));
    }
    return medianOf(times);
  };
  // Spread first in each entry, so that a later key wins: the balance replaces 500 with its own
  // limit of 1,000.
  const line = { unit: 'ms', limit: OPENING_LIMIT_MS };
  return [
    {
      ...line,
      name: 'the account of the busiest doctor, from the press',
      value: await timeOf('/transactions', account, '[data-testid^=account-tab-]'),
    },
    {
      ...line,
      name: 'what that doctor is owed',
      limit: BALANCE_LIMIT_MS,
      value: await timeOf('/transactions', account, '[data-testid=account-balance]'),
    },
    {
      ...line,
      name: 'the treatments of that doctor, from the press',
      value: await timeOf(`/transactions/members/${memberId}/transactions`, treatments, TREATMENT),
    },
  ];
};
