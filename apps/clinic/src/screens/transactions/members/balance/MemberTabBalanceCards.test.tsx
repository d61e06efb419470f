/*
 * Renders the balance cards against a test clinic with a single treatment and reads the Arabic
 * text they show. The treatment costs 1000 at a share of one half; the patient paid 400 of it in
 * November and the member got 150 in December, so 200 is earned and 50 is left. A small wrapper
 * plays the account page: it supplies the page context and holds the switch for unpaid amounts, so
 * that a click in the menu comes back to the cards as new state.
 */
import { act, screen } from '@testing-library/react';
import { useMemo, useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isMonthPaidBasisChoiceEnabled$ } from '#/library/flags/featureFlags';
import { openTestClinic } from '#test/openTestClinic';
import { type MemberPageState, type MemberTab, memberPageParsers } from '../memberPage';
import { MemberPageProvider, type useMemberPage } from '../useMemberPage';
import { MemberTabBalanceCards } from './MemberTabBalanceCards';
import { memberPaidBasisPreference$ } from './useMemberPaidBasis';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.insert('treatments', {
    id: 'crown',
    assigned_organization_member_id: 'rana',
    assigned_organization_member_profit_share: 0.5,
    amount: 1000,
    currency: 'USD',
    created_at: '2025-11-05T09:00:00.000Z',
  });
  const money = { treatment_id: 'crown', currency: 'USD' };
  // The payout falls in the month after the patient's payment, so that the two ways of dating it
  // give different sums for November.
  const payout = {
    kind: 'paid_by_organization_to_organization_member',
    payee_organization_association_id: 'rana',
    paid_at: '2025-12-02T09:00:00.000Z',
  };
  await clinic.insert(
    'transactions',
    { ...money, id: 'in', amount: 400, kind: 'paid_by_patient_to_organization', paid_at: '2025-11-10T09:00:00.000Z' },
    { ...money, ...payout, id: 'out', amount: 150 },
  );
});
afterEach(async () => {
  // Both values live at module level and would otherwise carry over into the next test.
  act(() => {
    isMonthPaidBasisChoiceEnabled$.set(false);
    memberPaidBasisPreference$.set({});
  });
  await clinic.close();
});

/**
 * Built from the parser keys, so that a newly added filter starts as null here without a change to
 * this test.
 */
const NOTHING = {
  ...Object.fromEntries(Object.keys(memberPageParsers).map((key) => [key, null])),
  unrealized: false,
} as MemberPageState;
const NOVEMBER = { xFrom: new Date(2025, 10, 1), xTo: new Date(2025, 10, 30) };

type Props = { tab: MemberTab; filters?: Partial<MemberPageState>; canSeeOverview?: boolean };
function Account({ tab, filters, canSeeOverview = true }: Props) {
  const [unrealized, setUnrealized] = useState(false);
  const page = useMemo(
    () => ({
      memberId: 'rana',
      isViewingSelf: false,
      canSeeOverview,
      state: { ...NOTHING, ...filters, unrealized },
      toggleUnrealized: () => setUnrealized((isIncluded) => !isIncluded),
    }),
    [filters, canSeeOverview, unrealized],
  );
  return (
    <MemberPageProvider value={page as unknown as ReturnType<typeof useMemberPage>}>
      <MemberTabBalanceCards tab={tab} />
    </MemberPageProvider>
  );
}
/**
 * The amounts appear only once the query has answered, so the text is read again until it matches.
 */
const shows = (text: RegExp) =>
  vi.waitFor(() => expect(screen.getByTestId('account-balance').textContent).toMatch(text));

it('shows what a doctor is still owed, on request including what patients have not paid yet', async () => {
  const user = await clinic.show(<Account tab="treatments" />);
  await shows(/^المتبقي للطبيب.*50.*المدفوع للطبيب 150 من 200$/);
  await user.click(screen.getByRole('button', { name: 'خيارات' }));
  await user.click(await screen.findByRole('menuitemcheckbox', { name: 'تضمين ما لم يدفعه المريض بعد' }));
  // The share now comes from the whole price: half of 1000 is 500, less the 150 paid out leaves
  // 350.
  await shows(/^المتبقي للطبيب.*350.*المدفوع للطبيب 150 من 500$/);
});

it('shows no balance to members who have only a part of the money on their device', async () => {
  await clinic.show(<Account tab="treatments" canSeeOverview={false} />);
  expect(screen.queryByTestId('account-balance')).toBeNull();
});

// By work, November holds the 150 paid in December, because it pays for the 200 earned in
// November. By the day of payment, November holds 0 and the full 200 is still left at its end.
it('counts a payout in the month of its work, unless the day of the payment was chosen', async () => {
  act(() => memberPaidBasisPreference$.set({ basis: 'paidAt' }));
  const user = await clinic.show(<Account tab="transactions" filters={NOVEMBER} />);
  // While the choice is disabled, the stored preference has no effect.
  await shows(
    /^المتبقي للطبيب حتى .*\u200f50\b.*المدفوع للطبيب خلال الفترة \u200f150\b.*ولو سُدّد خارجها.*المستحق خلال الفترة \u200f200\b/s,
  );
  expect(screen.queryByTestId('member-paid-basis-menu')).toBeNull();

  // The stored "paidAt" takes effect as soon as the flag is on; the test neither renders again nor
  // chooses anew.
  await act(async () => isMonthPaidBasisChoiceEnabled$.set(true));
  await shows(/^المتبقي للطبيب حتى .*\u200f200\b.*خلال الفترة \u200f0\b.*خلال الفترة \u200f200\b/);
  await user.click(screen.getByRole('button', { name: 'خيارات' }));
  await user.click(await screen.findByTestId('member-paid-basis'));
  const [byDay, byWork] = screen.getAllByRole('radio');
  // This basis is already in force, so choosing it again must not be tracked; the switch to "work"
  // below is a real change and is tracked once.
  await user.click(byDay as HTMLElement);
  expect(clinic.track).not.toHaveBeenCalled();
  await user.click(byWork as HTMLElement);
  expect(clinic.track).toHaveBeenCalledExactlyOnceWith('transaction:member_paid_basis_changed', { basis: 'work' });
  await shows(/\u200f50\b.*خلال الفترة \u200f150\b/);
  await user.click(screen.getByText('إغلاق'));
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'خيارات' }));
});
