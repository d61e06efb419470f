/*
 * Checks what the insights options keep across a restart, and how they follow the time zone and
 * the calendar. A restart is imitated by storing text and importing the options anew, so these
 * cases pass through the same reading code as on a device that holds that text. The options
 * imported at the top serve the time zone case and supply the names for the clean-up.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { openKeyValueStore } from '#/device/keyValue';
import { timeZone$ } from '#/library/locale/deviceLocale';
import { Temporal } from '#/utils/plainDates';
import { insightsOptions } from './insightsOptions';

const store = openKeyValueStore('user.');
const stored = (name: string) => `insights.options.${name}`;

/** The options after a restart, with `text` stored on the device. */
const readAgain = async (name: string, text: string) => {
  store.set(stored(name), text);
  // After the reset, the import would evaluate its own key-value module too. The mock hands it the
  // function already loaded here, so that it reads the store just written. `doMock` isn't hoisted,
  // so it must run before the import.
  vi.resetModules();
  vi.doMock('#/device/keyValue', () => ({ openKeyValueStore }));
  const { insightsOptions: options } = await import('./insightsOptions');
  return options;
};

const { TZ } = process.env;
afterEach(() => {
  process.env.TZ = TZ;
  vi.doUnmock('#/device/keyValue');
  // The period is set through `rangeValue` but stored under `dateRange`, which is a key here too.
  for (const name of Object.keys(insightsOptions)) store.remove(stored(name));
});

it('keeps the days of a period when the time zone changes', () => {
  process.env.TZ = 'Asia/Damascus';
  const [start, end] = ['2026-05-01', '2026-05-31'].map((day) => Temporal.PlainDate.from(day)) as [never, never];
  insightsOptions.rangeValue.set({ type: 'month', count: 1, start, end });
  expect(insightsOptions.dateRange.get().start).toEqual(new Date('2026-04-30T21:00:00.000Z'));
  process.env.TZ = 'Europe/Berlin';
  // A new `TZ` notifies nobody: `dateRange` is computed again because it reads `timeZone$`.
  // Midnight on 1 May is 21:00 UTC of the day before at UTC+3, and 22:00 at UTC+2.
  timeZone$.set('Europe/Berlin');
  expect(insightsOptions.dateRange.get().start).toEqual(new Date('2026-04-30T22:00:00.000Z'));
  expect(store.getString(stored('dateRange'))).toBe('{"start":"2026-05-01","end":"2026-05-31"}');
});

it.each([
  ['{"start":"2026-03-01","end":"2026-05-31"}', 'month 3 2026-03-01'],
  ['{"start":null,"end":null}', 'all 1 null'],
])('remembers %s as %s', async (text, expected) => {
  const { type, count, start } = (await readAgain('dateRange', text)).rangeValue.get();
  expect(`${type} ${count} ${start}`).toBe(expected);
});

// In turn: a day that doesn't exist, a start after the end, a missing end, no days, nothing
// stored, and no object. A missing day isn't null, so `{}` doesn't count as all time.
it.each([
  '{"start":"2026-02-30","end":"2026-05-31"}',
  '{"start":"2026-06-01","end":"2026-05-31"}',
  '{"start":"2026-06-01"}',
  '{}',
  'null',
  '7',
])('begins with this month where the remembered period is %s', async (text) => {
  const { type, count, start } = (await readAgain('dateRange', text)).rangeValue.get();
  const firstOfMonth = Temporal.Now.plainDateISO().with({ day: 1 });
  expect(`${type} ${count} ${start}`).toBe(`month 1 ${firstOfMonth}`);
});

it('shows the month that has begun since the start, until a period is chosen', async () => {
  const { rangeValue } = await readAgain('dateRange', 'null');
  // Must follow `readAgain`, which resets the modules: a `today$` imported at the top would be
  // another instance than the one that these options read.
  const { today$ } = await import('#/library/locale/deviceLocale');
  const shown = () => `${rangeValue.get().start} ${rangeValue.get().end}`;
  today$.set('2026-05-31');
  expect(shown()).toBe('2026-05-01 2026-05-31');
  today$.set('2026-06-01');
  expect(shown()).toBe('2026-06-01 2026-06-30');
  const [start, end] = ['2026-04-01', '2026-04-30'].map((day) => Temporal.PlainDate.from(day)) as [never, never];
  rangeValue.set({ type: 'month', count: 1, start, end });
  today$.set('2026-07-01');
  expect(shown()).toBe('2026-04-01 2026-04-30');
});

it.each(['"slices"', 'null', '{"a":1}'])('begins with the first mode where the remembered one is %s', async (text) => {
  expect((await readAgain('doctorPerformanceMode', text)).doctorPerformanceMode.get()).toBe('org_profit');
});
