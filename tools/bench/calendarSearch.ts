/*
 * Runs a fixed set of typed searches through the calendar's own query code and times the SQL of
 * each, once in the page's database and once in the native one. The names are read from the device
 * beforehand and handed to each search, so the time for reading them is not in the results. One
 * line for the table comes out per search.
 */
import type { JSHandle } from 'playwright-core';
import { findCalendarItems } from '../../apps/clinic/src/screens/calendar/search/findCalendarItems.ts';
import {
  createBuildSearchedNamesQuery,
  findNamesAmong,
} from '../../apps/clinic/src/screens/calendar/search/searchedNames.ts';
import { builder, toQuery } from '../../e2e/support/compileQuery.ts';
import type { DataSystem } from '../../e2e/support/dataSystemOf.ts';
import { RUNS } from './lists.ts';
import type { openNativeDatabase } from './nativeDatabase.ts';
import type { Line } from './printTable.ts';
import { measure, measureInPage } from './queries.ts';

/** Less than the 150 ms within which the answer has to be on screen. */
const LIMIT_MS = 120;

/**
 * The key completes the name of the line in the table, and the value is the text as somebody would
 * type it.
 */
const SEARCHES = {
  'a common name': 'محمد',
  'a common service': 'حشوة',
  'a word of many notes': 'ألم',
  'a name and a service': 'محمد حشوة',
  'a name and a phone number': 'محمد خطيب 0933',
  'a word that nobody has': 'ططططط',
};

/** Times the query that each letter typed into the calendar's search runs. */
export const measureCalendarSearch = async (
  system: JSHandle<DataSystem>,
  native: ReturnType<typeof openNativeDatabase>,
  organizationId: string,
): Promise<Line[]> => {
  const names = await system.evaluate(
    ({ powersync }, { sql, parameters }) =>
      powersync.getAll<Parameters<typeof findNamesAmong>[0][number]>(sql, parameters),
    toQuery(createBuildSearchedNamesQuery(organizationId)(builder)),
  );
  // Taken once, so that all searches work with the same moment.
  const today = new Date().toISOString();
  const lines: Line[] = [];
  for (const [name, typed] of Object.entries(SEARCHES)) {
    const search = { typed, organizationId, country: 'SY', findNames: findNamesAmong(names), today };
    const found = findCalendarItems(search, { limit: 50, offset: 0 });
    // A search may yield nothing to run. Its line is then still added, timed with an empty list of
    // queries.
    const queries = found ? [toQuery({ compile: () => found.compile(builder) })] : [];
    lines.push({
      name: `calendar searched for ${name}`,
      unit: 'ms',
      limit: LIMIT_MS,
      value: await measureInPage(system, queries, RUNS),
      native: await measure(native.prepare(queries), RUNS),
    });
  }
  return lines;
};
