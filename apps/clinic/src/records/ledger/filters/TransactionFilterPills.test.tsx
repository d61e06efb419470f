/*
 * Tests which filter pills are offered and which filters a click reports. Each test has its own
 * clinic, opened before and closed after it. `show` renders the pills with the given filters laid
 * over the empty ones and returns the user with a mock of `onChange`. As the mock changes no
 * state, a click shows up only in its last call, which the tests compare with the whole expected
 * filters.
 */
import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { EMPTY_TRANSACTION_FILTERS as NONE, type TransactionFilters } from '../transactionFilters';
import { TransactionFilterPills } from './TransactionFilterPills';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

const show = async (filters: Partial<TransactionFilters>, hidden: object = {}) => {
  const onChange = vi.fn();
  const user = await clinic.show(
    <UserProvider value={{ userId: 'rana' } as UserContextValue}>
      <TransactionFilterPills
        state={{ ...NONE, ...filters }}
        onChange={onChange}
        trackAs="transactions"
        testID="pills"
        {...hidden}
      />
    </UserProvider>,
  );
  // The pills may appear later than the first render, so the tests must not query them before
  // this.
  await screen.findByTestId('pills');
  return { user, onChange };
};
/**
 * `queryByRole` gives null instead of throwing when there is no such button, so this can also show
 * that a pill is absent.
 */
const pill = (name: string | RegExp) => screen.queryByRole('button', { name });

it('offers the wallets of each currency, also archived ones, whose transactions are still listed', async () => {
  await clinic.db
    .insertInto('wallets')
    .values([
      { id: 'safe', organization_id: 'clinic', name: 'الخزنة', currency: 'USD' },
      { id: 'old', organization_id: 'clinic', name: 'القديمة', currency: 'USD', archived_at: '2026-01-01' },
    ] as never)
    .execute();
  const { user, onChange } = await show({ walletKeys: ['default:TRY'] });
  // The pill is looked for by the currency of the chosen wallet, not by the group's name; the
  // code, the sign and the name of the currency are all accepted.
  await user.click(await screen.findByRole('button', { name: /TRY|₺|ليرة/ }));
  expect(screen.getByRole('menuitemcheckbox', { name: /القديمة.*مؤرشفة/ })).toBeTruthy();
  await user.click(screen.getByRole('menuitemcheckbox', { name: /الخزنة/ }));
  // The new wallet joins the one already chosen, and its key is the bare id without the prefix
  // used in the pills.
  expect(onChange).toHaveBeenLastCalledWith({ ...NONE, walletKeys: ['default:TRY', 'safe'] });
});

it('hides the filters that the list excludes, and those for what the member may not see', async () => {
  // The beneficiary pill needs more than one member. Two are added so that its absence below is
  // due to the refused right and not to a short list.
  await addMember(clinic.db, { id: 'rana' });
  await addMember(clinic.db, { id: 'omar' });
  const rights = ['patients.view', 'expense_categories.read', 'team_members.read'];
  for (const right of [...rights, 'wallet_transfers.read', 'wallet_balancing.read']) clinic.refused.add(right);
  const { user } = await show({}, { hiddenFields: ['walletKeys'], hiddenTransactionTypes: ['credit'] });
  for (const name of [/المرضى/, 'فئة النفقة', 'المستفيد', 'المحفظة']) expect(pill(name)).toBeNull();
  await user.click(screen.getByRole('button', { name: 'النوع' }));
  const types = screen.getAllByRole('menuitemcheckbox').map(({ textContent }) => textContent);
  // Credit is missing because of the prop, transfers and balance because of the refused rights.
  // The first entry is the one for all types.
  expect(types).toEqual(['الكل', 'الدخل', 'النفقات']);
});

it('removes the category once expenses are no longer listed, and keeps the other filters', async () => {
  const { user, onChange } = await show({
    expenseCategoryIds: [null],
    patientProfileIds: ['huda'],
    treatmentId: 'crown',
  });
  await user.click(screen.getByRole('button', { name: 'النوع' }));
  await user.click(screen.getByRole('menuitemcheckbox', { name: 'الدخل' }));
  // `NONE` supplies the empty `expenseCategoryIds`, so this fails if the category outlives the
  // change of type.
  expect(onChange).toHaveBeenLastCalledWith({
    ...NONE,
    transactionTypes: ['income'],
    patientProfileIds: ['huda'],
    treatmentId: 'crown',
  });
});
