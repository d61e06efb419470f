/*
 * Checks the pure rules behind the notes: which are shown and in what order, where reading begins,
 * when the layer opens by itself and what is stored on closing. `row`, `item` and `entry` build
 * the smallest input, and each test overrides only what it is about.
 */
import { expect, it } from 'vitest';
import {
  countUnviewed,
  initialPageIndex,
  intrusiveTipTypesToRecord,
  isWithinViewableWindow,
  selectWhatsNewItems,
  shouldAutoOpenWhatsNew,
} from './selectWhatsNewItems';
import type { WhatsNewEntry, WhatsNewItem } from './whatsNewItem';

/**
 * The other two times lie one millisecond to either side, to test the exact bounds.
 */
const NOW = '2026-05-01T09:00:00.000Z';
const BEFORE = '2026-05-01T08:59:59.999Z';
const AFTER = '2026-05-01T09:00:00.001Z';

const ZOOM = 'calendar_zoom_2026';
const TASKS = 'calendar_tasks_2026';
const SEARCH = 'appointment_search_2026';

/**
 * By default a quiet, unread note without time limits. The cast lets tests use types that the
 * registry doesn't know.
 */
const row = (type: string, more: object = {}) => ({
  id: `tip-${type}`,
  type: type as typeof ZOOM,
  intrusive: 0,
  viewableFrom: null,
  viewableUntil: null,
  viewId: null,
  ...more,
});
const item = (tipType: WhatsNewItem['tipType'], shouldRender?: WhatsNewItem['shouldRender']): WhatsNewItem => ({
  tipType,
  header: tipType,
  description: '',
  beta: false,
  shouldRender,
});
const entry = (tipType: WhatsNewItem['tipType'], isViewed: boolean, isIntrusive = false): WhatsNewEntry => ({
  item: item(tipType),
  tipId: `tip-${tipType}`,
  isViewed,
  isIntrusive,
});

// A note that starts and ends at this very moment is still shown: both bounds are inclusive.
it.each([
  [null, null, true],
  [NOW, NOW, true],
  [BEFORE, AFTER, true],
  [AFTER, null, false],
  [null, BEFORE, false],
])('shows a note from %s until %s: %s', (viewableFrom, viewableUntil, isShown) => {
  expect(isWithinViewableWindow({ viewableFrom, viewableUntil }, Date.parse(NOW))).toBe(isShown);
});

it('keeps the registry’s order, and leaves out notes without a row, for other readers or for another time', () => {
  // Search has two rows, of which the later one counts. One type is missing from the registry, and
  // the blocked times start only later.
  const rows = [
    row(SEARCH, { id: 'older' }),
    row('from_a_newer_version'),
    row(SEARCH, { viewId: 'view', intrusive: 1 }),
    row(ZOOM),
    row('member_blocked_times_2026', { viewableFrom: AFTER }),
    row('appointment_reminders_2026'),
  ];
  const registry = [
    item(ZOOM, ({ can }) => can({ on: 'appointments', action: 'read_any' })),
    item('appointment_reminders_2026', ({ can }) => can({ on: 'organization_settings', action: 'view' })),
    item('member_blocked_times_2026'),
    item(TASKS),
    item(SEARCH),
  ];
  // Refuses the settings, which hides the reminders although they have a row.
  const context = { can: ({ on }: { on: string }) => on === 'appointments', currencies: [] };
  expect(selectWhatsNewItems({ registry, rows, context, nowMs: Date.parse(NOW) })).toEqual([
    { item: registry[0], tipId: `tip-${ZOOM}`, isViewed: false, isIntrusive: false },
    { item: registry[4], tipId: `tip-${SEARCH}`, isViewed: true, isIntrusive: true },
  ]);
});

// In the last case the first unread page is at index 1 and two are unread. With none unread,
// reading begins at 0.
it.each([
  [[], 0, 0],
  [[true, true], 0, 0],
  [[true, false, true, false], 1, 2],
])('begins at the first unread page, and counts the unread ones: %j', (viewed, first, unread) => {
  const entries = viewed.map((isViewed) => entry(ZOOM, isViewed));
  expect([initialPageIndex(entries), countUnviewed(entries)]).toEqual([first, unread]);
});

it.each([
  ['new', true, entry(ZOOM, false, true), []],
  ['read', false, entry(ZOOM, true, true), []],
  ['closed before', false, entry(ZOOM, false, true), [ZOOM]],
  ['quiet', false, entry(ZOOM, false, false), []],
])('opens by itself for a note that is %s: %s', (_, isDue, announced, dismissedTipTypes) => {
  // The unread tasks note is quiet, so it must not open the layer in any of the cases.
  expect(shouldAutoOpenWhatsNew({ entries: [entry(TASKS, false), announced], dismissedTipTypes })).toBe(isDue);
});

it('records the intrusive notes that were shown or closed before, as long as the server has rows for them', () => {
  const rows = [
    row(SEARCH, { intrusive: 1 }),
    row(TASKS),
    row(ZOOM, { intrusive: 1 }),
    row('hidden', { intrusive: 1 }),
  ];
  const entries = [entry(TASKS, false), entry(ZOOM, true, true)];
  // The order is that of the rows. `given_up` has no row, tasks is quiet, and `hidden` was neither
  // shown nor closed.
  expect(intrusiveTipTypesToRecord({ rows, entries, alreadyDismissed: ['given_up', SEARCH] })).toEqual([SEARCH, ZOOM]);
});
