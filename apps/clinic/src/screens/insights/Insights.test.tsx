/*
 * Renders the whole insights screen against a test clinic database and checks what a member can
 * read on it. The cases cover a change of month while the screen is open, what missing rights or
 * data hide, and recovery from a failed query. The day, currency and range live in shared state
 * outside the component, so they are set before rendering.
 */
import { act, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { failureWords } from '#/components/boundaries/failureWords';
import { createListIndexes } from '#/library/data/createListIndexes';
import { today$ } from '#/library/locale/deviceLocale';
import { Temporal } from '#/utils/plainDates';
import { openTestClinic } from '#test/openTestClinic';
import { Insights } from './Insights';
import { insightsOptions } from './insightsOptions';
import { createRangeForPeriod } from './period/periodRanges';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
// The chosen currency and range outlive a test, so each one starts again from US dollars and May
// 2026.
beforeEach(async () => {
  clinic = await openTestClinic();
  await createListIndexes(clinic.powersync);
  insightsOptions.selectedCurrency.set('USD');
  insightsOptions.rangeValue.set(createRangeForPeriod('month', 1, Temporal.PlainDate.from('2026-05-31')));
});
/**
 * Read while the module loads, before a test changes the day, so that afterEach can put it back.
 */
const today = today$.peek();
afterEach(async () => {
  await clinic.close();
  today$.set(today);
});

/**
 * One patient is enough to get past the empty state that replaces the figures.
 */
const addPatient = () =>
  clinic.insert('patient_profiles', { id: 'layan', organization_id: 'clinic', created_at: '2026-04-02T10:00:00.000Z' });

it('reaches a new month on its first day, on a screen that stayed open', async () => {
  today$.set('2026-05-31');
  await addPatient();
  const user = await clinic.show(<Insights />);
  const period = () => screen.getByTestId('period').textContent;
  const next = screen.getByRole('button', { name: 'الفترة التالية' });
  expect(period()).toContain('أيار');
  // May holds today, so there is no later period to go to yet.
  expect(next.getAttribute('aria-disabled')).toBe('true');
  // Only the day changes here, without a new render from outside: the open screen has to notice it
  // and allow June.
  act(() => today$.set('2026-06-01'));
  await user.click(next);
  expect(period()).toContain('حزيران');
});

const PROFIT = 'ربح العيادة';
const COUNTS = 'حالة المعالجات';

// Each row lists texts that must appear. PROFIT and COUNTS are also checked the other way: a row
// that leaves one out expects it to be absent.
it.each<[string, { refused?: string; isEmpty?: true; isArriving?: true }, shown: string[]]>([
  ['with all rights', {}, [PROFIT, COUNTS]],
  [
    "without the right to others' expenses",
    { refused: 'non_own_org_expenses.read' },
    ['النفقات العامة للزملاء', COUNTS],
  ],
  ['without the right to own payments', { refused: 'own_transactions.read' }, ['معاملاتك المالية', COUNTS]],
  ["without the right to others' treatments", { refused: 'non_own_treatments.read_basic' }, ['معالجات الزملاء']],
  ['in a clinic without patients', { isEmpty: true }, ['لا مرضى بعدُ']],
  ['before the whole clinic has arrived', { isArriving: true }, ['نُحضّر بيانات العيادة']],
])('%s, shows no figures but those of the whole clinic', async (_, { refused, isEmpty, isArriving }, shown) => {
  if (!isEmpty) await addPatient();
  if (refused) clinic.refused.add(refused);
  // Set before rendering, so the screen already sees an unfinished first sync on its first render.
  clinic.currentStatus.isFirstSyncCompleted = !isArriving;
  await clinic.show(<Insights />);
  const text = document.body.textContent ?? '';
  for (const wanted of shown) expect(text).toContain(wanted);
  // Without the right to own payments, for example, this expects [false, true]: no profit, but
  // still the counts.
  expect([text.includes(PROFIT), text.includes(COUNTS)]).toEqual([shown.includes(PROFIT), shown.includes(COUNTS)]);
});

it('shows the figures of another period when those of one could not be read', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await addPatient();
  const NAMES = 'treatment_types_translations';
  // Keeps the view's own definition, so that it can be recreated exactly after being dropped to
  // make the query fail.
  const { sql } = await clinic.powersync.get<{ sql: string }>('select sql from sqlite_master where name = ?', [NAMES]);
  await clinic.powersync.execute(`drop view ${NAMES}`);
  const user = await clinic.show(<Insights />);
  const panel = () => screen.getByRole('region', { name: COUNTS }).textContent;
  expect(panel()).toContain(failureWords.title);
  // The view has to be back before the period changes, or the figures of the new period would fail
  // too.
  await clinic.powersync.execute(sql);
  await user.click(screen.getByRole('button', { name: 'الفترة السابقة' }));
  await screen.findByTestId('insights-headline');
  expect(panel()).not.toContain(failureWords.title);
});
