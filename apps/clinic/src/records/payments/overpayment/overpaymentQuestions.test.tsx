/*
 * Shows a small patient screen on a test clinic and checks what the user is asked before an
 * overpayment is converted or a treatment deleted. Controls connects the real hooks to two buttons
 * and prints the found overpayments as JSON. A test fills the database and refuses rights first,
 * then renders, presses, and reads the dialog through `question`. Some tests go on to confirm, and
 * compare the stored rows and the tracked events.
 */
import type { PermissionChecker } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import { screen, waitFor, within } from '@testing-library/react';
import { Pressable, Text } from 'react-native';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { dismissQuestions, questions$ } from '#/device/alert/questions';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { openTestClinic } from '#test/openTestClinic';
import { TREATMENT_DELETE_BLOCKED_BY_TRANSACTIONS } from './useConfirmTreatmentDelete';
import { OVERPAYMENT_CONVERSION_BLOCKED, useConvertTreatmentOverpayment } from './useConvertTreatmentOverpayment';
import { useDeleteTreatment } from './useDeleteTreatment';
import { useTreatmentOverpayments } from './useTreatmentOverpayments';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // The overpayment query joins the patient profiles, so without this row it would find no
  // treatments.
  await clinic.db
    .insertInto('patient_profiles')
    .values({ id: 'samer', organization_id: 'clinic' } as StoredRow<'patient_profiles'>)
    .execute();
});
afterEach(async () => {
  // The questions live in a module outside the rendered screen, so one left open would still be
  // there in the next test.
  dismissQuestions();
  await clinic.close();
});

const addTreatment = async (
  id: string,
  price: number,
  payments: Partial<StoredRow<'transactions'>>[],
  currency = 'USD',
) => {
  await clinic.db
    .insertInto('treatments')
    .values({ id, patient_profile_id: 'samer', amount: price, currency } as StoredRow<'treatments'>)
    .execute();
  const common = {
    treatment_id: id,
    currency,
    kind: 'paid_by_patient_to_organization',
    paid_at: '2026-03-01',
  } as const;
  // Ids are the treatment id and the position, such as `crown-4`. Tests refer to payments this
  // way, so inserting one in the middle of a list changes the ids after it.
  for (const [index, payment] of payments.entries()) {
    await clinic.db
      .insertInto('transactions')
      .values({ ...common, id: `${id}-${index}`, ...payment } as StoredRow<'transactions'>)
      .execute();
  }
};

/**
 * This checker says yes to everything. Where a right is missing in these tests, the refusal comes
 * from `clinic.refused`.
 */
const ME = { memberId: 'me', can: () => true } as unknown as PermissionChecker;
const Patient = () => (
  <PermissionCheckerContext value={ME}>
    <Controls />
  </PermissionCheckerContext>
);

function Controls() {
  const { treatments, totalsByCurrency } = useTreatmentOverpayments({ patientId: 'samer' });
  const { requestConvertOverpayments } = useConvertTreatmentOverpayment();
  const deleteTreatment = useDeleteTreatment();
  // Passed to the deletion only, as an own treatment, so the right to delete own transactions
  // decides about its ordinary payments.
  const crown = { treatmentId: 'crown', treatmentLabel: 'تاج', patientProfileId: 'samer', isOwnTreatment: true };
  return (
    <>
      <Text testID="summary">
        {JSON.stringify([treatments.map((it) => [it.treatmentLabel, it.excess]), totalsByCurrency])}
      </Text>
      <Pressable role="button" onPress={() => requestConvertOverpayments({ treatments, patientProfileId: 'samer' })}>
        <Text>تحويل</Text>
      </Pressable>
      <Pressable role="button" onPress={() => deleteTreatment(crown)}>
        <Text>حذف</Text>
      </Pressable>
    </>
  );
}

/**
 * Gives a pair: the label and excess of each overpaid treatment, then the totals by currency.
 */
