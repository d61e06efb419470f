/*
 * Renders the money panel over a test clinic and reads the result from the label of the graph,
 * which spells out the sums by day. The date is set by hand, so that the month under test is fixed
 * and can be moved on. The cases cover the change of month, the choice of currency and the state
 * before the first sync.
 */
import { act, cleanup, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { EnabledCurrenciesProvider } from '#/library/locale/clinicCurrencies';
import { today$ } from '#/library/locale/deviceLocale';
import { openTestClinic } from '#test/openTestClinic';
import { MoneyByDay } from './MoneyByDay';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
/**
 * The date is shared by the whole module, so the real one is kept here and put back after each
 * test.
 */
const today = today$.peek();

const pay = (paid_at: string, amount: number, currency = 'USD', kind = 'paid_by_patient_to_organization') =>
  clinic.insert('transactions', {
    id: crypto.randomUUID(),
    organization_id: 'clinic',
    kind,
    amount,
    currency,
    paid_at,
  });

beforeEach(async () => {
  today$.set('2026-11-30');
  clinic = await openTestClinic();
  // Both payments of the 10th must be added up to 100. Dollars have three rows in November against
  // one in euros, so they are shown first although the euro amount is far larger. The last payment
  // belongs to December and must not appear yet.
  await pay('2026-11-10T12:00:00.000Z', 70);
  await pay('2026-11-10T12:00:00.000Z', 30);
  await pay('2026-11-12T12:00:00.000Z', 45, 'USD', 'paid_by_organization_as_expense');
  await pay('2026-11-12T12:00:00.000Z', 9_000, 'EUR');
  await pay('2026-12-01T12:00:00.000Z', 20);
});
afterEach(async () => {
  today$.set(today);
  await clinic.close();
});

const graph = async () => (await screen.findByRole('img')).getAttribute('aria-label');

it('shows this month in the currency that is used most, and the next one as soon as it begins', async () => {
  await clinic.show(<MoneyByDay />);
  await waitFor(async () => expect(await graph()).toMatch(/10: المقبوض 100؛ 12: المدفوع 45$/));
  // No new rows are written: the change of date alone must move the panel to the next month.
  act(() => today$.set('2026-12-01'));
  await waitFor(async () => expect(await graph()).toMatch(/\. 1: المقبوض 20$/));
});

it.each([
  ['euros', /يورو/, /12: المقبوض 9,?000$/],
  ['old pounds, in which treatments of former years are priced', /ليرة سورية قديمة/, /13: المقبوض 70,?000$/],
])('changes the currency to %s, also for the next time', async (_, name, shown) => {
  // Stored as SYP, which is not among the enabled currencies below. The menu must still offer it
  // because the month has money in it.
  await pay('2026-11-13T12:00:00.000Z', 70_000, 'SYP');
  const chart = (
    <EnabledCurrenciesProvider value={['USD', 'SYP_adjusted2026', 'EUR']}>
      <MoneyByDay />
    </EnabledCurrenciesProvider>
  );
  const user = await clinic.show(chart);
  await graph();
  await user.click(screen.getByTestId('dashboard-money-currency'));
  await user.click(await screen.findByRole('menuitemcheckbox', { name }));
  await waitFor(async () => expect(await graph()).toMatch(shown));
  expect(screen.getByText('المبالغ المسعّرة بهذه العملة وحدها')).toBeDefined();

  // Unmounts the panel, so the choice cannot survive in its component state. The second rendering
  // must find it elsewhere.
  cleanup();
  await clinic.show(chart);
  await screen.findByRole('img');
  await waitFor(async () => expect(await graph()).toMatch(shown));
});

it('shows no sums before all money is on the device', async () => {
  // Must be set before the panel is rendered, so that it starts in the unsynced state.
  clinic.currentStatus.isFirstSyncCompleted = false;
  await clinic.show(<MoneyByDay />);
  expect(await screen.findByText('نُحضّر بيانات المعاملات')).toBeDefined();
  expect(screen.queryByRole('img')).toBeNull();
});
