import type { JSHandle } from 'playwright-core';
import { dbHelpers } from '../../apps/clinic/src/library/data/dbHelpers.ts';
import { createBuildWalletTotalsByWalletQuery } from '../../apps/clinic/src/records/money/walletTotals/walletTotalsQueries.ts';
import { createBuildPatientNamesQuery } from '../../apps/clinic/src/records/patients/filters/patientNamesQueries.ts';
import { createBuildNamesakesQuery } from '../../apps/clinic/src/records/patients/namesakes/createBuildNamesakesQuery.ts';
import { createBuildTreatmentTypeComboboxQuery } from '../../apps/clinic/src/records/services/list/createBuildTreatmentTypeComboboxQuery.ts';
import { createBuildAllTasksQuery } from '../../apps/clinic/src/records/tasks/list/createBuildAllTasksQuery.ts';
import { createBuildTreatmentFilterOptionsQuery } from '../../apps/clinic/src/records/treatments/filters/createBuildTreatmentFilterOptionsQuery.ts';
import { createBuildPatientTreatmentsQuery } from '../../apps/clinic/src/records/treatments/list/createBuildPatientTreatmentsQuery.ts';
import { EMPTY_PATIENT_TREATMENTS_FILTERS } from '../../apps/clinic/src/records/treatments/list/patientTreatmentsFilters.ts';
import { defaultFormValues } from '../../apps/clinic/src/screens/calendar/filters/calendarFilters.ts';
import { createBuildCalendarItemsQuery } from '../../apps/clinic/src/screens/calendar/items/createBuildCalendarItemsQuery.ts';
import { createBuildMoneyByDayQuery } from '../../apps/clinic/src/screens/home/money/moneyByDayQueries.ts';
import {
  createBuildUpcomingAppointmentsQuery,
  createBuildUpcomingTasksQuery,
} from '../../apps/clinic/src/screens/homeWidget/createBuildUpcomingQueries.ts';
import { builder, type Query, toQuery } from '../../e2e/support/compileQuery.ts';
import type { DataSystem } from '../../e2e/support/dataSystemOf.ts';
import { PAGE_SIZE } from './lists.ts';
import { medianOf } from './medianOf.ts';

/** The median time of the work in milliseconds, after five runs to warm up. */
export const measure = async (work: () => unknown, runs = 30): Promise<number> => {
  const times: number[] = [];
  for (let run = -5; run < runs; run++) {
    const startedAt = performance.now();
    await work();
    if (run >= 0) times.push(performance.now() - startedAt);
  }
  return medianOf(times);
};

/** `measure` for queries in the page, where they run one after the other. */
export const measureInPage = async (system: JSHandle<DataSystem>, queries: readonly Query[], runs = 30) =>
  medianOf(
    await system.evaluate(
      async ({ powersync }, { queries, runs }) => {
        const times: number[] = [];
        for (let run = -5; run < runs; run++) {
          const startedAt = performance.now();
          for (const { sql, parameters } of queries) await powersync.getAll(sql, parameters);
          if (run >= 0) times.push(performance.now() - startedAt);
        }
        return times;
      },
      { queries, runs },
    ),
  );

/** Records the queries that the application runs during `act`: what a screen really needs, however it is built. */
export const recordQueries = async (system: JSHandle<DataSystem>, act: () => Promise<unknown>): Promise<Query[]> => {
  const recording = await system.evaluateHandle(({ powersync }) => {
    const queries: Query[] = [];
    const { getAll } = powersync;
    powersync.getAll = (sql, parameters = []) => {
      queries.push({ sql, parameters });
      return getAll.call(powersync, sql, parameters) as never;
    };
    return { queries, stop: () => Object.assign(powersync, { getAll }) };
  });
  await act();
  return recording.evaluate(({ queries, stop }) => {
    stop();
    return queries;
  });
};

/**
 * The query behind the list that is on screen: of all that read the table, the one with the most rows. Those of other
 * tables may run meanwhile, since a download changes them, too.
 */