const summary = () => JSON.parse(screen.getByTestId('summary').textContent ?? '');
/**
 * Waits for the dialog and fails if there are two, because findByTestId accepts a single match.
 */
const question = async () => {
  const dialog = await screen.findByTestId('question-dialog');
  return {
    text: dialog.textContent,
    buttons: within(dialog)
      .getAllByRole('button')
      .map((it) => it.textContent),
  };
};
/**
 * Credit is recognised by having no treatment.
 */
const credits = () => clinic.db.selectFrom('transactions').select('amount').where('treatment_id', 'is', null).execute();

// The excesses are 30 for the crown, 30.01 for the root (100.006 - 70, rounded) and 5 euros for
// the bridge. The filling is over by 0.004, which rounds to nothing, so it is not listed. Dollars
// add up to 60.01 and euros stay separate.
it('lists overpayments, and converts those that the member may change', async () => {
  await addTreatment('crown', 0, [{ amount: 30 }]);
  await addTreatment('root', 70, [{ amount: 100.006 }]);
  await addTreatment('filling', 10, [{ amount: 10.004 }]);
  await addTreatment('bridge', 10, [{ amount: 15 }], 'EUR');
  await clinic.db
    .insertInto('treatment_tooth_associations')
    .values({ id: 'tooth', treatment_id: 'crown', tooth_id: 'Tooth16' } as StoredRow<'treatment_tooth_associations'>)
    .execute();
  // The crown has a price of 0, so its payment is removed whole, which needs the right to delete.
  // Root and bridge keep a smaller payment, which needs the right to write, so these two are the
  // ones held back.
  clinic.refused.add('non_own_transactions.write');
  const user = await clinic.show(<Patient />);
  await waitFor(() => expect(summary()[1]).toEqual({ USD: 60.01, EUR: 5 }));
  // String joins label and excess with a comma. A Set is used because the order of the list is not
  // part of the test.
  expect(new Set(summary()[0].map(String))).toEqual(new Set(['معالجة - 16,30', 'معالجة,30.01', 'معالجة,5']));

  // Two quick presses must not queue a second question, which would offer the same money again.
  await user.dblClick(screen.getByText('تحويل'));
  const { text, buttons } = await question();
  expect(text).toContain('دُفع لمعالجة "معالجة - 16" أكثر من قيمتها.');
  expect(text).toContain('لن تُحوَّل الزيادة في معالجات أخرى عددها 2، لأنك لا تملك صلاحية تعديل دفعاتها.');
  expect(new Set(buttons)).toEqual(new Set(['إلغاء', 'تحويل الزيادة إلى رصيد']));
  await user.click(screen.getByText('تحويل الزيادة إلى رصيد'));
  await waitFor(async () => expect(await credits()).toEqual([{ amount: 30 }]));
  await waitFor(() =>
    expect(clinic.track).toHaveBeenCalledExactlyOnceWith('treatment:overpayment_converted_to_credit', {
      treatmentId: 'crown',
    }),
  );
  // It was asked once.
  expect(questions$.peek()).toEqual([]);

  clinic.refused.add('non_own_transactions.delete');
  await clinic.sync();
  // What is left needs rights the member lacks, so the press explains this and offers no
  // conversion.
  await user.click(screen.getByText('تحويل'));
  await screen.findByText(OVERPAYMENT_CONVERSION_BLOCKED);
});

const KEEP = 'تحويل المبالغ المدفوعة إلى رصيد وحذف المعالجة';
const DELETE = 'حذف المعالجة ودفعاتها';
const payout = { amount: 5, kind: 'paid_by_organization_to_organization_member' } as const;
const expense = { amount: 5, kind: 'paid_by_organization_as_expense' } as const;

const OWN = 'own_transactions.delete';
const OTHERS = 'non_own_transactions.delete';
const REFUSAL = [TREATMENT_DELETE_BLOCKED_BY_TRANSACTIONS, ['حسنًا']] as const;
const CHANGES = 'سيؤدي هذا إلى تغيير الحسابات المالية لهذا المريض.';

