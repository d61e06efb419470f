/*
 * Runs one payout through the editor against a test database, in three edits that build on each
 * other: a new amount, a correction in the currency handed over, and an amount above the payee's
 * share. Each edit starts from a row passed to `edit`, goes through the rendered form, and is
 * checked in the stored transaction. The order matters, because the last edit relies on the amount
 * saved by the first and on the second payout being gone.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { questions$ } from '#/device/alert/questions';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { moneyRow } from '#test/moneyRow';
import { openTestClinic } from '#test/openTestClinic';
import { storedTransaction } from '#test/storedTransaction';
import { useTransactionEditor } from './useTransactionEditor';

let editor: ReturnType<typeof useTransactionEditor>;
/**
 * Hands the hook's result out to the test, which calls `edit` directly since no list is rendered.
 * The variable is set again on each render.
 */
function Editor() {
  editor = useTransactionEditor({});
  return editor.layers;
}

it('edits a payout, and asks before it exceeds the member’s share', async () => {
  const clinic = await openTestClinic();
  try {
    await addMember(clinic.db, { id: 'lina' });
    await clinic.insert('patient_profiles', { id: 'samer', organization_id: 'clinic', first_name: 'سامر' });
    await clinic.insert('treatment_types', { id: 'crown', name: 'تاج' });
    // The treatment has been given to another doctor since.
    const treatment = { patient_profile_id: 'samer', treatment_type_id: 'crown', currency: 'USD' };
    // Assigned to another member than the payee, so the form has to find the treatment through the
    // payout and not among the payee's own.
    await clinic.insert('treatments', { id: 'crown', ...treatment, assigned_organization_member_id: 'omar' });
    const payout = {
      id: 'payout',
      kind: 'paid_by_organization_to_organization_member',
      payee_organization_association_id: 'lina',
      treatment_id: 'crown',
      amount: 100,
      currency: 'USD',
      paid_at: '2026-05-04T12:00:00.000Z',
    } as const;
    await clinic.insert('transactions', payout);

    const user = await clinic.show(
      <UserProvider value={{ userId: 'rana' } as UserContextValue}>
        <Editor />
      </UserProvider>,
    );
    act(() => editor.edit(moneyRow(payout)));
    const chosen = await screen.findByTestId('payout-treatment');
    // The name of the treatment is read from the database, so it can appear after the field does.
    await waitFor(() => expect(chosen.textContent).toContain('تاج · سامر'));
    await user.clear(screen.getByTestId('payout-amount'));
    // The amount field takes a sum: 100+20 is stored as 120.
    await user.type(screen.getByTestId('payout-amount'), '100+20');
    await user.click(screen.getByTestId('form-save'));
    // Saving is asynchronous. The closed form is the sign that the row can be read.
    await waitFor(() => expect(screen.queryByTestId('payout-form')).toBeNull());
    expect(await storedTransaction(clinic.db, 'payout')).toMatchObject({ treatment_id: 'crown', amount: 120 });

    // What was handed over in euros is corrected in euros.
    const inEuros = { ...payout, id: 'in euros', preferred_display_currency: 'EUR' } as const;
    const handedOver = { currency: 'EUR', amount: 80 } as const;
    await clinic.insert('transactions', inEuros);
    await clinic.insert('transaction_other_currency_amounts', { id: 'e', transaction_id: inEuros.id, ...handedOver });
    // The row is built by hand, so it must repeat the 80 euros that were just stored beside the
    // payout.
    act(() => editor.edit(moneyRow({ ...inEuros, other_currency_amounts: [handedOver] })));
    await waitFor(() => expect(screen.getByTestId('payout-amount')).toHaveProperty('value', '80'));
    await user.clear(screen.getByTestId('payout-amount'));
    await user.type(screen.getByTestId('payout-amount'), '40');
    await user.click(screen.getByTestId('form-save'));
    await waitFor(() => expect(screen.queryByTestId('payout-form')).toBeNull());
    const corrected = await storedTransaction(clinic.db, inEuros.id);
    // The correction keeps the payout's own rate: 80 euros were worth 100 dollars, so 40 euros are
    // worth 50.
    expect(corrected).toMatchObject({ amount: 50, currency: 'USD', entered: [{ currency: 'EUR', amount: 40 }] });
    // Left in place, these 50 dollars would use up part of the share that is checked next.
    await clinic.db.deleteFrom('transactions').where('id', '=', inEuros.id).execute();

    // The treatment is the payee's again, with a share of half its price.
    const hers = {
      assigned_organization_member_id: 'lina',
      assigned_organization_member_profit_share: 0.5,
      amount: 400,
    };
    await clinic.db.updateTable('treatments').set(hers).execute();
    act(() => editor.edit(moneyRow({ ...payout, amount: 120 })));
    await user.clear(await screen.findByTestId('payout-amount'));
    await user.type(screen.getByTestId('payout-amount'), '1200');
    await user.click(screen.getByTestId('form-save'));
    // The share is 0.5 × 400 = 200, and 1200 is 1000 more. The 120 already stored belong to the
    // payout being edited and don't reduce what is left.
    await screen.findByText(/أكبر من الباقي من حصة الطبيب بمقدار 1,000/);
    expect(await storedTransaction(clinic.db, 'payout')).toMatchObject({ amount: 120 });
    // The question was never answered. It lives outside the rendered tree, so it is taken away
    // here.
    questions$.set([]);
  } finally {
    await clinic.close();
  }
});