export const recordListQuery = async (system: JSHandle<DataSystem>, table: string): Promise<Query> => {
  const recorded = await recordQueries(system, () =>
    system.evaluate(async ({ powersync }, table) => {
      // An update that changes nothing makes the live queries run again.
      await powersync.execute(`update ps_data__${table} set data = data where id = (select min(id) from ${table})`);
      await new Promise((resolve) => setTimeout(resolve, 3000));
    }, table),
  );
  const queries = recorded.filter(({ sql }) => sql.includes(`"${table}"`));
  const counted = await system.evaluate(
    ({ powersync }, queries) =>
      Promise.all(
        queries.map(async (query) => ({
          query,
          rows: (await powersync.getAll(query.sql, query.parameters)).length,
        })),
      ),
    queries,
  );
  const [longest] = counted.sort((a, b) => b.rows - a.rows);
  if (!longest?.rows) throw new Error(`No list of ${table} is on screen`);
  return longest.query;
};

export const recordSearch = (system: JSHandle<DataSystem>, term: string) =>
  recordQueries(system, () =>
    system.evaluate((data, term) => data.searchTableHighlight('patient_profiles', term), term),
  );

/** All that the calendar shows of some days to somebody who hides nothing. */
export const calendarItemsQuery = (organizationId: string, start: Date, end: Date): Query => {
  const build = createBuildCalendarItemsQuery(start, end, {
    organizationId,
    filters: defaultFormValues,
    taskScope: { hidden: false, ids: [], includeUnassigned: false },
    blockedScope: { hidden: false, memberIds: null, includeOrgWide: true },
    calendarScope: { viewerUserId: null, own: null, members: null },
  });
  return toQuery(build(builder));
};

/** All that a patient's page shows of the patient's treatments. */
export const patientTreatmentsQuery = (patientId: string): Query => {
  const everything = { own: true, others: true };
  const viewer = { bills: { memberId: 'owner', ...everything }, prices: everything, toothNumbering: 'uns' } as const;
  const build = createBuildPatientTreatmentsQuery(patientId, EMPTY_PATIENT_TREATMENTS_FILTERS, '', viewer);
  return toQuery(build(builder, 'sqlite3', dbHelpers));
};

/** The first page of the clinic's tasks, as the tab opens. */
export const firstTasksQuery = (organizationId: string): Query => {
  const reader = { memberId: 'owner', own: true, others: true };
  return toQuery(createBuildAllTasksQuery({ organizationId, reader, sort: 'dueSoonest' })(builder).limit(PAGE_SIZE));
};

/** What the widget on a phone's home screen shows. */
export const homeWidgetQueries = (organizationId: string) => ({
  appointments: toQuery(createBuildUpcomingAppointmentsQuery(organizationId, new Date())(builder)),
  tasks: toQuery(createBuildUpcomingTasksQuery(organizationId, new Date())(builder)),
});

/** What lies in each of the clinic's wallets. */
export const walletTotalsQuery = (organizationId: string): Query =>
  toQuery(createBuildWalletTotalsByWalletQuery(organizationId)(builder));

/** What came in and went out on each day of this month, and what is expected. */
export const moneyByDayQuery = (organizationId: string): Query => {
  const now = new Date();
  const firstOf = (month: number) => new Date(now.getFullYear(), month, 1);
  const [start, end] = [firstOf(now.getMonth()), firstOf(now.getMonth() + 1)];
  const build = createBuildMoneyByDayQuery(start, end, 'USD', organizationId);
  return toQuery(build(builder, 'sqlite3', dbHelpers));
};

/** The services to choose from. */
export const priceListQuery = (organizationId: string): Query =>
  toQuery(createBuildTreatmentTypeComboboxQuery(organizationId, { hideArchived: true })(builder));

/** The first patients, and one patient's treatments, by which a list can be filtered. */
export const filterChoicesQueries = (organizationId: string, patientProfileId: string) => ({
  patients: toQuery(createBuildPatientNamesQuery(organizationId)(builder).limit(50)),
  treatments: toQuery(createBuildTreatmentFilterOptionsQuery({ organizationId, patientProfileId })(builder)),
});

/** What tells patients in a picker from others who are called alike. */
export const namesakesQuery = (patientIds: readonly string[]): Query =>
  toQuery(createBuildNamesakesQuery(patientIds)(builder));