// The rows pair the money on a treatment with the refused rights and the expected dialog. The
// choice to keep money as credit appears only if something was paid and the member may add
// transactions that are not their own, since credit never counts as own. A payout to the doctor
// needs the right to delete others' transactions even on an own treatment. Without any money, no
// right to delete transactions is needed.
it.each<[string, Partial<StoredRow<'transactions'>>[], refused: string[], readonly [string, readonly string[]]]>([
  ['an own treatment without money', [], [OWN, OTHERS], ['لا يمكن استعادة المعالجة', ['حذف المعالجة', 'إلغاء']]],
  ['a paid one', [{ amount: 5 }], [OTHERS], ['تحويل تلك المبالغ إلى رصيد', [KEEP, DELETE, 'إلغاء']]],
  ['one that is only due', [{ amount: 5, paid_at: null }], [], [CHANGES, [DELETE, 'إلغاء']]],
  [
    'a paid one without the right to give credit',
    [{ amount: 5 }],
    ['non_own_transactions.add'],
    [CHANGES, [DELETE, 'إلغاء']],
  ],
  ['one with an expense, without the right to delete it', [expense], [OWN], REFUSAL],
  ['one for which the clinic has paid its doctor', [payout], [], [CHANGES, [DELETE, 'إلغاء']]],
  ['the same without the right to delete payouts', [payout], [OTHERS], REFUSAL],
])('asks before it deletes %s', async (_what, payments, refused, [text, buttons]) => {
  for (const right of refused) clinic.refused.add(right);
  await addTreatment('crown', 10, payments);
  const user = await clinic.show(<Patient />);
  await user.click(screen.getByText('حذف'));
  const asked = await question();
  expect(asked.text).toContain(text);
  // Sorted on both sides, so the test checks which buttons there are and not their order.
  expect(asked.buttons.toSorted()).toEqual(buttons.toSorted());
});

it('says before it deletes a treatment what lab and doctor got for it', async () => {
  await clinic.insert('labs', { id: 'noor', name: 'مخبر النور' });
  await clinic.insert('lab_work_items', { id: 'zircon', lab_id: 'noor', treatment_id: 'crown' });
  await clinic.insert('user_organization_associations', { id: 'm-sami', user_id: 'sami' });
  await clinic.insert('user_profiles', { id: 'profile', user_id: 'sami', first_name: 'سامي' });
  const toLab = { ...expense, lab_work_item_id: 'zircon' };
  const toSami = { ...payout, payee_organization_association_id: 'm-sami' };
  // The lab got 40 + 20 = 60, and the 700 is only due, so it must not show. The doctor got 10
  // dollars, shown as the 9 euros entered for it, and 30 dollars, so his line has two amounts that
  // cannot be added. The last 3 has no lab or payee and falls under other expenses.
  await addTreatment('crown', 100, [
    { amount: 100 },
    { ...toLab, amount: 40 },
    { ...toLab, amount: 20 },
    { ...toLab, amount: 700, paid_at: null },
    { ...toSami, amount: 10, preferred_display_currency: 'EUR' },
    { ...toSami, amount: 30 },
    { ...expense, amount: 3 },
  ]);
  // `crown-4` is the fifth row above, the payout of 10 that prefers euros. Moving the rows would
  // attach the euros to another payment.
  const inEuros = { id: 'x', transaction_id: 'crown-4', currency: 'EUR', amount: 9 } as const;
  await clinic.insert('transaction_other_currency_amounts', inEuros);
  const user = await clinic.show(<Patient />);
  await user.click(screen.getByText('حذف'));
  const { text } = await question();
  expect(text).toContain('ما دفعته العيادة لأجلها');
  // Formatted amounts may contain no-break spaces, which the plain spaces in the patterns below
  // would not match.
  const lines = text?.replaceAll('\u00A0', ' ').split('\n') ?? [];
  expect(lines.some((line) => /^مخبر النور: 60 \S+$/.test(line))).toBe(true);
  // Either amount may come first.
  expect(lines.some((line) => /^سامي: (9|30) \S+ و(9|30) \S+$/.test(line))).toBe(true);
  expect(text).toContain('نفقات أخرى: 3');
  expect(text).not.toContain('700');
});

