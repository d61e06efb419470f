/*
 * Gathers a set of named queries, then times each in the page's database and in native SQLite.
 * Most are built directly by the helpers in `queries.ts`, while the first page of patients and the
 * search are recorded from what the running application sends. The list of patients must therefore
 * be on screen when this is called, or the recording throws.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import type { JSHandle } from 'playwright-core';
import type { Query } from '../../e2e/support/compileQuery.ts';
import type { DataSystem } from '../../e2e/support/dataSystemOf.ts';
import type { openNativeDatabase } from './nativeDatabase.ts';
import type { Line } from './printTable.ts';
import {
  calendarItemsQuery,
  filterChoicesQueries,
  firstTasksQuery,
  homeWidgetQueries,
  measure,
  measureInPage,
  moneyByDayQuery,
  namesakesQuery,
  patientTreatmentsQuery,
  priceListQuery,
  recordListQuery,
  recordSearch,
  walletTotalsQuery,
} from './queries.ts';
import { servicesQuery } from './services.ts';

/** Times the queries behind what is opened most, and behind small panels, pickers and widgets. */
export const measureSmallQueries = async (
  system: JSHandle<DataSystem>,
  native: ReturnType<typeof openNativeDatabase>,
  { organizationId, patientId }: { organizationId: string; patientId: string },
): Promise<Line[]> => {
  const now = new Date();
  // The calendar's span is the seven days that end now, not a week from its first day.
  const weekAgo = new Date(now.getTime() - 7 * DAY_MS);
  const homeWidget = homeWidgetQueries(organizationId);
  const filterChoices = filterChoicesQueries(organizationId, patientId);
  // Without an order, these are whichever 100 patients SQLite returns first, or fewer if there are
  // not as many. Only their ids are needed for the namesakes.
  const pickerRows = await system.evaluate(({ powersync }) =>
    powersync.getAll<{ id: string }>('select id from patient_profiles limit 100'),
  );
  // The whole array is built before the first measurement, so the recordings do not overlap with
  // any timing. An undefined limit leaves the line without a mark in the table. The recorded
  // search is already an array and may hold several queries, which are then timed together as one.
  const all: [name: string, limit: number | undefined, queries: Query[]][] = [
    ['first page of patients', 8, [await recordListQuery(system, 'patient_profiles')]],
    ['one week of the calendar', 60, [calendarItemsQuery(organizationId, weekAgo, now)]],
    ['the treatments of the patient who has the most', 30, [patientTreatmentsQuery(patientId)]],
    ['the price list to choose from', 40, [priceListQuery(organizationId)]],
    ['the whole price list', 40, [servicesQuery(organizationId)]],
    ['first page of tasks', 20, [firstTasksQuery(organizationId)]],
    ['the next appointments for the home screen', 10, [homeWidget.appointments]],
    ['the next tasks for the home screen', 10, [homeWidget.tasks]],
    ['what lies in each wallet', undefined, [walletTotalsQuery(organizationId)]],
    ['the money of this month by day', 30, [moneyByDayQuery(organizationId)]],
    ['50 patients to filter a list by', 20, [filterChoices.patients]],
    ['which of 100 patients are called like others', undefined, [namesakesQuery(pickerRows.map(({ id }) => id))]],
    ['the treatments of that patient to filter by', 30, [filterChoices.treatments]],
    ['search for two letters, with highlights', 10, await recordSearch(system, 'مح')],
  ];
  const lines: Line[] = [];
  for (const [name, limit, queries] of all) {
    // No number of runs is given, so both sides use the default: 35 runs, of which the first five
    // are not counted. Both get the same SQL and parameters, which keeps the ratio between them
    // meaningful.
    const value = await measureInPage(system, queries);
    lines.push({ name, unit: 'ms', limit, value, native: await measure(native.prepare(queries)) });
  }
  return lines;
};
