/*
 * Crosses a table of named filter sets with the sort orders offered for each, and times the
 * resulting list queries both in the page's database and in native SQLite. Searches for typed text
 * follow, built around the unfiltered list in one fixed order. Each case adds one line to the
 * result, and cases run strictly one after the other, so they do not slow each other down.
 */
import type { JSHandle } from 'playwright-core';
import { dbHelpers } from '../../apps/clinic/src/library/data/dbHelpers.ts';
import { searchTermsOf, whereFound } from '../../apps/clinic/src/library/lists/paging/whereFound.ts';
import { createBuildQuery } from '../../apps/clinic/src/records/patients/list/createBuildQuery.ts';
import type { PatientFilters } from '../../apps/clinic/src/records/patients/list/patientFilters.ts';
import { getSortOptions } from '../../apps/clinic/src/records/patients/list/patientSorts.ts';
import { builder, type Query, toQuery } from '../../e2e/support/compileQuery.ts';
import type { DataSystem } from '../../e2e/support/dataSystemOf.ts';
import { busiest, FAR_DOWN, firstPageOf, LIMIT_MS, PAGE_SIZE, RUNS } from './lists.ts';
import type { openNativeDatabase } from './nativeDatabase.ts';
import type { Line } from './printTable.ts';
import { measure, measureInPage } from './queries.ts';

/**
 * Days count from Sunday as 0, as in `Date.getDay`, which makes Saturday 6.
 */
const SATURDAY = 6;
const BILLS = { memberId: 'owner', own: true, others: true };

/** Times the list of patients under every filter and in every order that it offers, first page and far down. */
export const measurePatientLists = async (
  system: JSHandle<DataSystem>,
  native: ReturnType<typeof openNativeDatabase>,
  organizationId: string,
): Promise<Line[]> => {
  // The keys end up in the names of the printed lines. Both lookups of the busiest ids finish
  // here, before anything is timed.
  const lists: Record<string, PatientFilters> = {
    all: { clear: true },
    'who owe': { overdue: true },
    'with credit': { hasBalance: true },
    'whose treatments are finished': { treatmentCompleted: true },
    today: { today: true },
    'this week': { thisWeek: true },
    'next week': { nextWeek: true },
    archived: { archived: true },
    'of a doctor': { assignedToMemberIds: await busiest(system, 'assigned_organization_member_id', 'treatments') },
    'with a label': {
      labelIds: await busiest(system, 'patient_profile_label_id', 'patient_profile_label_associations'),
    },
    women: { gender: ['f'] },
    'of unknown gender': { gender: ['unset'] },
    'of an age band': { ageBands: ['teens'] },
    'between two ages': { ageRange: { min: 30, max: 31 } },
    'of unknown age': { unsetDob: true },
  };
  const lines: Line[] = [];
  // The page's runs end before the native ones begin, since the properties are evaluated in order.
  // `native.prepare` is called once, outside the timed loop, and both medians rest on the same
  // number of runs.
  const add = async (name: string, queries: Query[]) => {
    lines.push({
      name: `patients ${name}`,
      unit: 'ms',
      limit: LIMIT_MS,
      value: await measureInPage(system, queries, RUNS),
      native: await measure(native.prepare(queries), RUNS),
    });
  };
  // Leaves the query without a limit, so that the callers can cut a page from it or search in it.
  const listOf = (filters: PatientFilters, sort: ReturnType<typeof getSortOptions>[number]) =>
    createBuildQuery(filters, organizationId, sort, SATURDAY, 'USD', BILLS)(builder, 'sqlite3', dbHelpers);
  for (const [name, filters] of Object.entries(lists)) {
    for (const sort of getSortOptions(filters)) {
      const page = listOf(filters, sort).limit(PAGE_SIZE);
      // Only the unfiltered list is also read far down. The empty key adds nothing to the name of
      // the first page. Both entries share `page`, which relies on `offset` returning a new query.
      const places = filters.clear ? { '': page, [`, row ${FAR_DOWN}`]: page.offset(FAR_DOWN) } : { '': page };
      for (const [place, query] of Object.entries(places)) await add(`${name}, ${sort}${place}`, [toQuery(query)]);
    }
  }
  // The texts differ in shape: a single letter, digits, two words, and two words followed by
  // digits.
  for (const typed of ['م', '09', 'محمد خطيب', 'محمد خطيب 0933', 'ثغضظ']) {
    const found = whereFound(
      listOf({ clear: true }, 'recentlyUpdated'),
      'patient_profiles',
      searchTermsOf(typed, 'SY'),
    );
    await add(`like ${typed}`, firstPageOf(found));
  }
  return lines;
};
