/*
 * Opens a patient's page, their money and one of their treatments in five rounds, and records the
 * queries that run meanwhile. Times and distinct queries gather by page name across the rounds.
 * Only afterwards is each query timed on its own, in the page and in native SQLite. A page thus
 * gives one line for the press and one for each query on a synced table.
 */
import { syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import type { Page } from 'playwright-core';
import type { Query } from '../../e2e/support/compileQuery.ts';
import { dataSystemOf } from '../../e2e/support/dataSystemOf.ts';
import { medianOf } from './medianOf.ts';
import type { openNativeDatabase } from './nativeDatabase.ts';
import { measureOpening, type Opening, waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';
import { measure, measureInPage, recordQueries } from './queries.ts';

const RUNS = 5;
const LIMIT_MS = 100;
const QUERY_LIMIT_MS = 30;
const TREATMENT_ROW = '[data-testid^=treatment-row-]';

/** The table that a query reads: that of its own `from`, or if that is a sub-query, of the first `from` in it. */
const sourceOf = (sql: string): string | undefined => {
  // Counts open brackets to tell the query's own `from` from nested ones. In `select (select x
  // from b) from a` the name b is found at depth 1 and only kept, then a at depth 0 is returned.
  // In `select * from (select x from a)` nothing is found at depth 0, so the kept a is the answer.
  let depth = 0;
  let inner: string | undefined;
  for (const { 0: found, 1: table } of sql.matchAll(/[()]|\bfrom\s+"?(\w+)/gi)) {
    if (found === '(') depth += 1;
    else if (found === ')') depth -= 1;
    else if (depth === 0) return table;
    else inner ??= table;
  }
  return inner;
};

/**
 * The cast only satisfies the type of `includes`: an unknown name or undefined gives false.
 */
const isClinicData = (table: string | undefined) => syncedTableNames.includes(table as TableName);

/** Times the pages of the patient with the most treatments and of one treatment, and each query that they run. */
export const measurePages = async (
  page: Page,
  native: ReturnType<typeof openNativeDatabase>,
  patientId: string,
): Promise<Line[]> => {
  // Loads the list anew and narrows it by a phone number of the patient, so that their row shows
  // up wherever it stands in the full list. Resting comes last, as the search itself may request
  // more.
  const findPatient = async () => {
    await page.goto('/patients');
    await page.getByTestId('patients').waitFor();
    const system = await dataSystemOf(page);
    const [phone] = await system.evaluate(
      ({ powersync }, id) =>
        powersync.getAll<{ value: string }>('select value from patient_phone_numbers where patient_profile_id = ?', [
          id,
        ]),
      patientId,
    );
    await page.getByTestId('patient-search').fill(phone?.value ?? '');
    const row = page.getByTestId(`patient-row-${patientId}`);
    await row.waitFor();
    await waitForRest(page);
    return { system, row };
  };

  const pages: Record<string, { times: number[]; queries: Query[] }> = {};
  for (let run = 0; run < RUNS; run++) {
    const { system, row } = await findPatient();
    // The order matters, as each opening starts where the former one ended: the row leads to the
    // patient, whose tabs lead on. Locators look up their element only when used, so those of
    // later pages can be made here.
    const openings: Record<string, Opening & { tab?: string }> = {
      'the page of a patient with 200 treatments': { control: row, wanted: TREATMENT_ROW },
      'the money of that patient': {
        control: page.getByTestId('patient-tab-transactions'),
        wanted: '[data-testid=patient-balance]',
      },
      'the page of a treatment': {
        control: page.locator(TREATMENT_ROW).first(),
        wanted: '[data-testid=treatment-figures]',
        tab: 'patient-tab-treatments',
      },
    };
    for (const [name, opening] of Object.entries(openings)) {
      // Going back to the treatments happens before recording, so neither its time nor its queries
      // count towards the page of a treatment.
      if (opening.tab) {
        await page.getByTestId(opening.tab).click();
        await waitForRest(page);
      }
      // The first round creates the entry and later ones add to it.
      pages[name] ??= { times: [], queries: [] };
      const { times, queries } = pages[name];
      // Recording goes on until the page rests, which also catches queries that start after the
      // awaited element has appeared.
      const recorded = await recordQueries(system, async () => {
        times.push(await measureOpening(page, opening));
        await waitForRest(page);
      });
      // Queries with the same SQL count as one, and the parameters of the first are kept for the
      // timing.
      for (const query of recorded) if (!queries.some(({ sql }) => sql === query.sql)) queries.push(query);
    }
  }

  const system = await dataSystemOf(page);
  const lines: Line[] = [];
  for (const [name, { times, queries }] of Object.entries(pages)) {
    lines.push({ name: `${name}, from the press`, unit: 'ms', limit: LIMIT_MS, value: medianOf(times) });
    for (const query of queries) {
      const source = sourceOf(query.sql);
      if (!isClinicData(source)) continue;
      // Runs once untimed, only to put the number of rows into the name of the line.
      const rows = await system.evaluate(
        async ({ powersync }, { sql, parameters }) => (await powersync.getAll(sql, parameters)).length,
        query,
      );
      lines.push({
        name: `${name}: ${source}, ${rows} rows`,
        unit: 'ms',
        limit: QUERY_LIMIT_MS,
        value: await measureInPage(system, [query]),
        native: await measure(native.prepare([query])),
      });
    }
  }
  return lines;
};
