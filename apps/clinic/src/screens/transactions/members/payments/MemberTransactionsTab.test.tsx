/*
 * Shows the payments tab of a member who views their own account and checks what it displays,
 * offers and withholds. The page context is made by hand, with a mocked `setState` that records
 * changes to the filters, while the payments come from a test clinic. Rights are taken away
 * through `clinic.refused` before the tab is shown.
 */
import { screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { configureFts } from '#/library/data/search/configureFts';
import { readUrlValues } from '#/library/lists/urlState/urlValues';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { type MemberPageState, memberPageParsers } from '../memberPage';
import { MemberPageProvider, type useMemberPage } from '../useMemberPage';
import { MemberTransactionsTab } from './MemberTransactionsTab';

// Replaces the list component with the one from the test helpers.
vi.mock('#/components/lists/PageList', () => import('#test/pageList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await configureFts(clinic);
  await addMember(clinic.db, { id: 'samer' });
  // Vitest runs a function returned from `beforeEach` as cleanup after the test, so no `afterEach`
  // is needed.
  return clinic.close;
});

const setState = vi.fn();
/**
 * `isEmpty` only sets what the page reports about its tabs; it does not touch the database. The
 * state starts from the values of an address without parameters.
 */
const show = (state: Partial<MemberPageState> = {}, isEmpty = false) => {
  const page = {
    memberId: 'samer',
    isViewingSelf: true,
    state: { ...readUrlValues(memberPageParsers, {}), ...state },
    setState,
    allowedTypeIds: [],
    completelyEmptyTabs: { treatments: isEmpty, transactions: isEmpty },
  } as Partial<ReturnType<typeof useMemberPage>> as ReturnType<typeof useMemberPage>;
  return clinic.show(
    <UserProvider value={{ userId: 'samer' } as UserContextValue}>
      <MemberPageProvider value={page}>
        <MemberTransactionsTab />
      </MemberPageProvider>
    </UserProvider>,
  );
};

/**
 * All payouts share one payment group, so the tab should show them as a single payment of 80 × 2 =
 * 160. A total taken from just the first page would fall short of that.
 */
const MORE_THAN_A_PAGE = 80;
const pay = () =>
  clinic.insert(
    'transactions',
    ...Array.from({ length: MORE_THAN_A_PAGE }, (_, index) => ({
      id: `payout-${index}`,
      organization_id: 'clinic',
      kind: 'paid_by_organization_to_organization_member',
      payee_organization_association_id: 'samer',
      payment_group_id: 'month',
      paid_at: '2026-05-04T12:00:00.000Z',
      amount: 2,
      currency: 'USD',
    })),
  );

it('shows a doctor the whole of a long payout, and no way to change it', async () => {
  clinic.refused.add('non_own_transactions.write').add('non_own_transactions.delete');
  await pay();
  await show();
  const payment = await screen.findByTestId('payment-month');
  expect(payment.textContent).toMatch(/160.*80 بندًا$/);
  // The day's total may arrive later than the payment itself, so it is awaited separately.
  await waitFor(() => expect(screen.getByText(/صافي اليوم/).textContent).toContain('160'));
  expect(screen.queryByTestId('transaction-menu')).toBeNull();
});

it('offers to clear the filters when they hide everything', async () => {
  await pay();
  const user = await show({ xCur: 'EUR', unrealized: true });
  await user.click(await screen.findByTestId('member-transactions-clear-filters'));
  // The keys are exactly those of this tab's filters. `unrealized` was switched on but is missing
  // here, because clearing the filters must leave it as it is.
  expect(setState).toHaveBeenCalledWith({ xPatients: null, xTypes: null, xFrom: null, xTo: null, xCur: null });
});

it('offers no search in an account without payments', async () => {
  await show({}, true);
  expect(await screen.findByText('لا دفعات بعد')).toBeTruthy();
  expect(screen.queryByTestId('member-transactions-search')).toBeNull();
});

it('claims no empty account towards members who may not read its payments', async () => {
  // The page reports an empty account here, yet the refusal must win: the message about missing
  // payments would tell the viewer something they may not read.
  clinic.refused.add('own_transactions.read');
  await show({}, true);
  expect(await screen.findByText('الدخول غير مُصرّح لك')).toBeTruthy();
  expect(screen.queryByText('لا دفعات بعد')).toBeNull();
});
