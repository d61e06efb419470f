/*
 * Renders the balance above the payments on a test clinic and checks in which period a payment
 * counts. Work for 90 is charged in November and 40 of it is paid in December. The same mounted
 * cards are read twice, before and after the flag for choosing a basis is switched on.
 */
import { act, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isLabMonthPaidBasisChoiceEnabled$ } from '#/library/flags/featureFlags';
import { openTestClinic } from '#test/openTestClinic';
import { type LabPageState, labPageParsers } from '../labPage';
import { LabPageProvider, type useLabPage } from '../useLabPage';
import { LabTabBalanceCards } from './LabTabBalanceCards';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(async () => {
  // The flag is shared by the whole module, so it would stay on for later tests.
  act(() => isLabMonthPaidBasisChoiceEnabled$.set(false));
  await clinic.close();
});

const NOVEMBER = { xFrom: new Date(2025, 10, 1), xTo: new Date(2025, 10, 30) };
/**
 * Every filter is null but the period, which alone makes the scope a filtered one. The cast hides
 * that only the fields read by the cards are given.
 */
const page = {
  labId: 'sham',
  state: { ...Object.fromEntries(Object.keys(labPageParsers).map((key) => [key, null])), ...NOVEMBER } as LabPageState,
} as ReturnType<typeof useLabPage>;
/**
 * Tries again until the text fits, as the amounts come from a live query after the first render.
 */
const shows = (text: RegExp) =>
  vi.waitFor(() => expect(screen.getByTestId('account-balance').textContent).toMatch(text));

it('counts payments to a lab by their own dates, unless members may choose another way', async () => {
  const work = { lab_id: 'sham', treatment_id: 'crown', amount: 90, currency: 'USD' };
  await clinic.insert('treatments', { id: 'crown' });
  await clinic.insert('lab_work_items', { ...work, id: 'zircon', created_at: '2025-11-05T09:00:00.000Z' });
  await clinic.insert('transactions', {
    id: 'paid',
    kind: 'paid_by_organization_as_expense',
    lab_work_item_id: 'zircon',
    amount: 40,
    currency: 'USD',
    paid_at: '2025-12-02T09:00:00.000Z',
  });
  await clinic.show(
    <LabPageProvider value={page}>
      <LabTabBalanceCards tab="transactions" />
    </LabPageProvider>,
  );
  await shows(/^المتبقّي للمخبر حتى .*\u200f90\b.*المدفوع خلال الفترة \u200f0\b.*المستحق خلال الفترة \u200f90\b/);
  expect(screen.queryByTestId('lab-paid-basis-menu')).toBeNull();
  expect(screen.queryByText(/ولو سُدّد خارجها/)).toBeNull();
  // Nothing was chosen in the test, yet the basis becomes that of the work once the choice is
  // enabled: the 40 now counts in November.
  await act(async () => isLabMonthPaidBasisChoiceEnabled$.set(true));
  await shows(/المدفوع خلال الفترة \u200f40\b.*عن المستحق فيها، ولو سُدّد خارجها/s);
  expect(screen.getByTestId('lab-paid-basis-menu')).toBeTruthy();
});
