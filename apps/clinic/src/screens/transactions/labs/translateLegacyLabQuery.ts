/*
 * Turns the old `status`, `patient`, `month` and `tab` keys into the present filters and tab, and
 * copies other keys unchanged. Values that aren't recognized are left out, and the order of the
 * steps matters, since each may depend on the tab chosen so far.
 */
import { Constants } from '@quorvelane/domain/enums';
import type { RouteParams } from '#/library/lists/urlState/pickOwnParams';
import { DEFAULT_LAB_TAB, LAB_TABS, type LabTab } from './labPage';

const LEGACY_KEYS = ['status', 'patient', 'month', 'tab'];
const UUID = /^[\da-f]{8}-[\da-f]{4}-[\da-f]{4}-[\da-f]{4}-[\da-f]{12}$/i;

/**
 * Day 0 is the last day of the month before, and `Date.UTC` counts months from 0, so (2024, 2)
 * means day 0 of March: 29.
 */
const daysIn = (year: number, month: number) => new Date(Date.UTC(year, month, 0)).getUTCDate();

/** Translates the query of an old link to a lab's account, which people may have kept, into the present one. */
export const translateLegacyLabQuery = (query: RouteParams): { tab: LabTab | null; params: Record<string, string> } => {
  const first = (key: string) => {
    const value = query[key];
    return typeof value === 'object' ? value[0] : value;
  };
  const params: Record<string, string> = {};
  for (const key of Object.keys(query)) {
    const text = first(key);
    if (text !== undefined && !LEGACY_KEYS.includes(key)) params[key] = text;
  }
  let tab = LAB_TABS.find((known) => known === first('tab')) ?? null;

  const known: readonly string[] = Constants.public.Enums.lab_work_item_status;
  const statuses = (first('status') ?? '').split(',').filter((status) => known.includes(status));
  // A valid status overrides the tab named in the link, and must do so before the patient's key is
  // chosen.
  if (statuses.length > 0) {
    params.wStatus = statuses.join(',');
    tab = 'work-items';
  }
  const patient = first('patient') ?? '';
  if (UUID.test(patient)) params[(tab ?? DEFAULT_LAB_TAB) === 'work-items' ? 'wPatients' : 'xPatients'] = patient;

  const month = first('month') ?? '';
  const [, year, number] = /^(\d{4})-(\d{2})$/.exec(month) ?? [];
  if (year && number) {
    params.xFrom = `${month}-01`;
    params.xTo = `${month}-${String(daysIn(Number(year), Number(number))).padStart(2, '0')}`;
    // Only fills a gap: with `status=completed&month=2025-01` the tab stays `work-items`, though
    // the dates are still set.
    tab ??= 'transactions';
  }
  return { tab, params };
};
