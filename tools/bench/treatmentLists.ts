/*
 * Times the query behind the clinic's list of treatments, once in the browser's database and once
 * in a native one, to tell the cost of the query from that of the browser. It builds the query
 * with the application's own builder, so a change there is measured here too. A table of filters
 * is crossed with the orders offered for each, then a set of search texts follows. All
 * measurements run one after another, so that none slows another.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import type { JSHandle } from 'playwright-core';
import { dbHelpers } from '../../apps/clinic/src/library/data/dbHelpers.ts';
import { createBuildClinicTreatmentsQuery } from '../../apps/clinic/src/records/treatments/list/createBuildClinicTreatmentsQuery.ts';
import {
  getTreatmentSortOptions,
  type TreatmentSortKey,
} from '../../apps/clinic/src/records/treatments/list/treatmentSorts.ts';
import {
  EMPTY_TREATMENTS_FILTERS,
  type TreatmentsFilters,
} from '../../apps/clinic/src/records/treatments/list/treatmentsFilters.ts';
import { builder, toQuery } from '../../e2e/support/compileQuery.ts';
import type { DataSystem } from '../../e2e/support/dataSystemOf.ts';
import { busiest, FAR_DOWN, firstPageOf, LIMIT_MS, PAGE_SIZE, RUNS } from './lists.ts';
import type { openNativeDatabase } from './nativeDatabase.ts';
import type { Line } from './printTable.ts';
import { measure, measureInPage } from './queries.ts';

/**
 * Both rights at once, for bills as well as prices: the viewer sees their own and those of others.
 */
const EVERYTHING = { own: true, others: true };

/** Times the clinic's treatments under every filter, in every order, and searched; first page and far down. */
export const measureTreatmentLists = async (
  system: JSHandle<DataSystem>,
  native: ReturnType<typeof openNativeDatabase>,
  organizationId: string,
): Promise<Line[]> => {
  // Counts back from now, so the month below is a window of 30 days, from 400 to 370 days ago,
  // whenever this runs.
  const daysAgo = (days: number) => new Date(Date.now() - days * DAY_MS).toISOString();
  // Looked up once, since it serves both alone and in the combined filter at the end.
  const doctor = await busiest(system, 'assigned_organization_member_id', 'treatments');
  const filters: Record<string, Partial<TreatmentsFilters>> = {
    all: {},
    done: { treatmentStatuses: ['done'] },
    ongoing: { treatmentStatuses: ['ongoing'] },
    upcoming: { treatmentStatuses: ['upcoming'] },
    'of a doctor': { assignedDoctorIds: doctor },
    'of nobody': { assignedDoctorIds: [null] },
    'of a service': { treatmentTypeIds: await busiest(system, 'treatment_type_id', 'treatments') },
    'of a patient': { patientProfileIds: await busiest(system, 'patient_profile_id', 'treatments') },
    'on a tooth': { involvedTeeth: ['Tooth36'] },
    'with a label': {
      treatmentLabelIds: await busiest(system, 'treatment_label_id', 'treatment_label_associations'),
    },
    'of labelled patients': {
      patientLabelIds: await busiest(system, 'patient_profile_label_id', 'patient_profile_label_associations'),
    },
    'of a month': { startDate: daysAgo(400), endDate: daysAgo(370) },
    'ongoing of a doctor on a tooth': {
      assignedDoctorIds: doctor,
      treatmentStatuses: ['ongoing'],
      involvedTeeth: ['Tooth36'],
    },
  };
  const lines: Line[] = [];
  const add = async (name: string, narrowed: Partial<TreatmentsFilters>, sort: TreatmentSortKey, searchText = '') => {
    // Filters name only what they narrow; the empty filters fill in the rest. The result is a
    // function that still needs the query builder, the dialect and its helpers.
    const rows = createBuildClinicTreatmentsQuery({
      filters: { ...EMPTY_TREATMENTS_FILTERS, ...narrowed },
      sort,
      searchText,
      organizationId,
      country: 'SY',
      viewer: { bills: { memberId: 'owner', ...EVERYTHING }, prices: EVERYTHING, toothNumbering: 'iso_3950' },
    })(builder, 'sqlite3', dbHelpers);
    // Only the whole list is also read far down. A search has no filters either, so its text is
    // checked as well: 'all' gives two lines for each order, 'done' or a search gives one.
    const isWhole = Object.keys(narrowed).length === 0 && !searchText;
    for (const [place, queries] of [
      ['', firstPageOf(rows)] as const,
      ...(isWhole ? [[`, row ${FAR_DOWN}`, [toQuery(rows.limit(PAGE_SIZE).offset(FAR_DOWN))]] as const] : []),
    ]) {
      // The same queries go to both databases with the same number of runs, so the two values of a
      // line can be compared.
      lines.push({
        name: `treatments ${name}, ${sort}${place}`,
        unit: 'ms',
        limit: LIMIT_MS,
        value: await measureInPage(system, queries, RUNS),
        native: await measure(native.prepare(queries), RUNS),
      });
    }
  };
  for (const [name, narrowed] of Object.entries(filters)) {
    // The orders are asked for with the filter applied, as the choice may depend on it.
    for (const sort of getTreatmentSortOptions({ ...EMPTY_TREATMENTS_FILTERS, ...narrowed })) {
      await add(name, narrowed, sort);
    }
  }
  // Different kinds of input: a single letter, one word, several words, digits alone, and words
  // together with digits.
  for (const searchText of [
    'محمد',
    'م',
    'عبد الله',
    'زيركون',
    '36',
    'رنا محمد تاج',
    '0944',
    'محمد خطيب 0933',
    'ثغضظ',
  ]) {
    // Each text is searched in two orders, which makes 18 lines for the nine texts.
    await add(`like ${searchText}`, {}, 'recentlyAdded', searchText);
    await add(`like ${searchText}`, {}, 'recentlyStarted', searchText);
  }
  return lines;
};
