/*
 * Renders the treatments tab of a member over a test database and checks the rows, their menus,
 * the overpaid alert and the words for the filters. `show` fills the database and supplies a
 * hand-made page context, so a test varies the page only through its state. Paying and changing
 * the state end in mocks, whereas an advance goes through its form into the database.
 */
import { screen, waitFor, within } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import type { MemberPageState } from '../memberPage';
import { UNREALIZED_TOGGLE_LABEL } from '../memberTexts';
import { MemberPageProvider, type useMemberPage } from '../useMemberPage';
import { MemberTreatmentsTab } from './MemberTreatmentsTab';

vi.mock('#/components/lists/PageList', () => import('#test/pageList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
// The returned function is run by Vitest as cleanup after each test, so no `afterEach` is needed.
beforeEach(async () => {
  clinic = await openTestClinic();
  return clinic.close;
});

const openPayout = vi.fn();
const setState = vi.fn();

/**
 * Each treatment costs 100 and is fully paid by the patient, so the share is 40. Payouts of 10, 40
 * and 45 leave 30, 0 and -5, which gives one treatment of each kind.
 */
const show = async (state: Partial<MemberPageState> = {}) => {
  await clinic.insert('patient_profiles', { id: 'layan', organization_id: 'clinic', first_name: 'ليان' });
  await clinic.insert('treatment_types', { id: 'type', name: 'تاج' });
  for (const [id, payout] of [
    ['owed', 10],
    ['settled', 40],
    ['overpaid', 45],
  ] as const) {
    const money = { organization_id: 'clinic', treatment_id: id, currency: 'USD', paid_at: '2026-03-02T09:00:00.000Z' };
    await clinic.insert('treatments', {
      id,
      patient_profile_id: 'layan',
      treatment_type_id: 'type',
      assigned_organization_member_id: 'samer',
      assigned_organization_member_profit_share: 0.4,
      amount: 100,
      currency: 'USD',
      created_at: '2026-03-01T09:00:00.000Z',
    });
    await clinic.insert(
      'transactions',
      { ...money, id: `${id}-in`, kind: 'paid_by_patient_to_organization', amount: 100 },
      {
        ...money,
        id: `${id}-out`,
        kind: 'paid_by_organization_to_organization_member',
        payee_organization_association_id: 'samer',
        amount: payout,
      },
    );
  }
  // `canSeeOverview` has to be true, or the tab shows the notice of missing access and no list.
  // `state` is spread last so that a test can also switch `unrealized` on.
  const page = {
    memberId: 'samer',
    isViewingSelf: false,
    state: { unrealized: false, ...state },
    setState,
    completelyEmptyTabs: { treatments: false, transactions: false },
    canPayMember: true,
    canSeeOverview: true,
    openPayout,
  } as Partial<ReturnType<typeof useMemberPage>> as ReturnType<typeof useMemberPage>;
  return clinic.show(
    <UserProvider value={{ userId: 'rana' } as UserContextValue}>
      <MemberPageProvider value={page}>
        <MemberTreatmentsTab />
      </MemberPageProvider>
    </UserProvider>,
  );
};

it('shows what is left to pay of each share, and offers to pay it', async () => {
  const user = await show();
  const row = await screen.findByTestId('member-treatment-owed');
  expect(row.textContent).toContain('30');
  expect(screen.getByTestId('member-treatment-settled').textContent).toContain('مدفوعة بالكامل');
  expect(screen.getByTestId('member-treatment-overpaid').textContent).toContain('مدفوعة بزيادة');

  const openMenu = (id: string) => user.click(screen.getByTestId(`member-treatment-menu-${id}`));
  // With 40 earned and 40 paid out there is nothing to pay, so the menu holds no payment.
  await openMenu('settled');
  expect(within(await screen.findByRole('menu')).queryByText('تسديد دفعة')).toBeNull();
  // Closes the first menu before the next one is opened.
  await user.keyboard('{Escape}');
  await openMenu('owed');
  await user.click(await screen.findByText('تسديد دفعة'));
  expect(openPayout).toHaveBeenCalledWith({ id: 'owed', currency: 'USD' });
});

it('pays ahead for a treatment that the patient has not paid', async () => {
  await addMember(clinic.db, { id: 'samer' });
  const user = await show();
  await screen.findByTestId('member-treatment-owed');
  // Removes both the patient's 100 and the payout of 10. The share of the money received falls to
  // 0, so nothing is owed, but 40 of the whole price can still be earned, and the menu offers an
  // advance in place of a payment.
  await clinic.db.deleteFrom('transactions').where('treatment_id', '=', 'owed').execute();
  await clinic.sync();
  // A menu that is open while its row changes may not show it.
  await waitFor(() => expect(screen.getByTestId('member-treatment-owed').textContent).not.toContain('30'));
  await user.click(screen.getByTestId('member-treatment-menu-owed'));
  await user.click(await screen.findByText('تسجيل سلفة'));
  await user.type(await screen.findByTestId('payout-amount'), '25');
  await user.click(screen.getByTestId('form-save'));
  // Saving takes a while, so the check is repeated until the row is there. The earlier
  // transactions of this treatment are gone, so the single expected row must be the advance.
  await waitFor(async () => {
    const paid = clinic.db.selectFrom('transactions').selectAll().where('treatment_id', '=', 'owed');
    const row = { amount: 25, currency: 'USD', payee_organization_association_id: 'samer', organization_id: 'clinic' };
    expect(await paid.execute()).toMatchObject([row]);
  });
});

it('leads from the alert to the overpaid treatments', async () => {
  const user = await show();
  const alert = await screen.findByTestId('member-overpaid-alert');
  // Only the payout of 45 exceeds its share of 40, hence the wording for a single treatment.
  expect(alert.textContent).toContain('دُفع للطبيب أكثر من مستحقاته في معالجة واحدة (');
  await user.click(screen.getByTestId('member-overpaid-alert-show'));
  // `setState` is a mock, so the list does not change here; the test ends at the state that the
  // alert asks for.
  expect(setState).toHaveBeenCalledWith({ tPay: ['overpaid'] });
});

// The second filter leaves the overpaid treatment out of the list, but the alert still finds it,
// because the summary query puts its own payment status in place of the chosen ones. Only the
// closing words change.
it.each<[Partial<MemberPageState>, string]>([
  [{}, 'مخصومة من مستحقاته في البطاقات أعلاه'],
  [{ tPay: ['unpaid', 'partially-paid'] }, 'لا تشمل البطاقات أعلاه هذه الزيادة'],
])('says whether the balance above includes the overpayment: %o', async (state, told) => {
  await show(state);
  expect((await screen.findByTestId('member-overpaid-alert')).textContent).toContain(told);
});

// Every price is paid in full, so the shares are the same with `unrealized` on and the overpaid
// treatment still matches the filter.
it('names the filters above the rows, but not the way in which shares are calculated', async () => {
  await show({ unrealized: true, tPay: ['overpaid'] });
  const words = (await screen.findByTestId('filter-words')).textContent;
  expect(words).toContain('حالة الدفع: مدفوعة بزيادة');
  expect(words).not.toContain(UNREALIZED_TOGGLE_LABEL);
});