it.each([
  ['what labs are still owed for its work', true, ['مخبر النور: 70']],
  ['nothing of that while payments are still arriving', false, []],
])('says before it deletes a treatment %s', async (_what, isFirstSyncCompleted, owed) => {
  // Set before the screen is shown. While the first sync runs, payments may still be missing, and
  // a lab could seem to be owed money it already got.
  Object.assign(clinic.currentStatus, { isFirstSyncCompleted });
  await clinic.insert('labs', { id: 'noor', name: 'مخبر النور' }, { id: 'paid', name: 'مخبر الشام' });
  const work = { lab_id: 'noor', treatment_id: 'crown', currency: 'USD' } as const;
  // For the crown, zircon costs 100 with 30 paid, so 70 is owed. Metal costs 20 and is paid in
  // full, so its lab is not named. The 50 belongs to another treatment and must not be added.
  await clinic.insert(
    'lab_work_items',
    { ...work, id: 'zircon', amount: 100 },
    { ...work, id: 'metal', amount: 20, lab_id: 'paid' },
    { ...work, id: 'elsewhere', amount: 50, treatment_id: 'root' },
  );
  await addTreatment('crown', 200, [
    { ...expense, lab_work_item_id: 'zircon', amount: 30 },
    { ...expense, lab_work_item_id: 'metal', amount: 20 },
  ]);
  const user = await clinic.show(<Patient />);
  await user.click(screen.getByText('حذف'));
  // Without that heading the split has no second part, the default gives an empty text, and no lab
  // is found, as the second case expects.
  const [, unpaid = ''] = (await question()).text?.split('ما لم تدفعه العيادة') ?? [];
  expect(unpaid.match(/مخبر [^:]+: \d+/g) ?? []).toEqual(owed);
});

it.each([KEEP, DELETE])('deletes the treatment after the choice "%s", and reports a failure', async (choice) => {
  await addTreatment('crown', 10, [{ amount: 5 }]);
  const rows = () => clinic.db.selectFrom('treatments').select('id').execute();
  const user = await clinic.show(<Patient />);
  const choose = async () => {
    await user.dblClick(screen.getByText('حذف'));
    await user.click(await screen.findByText(choice));
  };
  // Makes the deletion of the treatment row fail. That is the last statement of the transaction,
  // so payments have been deleted, and with KEEP credit has been made, by the time it aborts.
  await clinic.powersync.execute(
    "create temp trigger full before delete on ps_data__treatments begin select raise(abort, 'full'); end",
  );
  await choose();
  await screen.findByText('بقي كل شيء كما كان. يرجى إعادة المحاولة.');
  expect(clinic.track).not.toHaveBeenCalled();
  expect(await rows()).toHaveLength(1);
  // The credit made before the failure has to be rolled back, or the patient would have both the
  // payment and the credit.
  expect(await credits()).toEqual([]);

  await clinic.powersync.execute('drop trigger full');
  // The failure notice has to be closed first, so that the second attempt starts without an open
  // question.
  await user.click(screen.getByText('حسنًا'));
  await choose();
  await waitFor(() =>
    expect(clinic.track).toHaveBeenCalledExactlyOnceWith('treatment:deleted', { treatmentId: 'crown' }),
  );
  expect(await rows()).toEqual([]);
  // The 5 becomes credit although the price is 10: on deletion all that was paid is kept, not just
  // an excess.
  expect(await credits()).toEqual(choice === KEEP ? [{ amount: 5 }] : []);
});
