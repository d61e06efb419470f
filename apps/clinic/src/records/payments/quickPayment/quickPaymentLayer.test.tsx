/*
 * Drives the payment layer as a user would and then reads the clinic's database to see what was
 * booked. Each test opens a fresh clinic with two patients, adds treatments with `treat`, and
 * renders the layer through `open` or a small wrapper that changes its props. Typed amounts are
 * checked twice: first in the text of the payable rows, then in the stored transactions. Rights,
 * sync status and remembered settings must be set before the layer is shown if a test depends on
 * them from the start.
 */
import { evaluatePredicate, type PermissionChecker, type PermissionPredicate } from '@quorvelane/domain/permissions';
import { type ClinicDatabase, MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import { act, screen, waitFor } from '@testing-library/react';
import type { Insertable } from 'kysely';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { TOO_LONG_ERROR } from '#/components/forms/validators';
import { toasts$ } from '#/components/toast';
import { ViewportProvider } from '#/components/viewport';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { openTestClinic } from '#test/openTestClinic';
import { QuickPaymentLayer } from './QuickPaymentLayer';
import { quickPaymentCurrencyFilter$ } from './quickPaymentCurrencyFilter';

// Vitest hoists this call above the imports, so the layer already gets the replaced list when it
// is loaded.
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

const onClose = vi.fn();
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // `huda` is the patient that the helpers use by default; `omar` is there for the test that
  // switches patients.
  for (const id of ['huda', 'omar']) {
    await clinic.db.insertInto('patient_profiles').values({ id, organization_id: 'clinic' }).execute();
  }
});
afterEach(() => clinic.close());
// `mockClear` returns the mock, which is itself a function, and Vitest runs a function returned
// from `beforeEach` as cleanup. `void` prevents that extra call of `onClose`.
beforeEach(() => void onClose.mockClear());

/**
 * `row` is spread last, so a test can override the patient, the currency or the assigned member.
 */
const treat = (id: string, amount: number, row: Partial<Insertable<ClinicDatabase['treatments']>> = {}) =>
  clinic.db
    .insertInto('treatments')
    .values({ id, patient_profile_id: 'huda', amount, currency: 'USD', created_at: '2026-01-01', ...row })
    .execute();

const open = (patientId = 'huda') =>
  clinic.show(
    <QuickPaymentLayer organizationId="clinic" lockedPatientProfileId={patientId} isOpen onClose={onClose} />,
  );

/**
 * Rows appear only after the treatments were read from the database, so this one waits, while the
 * amount field and the save button are expected at once.
 */
const row = (id: string) => screen.findByTestId(`payable-${id}`);
const amount = () => screen.getByTestId('quick-payment-amount');
const save = () => screen.getByRole('button', { name: 'حفظ' });
/**
 * The query sets no order, so a test that stores different transactions must not rely on their
 * sequence.
 */
const paid = () => clinic.db.selectFrom('transactions').select(['treatment_id', 'amount', 'kind']).execute();

it('shares out what is typed, however it is written, and records it once', async () => {
  await treat('crown', 60);
  await treat('filling', 20);
  const user = await open();
  await row('crown');
  await user.type(amount(), '-5');
  // A negative amount must not be announced as credit for the patient.
  expect(screen.queryByText(/رصيد المريض/)).toBeNull();
  await user.clear(amount());
  // This is 20+30 in Arabic-Indic digits. Of the resulting 50, the filling takes its full 20 and
  // the crown gets 30, which leaves 30 of its 60 owed.
  await user.type(amount(), '٢٠+٣٠');
  expect((await row('filling')).textContent).toContain('تُسدَّد بالكامل');
  expect((await row('crown')).textContent).toMatch(/\+30.*يبقى .*30/);

  // A press on the row unticks the filling, so its 20 move to the crown, which now gets all 50.
  await user.click(await row('filling'));
  expect((await row('crown')).textContent).toMatch(/\+50/);
  // The second click of the pair must not book the payment again; the exact comparison below would
  // show a second transaction.
  await user.dblClick(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await paid()).toEqual([{ treatment_id: 'crown', amount: 50, kind: 'paid_by_patient_to_organization' }]);
});

/**
 * Holds the width and the open state outside the layer, so that a test can change either without
 * mounting the layer anew. It starts at 400, below the two-column limit of 672, and widens to
 * 1400. `onClose` is only a mock here, so the layer closes by the toggle alone.
 */
function Page() {
  const [[width, isOpen], set] = useState([400, true] as [number, boolean]);
  return (
    <ViewportProvider width={width} height={800}>
      <button type="button" onClick={() => set([1400, true])} data-testid="widen" />
      <button type="button" onClick={() => set([width, !isOpen])} data-testid="toggle" />
      <QuickPaymentLayer organizationId="clinic" lockedPatientProfileId="huda" isOpen={isOpen} onClose={onClose} />
    </ViewportProvider>
  );
}

it('keeps date and note of a payment while the window gets wider, and begins the next one anew', async () => {
  await treat('crown', 60);
  const user = await clinic.show(<Page />);
  const layout = () => screen.getByTestId('quick-payment-sections').dataset.layout;
  const note = () => screen.getByTestId<HTMLTextAreaElement>('quick-payment-notes');
  const press = (id: string) => act(async () => screen.getByTestId(id).click());
  await row('crown');
  expect(layout()).toBe('accordion');
  await user.type(amount(), '50');
  await user.click(screen.getByTestId('quick-payment-section-details'));
  await user.type(note(), 'نقدًا');
  await press('widen');
  expect(layout()).toBe('columns');
  // The note was typed in an accordion section and is now read from the column layout, so its
  // value must not live in a part that the change of layout discards.
  expect([note().value, (amount() as HTMLInputElement).value]).toEqual(['نقدًا', '50']);
  await press('toggle');
  // The layer has to be gone before it is opened again; otherwise the fields could still be those
  // of the first payment.
  await waitFor(() => expect(screen.queryByTestId('quick-payment-sections')).toBeNull());
  await press('toggle');
  await row('crown');
  expect([note().value, (amount() as HTMLInputElement).value]).toEqual(['', '']);
});

it('opens the closed section of a note that is too long, and says so there', async () => {
  await treat('crown', 60);
  const user = await clinic.show(<Page />);
  const section = (name: string) => screen.getByTestId(`quick-payment-section-${name}`);
  await row('crown');
  await user.type(amount(), '60');
  await user.click(section('details'));
  await user.click(screen.getByTestId('quick-payment-notes'));
  // One character more than the limit is the shortest text that must be refused.
  await user.paste('ا'.repeat(MAX_TEXT_LENGTH + 1));
  // As on a phone, where presses leave the focus in the note: it shows no error yet.
  await act(async () => section('payables').click());
  // The section is verified to be closed before saving, so that its being open afterwards can only
  // come from the refused save.
  expect(section('details').getAttribute('aria-expanded')).toBe('false');
  // A bare DOM click, unlike `user.click`, doesn't move the focus, so the note isn't left before
  // the form is validated.
  await act(async () => save().click());
  await screen.findByText(TOO_LONG_ERROR);
  await waitFor(() => expect(section('details').getAttribute('aria-expanded')).toBe('true'));
  expect(await paid()).toEqual([]);
});

it('pays only the member’s own treatments without the right to those of colleagues', async () => {
  await treat('colleague', 20, { assigned_organization_member_id: 'samer' });
  await treat('own', 60, { assigned_organization_member_id: 'me' });
  clinic.refused.add('non_own_transactions.add');
  // The context's `memberId` matches the member assigned to `own` and differs from that of
  // `colleague`, which is what separates the two rows.
  const user = await clinic.show(
    <PermissionCheckerContext value={{ memberId: 'me', can: () => true } as unknown as PermissionChecker}>
      <QuickPaymentLayer organizationId="clinic" lockedPatientProfileId="huda" isOpen onClose={onClose} />
    </PermissionCheckerContext>,
  );
  expect((await row('colleague')).textContent).toContain('لا تملك صلاحية تسجيل دفعات على معالجات طبيب آخر');
  // 70 is 10 more than the 60 of their own treatment. The colleague's 20 can't absorb the
  // difference.
  await user.type(amount(), '70');
  // Nor may they give credit.
  expect(screen.queryByTestId('quick-payment-excess')).toBeNull();
  await user.clear(amount());
  await user.type(amount(), '50');
  await user.click(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  // The whole 50 lands on `own`, and the colleague's treatment has no transaction although its row
  // was shown.
  expect(await paid()).toEqual([{ treatment_id: 'own', amount: 50, kind: 'paid_by_patient_to_organization' }]);
});

it('offers to keep the rest as credit only to whoever may give credit', async () => {
  await treat('crown', 60);
  const user = await open();
  await row('crown');
  // 75 exceeds the debt of 60 by 15. The first save is refused because nobody has said yet what
  // should happen to the rest.
  await user.type(amount(), '75');
  await user.click(save());
  await screen.findByText(/المبلغ المُدخَل أكبر من/);
  expect(await paid()).toEqual([]);
  await user.click(screen.getByTestId('quick-payment-excess'));
  await user.click(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  // One save stores two transactions: 60 for the crown and 15 as credit, which belongs to no
  // treatment. `arrayContaining` accepts them in either order.
  expect(await paid()).toEqual(
    expect.arrayContaining([
      { treatment_id: 'crown', amount: 60, kind: 'paid_by_patient_to_organization' },
      { treatment_id: null, amount: 15, kind: 'paid_by_patient_as_credit' },
    ]),
  );
});

it('turns the payment of a patient who owes nothing into credit, without a question', async () => {
  const user = await open();
  await user.type(amount(), '75');
  // An empty list may also mean that the treatments are still being read. The credit notice shows
  // that the form has established that nothing is owed, so the test waits for it before saving.
  await screen.findByTestId('quick-payment-credit');
  await user.click(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await paid()).toEqual([{ treatment_id: null, amount: 75, kind: 'paid_by_patient_as_credit' }]);
});

it('asks whether to keep an amount as credit where the patient may owe what the member can’t see', async () => {
  // Without this right, an empty list doesn't prove that the patient owes nothing. The form must
  // therefore offer the choice instead of turning the 75 into credit by itself.
  clinic.refused.add('non_own_treatments.read_extra');
  await treat('colleague', 60, { assigned_organization_member_id: 'm-omar' });
  const user = await open();
  await user.type(amount(), '75');
  await screen.findByTestId('quick-payment-excess');
  expect(screen.queryByTestId('quick-payment-credit')).toBeNull();
  // The offer was left unanswered, so saving is refused and nothing is stored.
  await user.click(save());
  await screen.findByText(/المبلغ المُدخَل أكبر من/);
  expect(await paid()).toEqual([]);
});

it('waits for the first sync before it calls an amount credit, or too much', async () => {
  await treat('crown', 60);
  // The status is changed before the layer opens, so the form never sees a finished sync at first.
  clinic.currentStatus.isFirstSyncCompleted = false;
  const user = await open();
  await screen.findByText('نُحضّر بيانات المعالجات');
  await user.type(amount(), '50');
  // No debts are known yet, so all 50 are left over. Calling that an excess would be wrong while
  // treatments may still arrive.
  expect(screen.queryByText('زيادة عن المستحقّ')).toBeNull();
  await user.click(save());
  await screen.findByText(/يمكن الحفظ حين تكتمل/);
  expect(await paid()).toEqual([]);
  act(() => clinic.changeStatus({ isFirstSyncCompleted: true }));
  await row('crown');
  // The amount is still in the field after the refusal, so the same payment goes through once the
  // crown has arrived.
  await user.click(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await paid()).toEqual([{ treatment_id: 'crown', amount: 50, kind: 'paid_by_patient_to_organization' }]);
});

it('loads more treatments until the amount is used up, and saves only then', async () => {
  // 150 debts of 1 are exactly used up by the amount of 150, so the plan is final only when every
  // one of them is loaded.
  for (let index = 0; index < 150; index++) await treat(`t${index}`, 1);
  const user = await open();
  await row('t0');
  await user.type(amount(), '150');
  // Save is pressed once, possibly before all pages are there. The form has to hold the payment
  // back until the distribution is final, then store one transaction for each treatment.
  await user.click(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await paid()).toHaveLength(150);
});

it('closes without a question while nothing is entered', async () => {
  await treat('crown', 60);
  const user = await open();
  await row('crown');
  await user.type(amount(), '70');
  // An amount that was typed and removed again counts as nothing entered, so the close button
  // calls `onClose` without asking first.
  await user.clear(amount());
  await user.click(screen.getByTestId('layer-close-button'));
  expect(onClose).toHaveBeenCalled();
});

/**
 * Changes the locked patient while the layer stays open and mounted, so the amount already typed
 * is kept and meets another patient's treatments.
 */
function Switching() {
  const [patientId, setPatientId] = useState('huda');
  return (
    <>
      <button type="button" data-testid="switch" onClick={() => setPatientId('omar')} />
      <QuickPaymentLayer organizationId="clinic" lockedPatientProfileId={patientId} isOpen onClose={onClose} />
    </>
  );
}

it('never books one patient’s money on another’s treatment, however soon it is saved', async () => {
  await treat('crown', 60);
  await treat('implant', 80, { patient_profile_id: 'omar' });
  const user = await clinic.show(<Switching />);
  await row('crown');
  await user.type(amount(), '50');
  // The other patient's treatments are still being read.
  act(() => screen.getByTestId('switch').click());
  // Both clicks are dispatched directly, with no await between them, which leaves the new
  // patient's treatments hardly any time to load before the save.
  act(() => save().click());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  const rows = await clinic.db.selectFrom('transactions').select(['patient_profile_id', 'treatment_id']).execute();
  // The 50 must go to the implant of `omar`. A transaction that pairs him with the crown would
  // mean that the previous patient's distribution was used.
  expect(rows).toEqual([{ patient_profile_id: 'omar', treatment_id: 'implant' }]);
});

it('records a payment that was made yesterday', async () => {
  await treat('crown', 60);
  const user = await open();
  await row('crown');
  await user.type(amount(), '60');
  await user.click(screen.getByRole('button', { name: 'اختر التاريخ' }));
  await user.click(await screen.findByText('أمس'));
  // The choice of dates has to disappear before the save button is pressed.
  await waitFor(() => expect(screen.queryByText('أمس')).toBeNull());
  await user.click(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  const { paid_at } = await clinic.db.selectFrom('transactions').select('paid_at').executeTakeFirstOrThrow();
  const yesterday = new Date();
  yesterday.setDate(yesterday.getDate() - 1);
  // Only the calendar day is compared, in local time, because the time of day of the payment isn't
  // fixed by the test.
  expect(new Date(paid_at ?? '').toDateString()).toBe(yesterday.toDateString());
});

it('shares out by the same rate while another date is typed', async () => {
  isMouseDrivenUi$.set(true);
  // This setting is global to the module and outlives the clinic. It is reset here even if the
  // test fails, so that later tests don't inherit it.
  onTestFinished(() => isMouseDrivenUi$.set(false));
  await treat('implant', 800, { currency: 'EUR' });
  // One euro equals 1.25 dollars, so 100 dollars pay 80 euros and leave 720 of the 800 owed.
  const rate = { one_of_currency: 'EUR', equals_x_of_currency: 'USD', buy_rate: 1.25, sell_rate: 1.25 };
  const timestamp = new Date().toISOString();
  await clinic.db
    .insertInto('currency_rates')
    .values({ id: 'euro', organization_id: 'clinic', timestamp, ...rate })
    .execute();
  const user = await open();
  await user.type(amount(), '100');
  const isShared = async () => expect((await row('implant')).textContent).toMatch(/\+100.*يبقى .*720/);
  await waitFor(isShared);
  // Emptying the date field is a state passed through while typing another date. The rate must
  // survive it, or the row would lose its share.
  await user.clear(screen.getByLabelText('دُفعت'));
  await waitFor(isShared);
});

it('remembers for each currency whether only its treatments are shown', async () => {
  await treat('crown', 60);
  await treat('implant', 800, { currency: 'EUR' });
  const user = await open();
  await row('implant');
  const only = () => screen.getByRole('checkbox', { name: /إظهار المعالجات بـ.* فقط/ });
  await user.click(only());
  expect(screen.queryByTestId('payable-implant')).toBeNull();
  // The key joins the kind of target, its id and the payment's currency, so the choice for dollars
  // doesn't affect payments in another currency.
  expect(quickPaymentCurrencyFilter$.get()).toEqual({ byKey: { 'patient:huda:USD': true } });
});

it('doesn’t say that all is paid when the patient owes another currency', async () => {
  await treat('crown', 60, { currency: 'EUR' });
  // With this remembered choice the list shows only dollar treatments, so it is empty although 60
  // euros are owed. An empty list must then offer to show all currencies.
  quickPaymentCurrencyFilter$.set({ byKey: { 'patient:huda:USD': true } });
  const user = await open();
  const showAll = await screen.findByText('إظهار المعالجات بكل العملات');
  expect(screen.queryByText(/دُفعت معالجات هذا المريض كلها/)).toBeNull();
  await user.click(showAll);
  await row('crown');
});

// No treatment is added in either case, so the list is equally empty. Only the right to read
// colleagues' transactions decides which sentence may be shown.
it.each([
  { member: 'who reads all money', refused: [], says: /دُفعت معالجات هذا المريض كلها/ },
  {
    member: 'who reads only their own',
    refused: ['non_own_transactions.read'],
    says: /قد يبقى على المريض ما يدفعه عن معالجات زملائك/,
  },
])('says that all is paid only if the member can know it: $member', async ({ refused, says }) => {
  // Rights are withdrawn before the layer opens, so that its first rendering already reflects
  // them.
  for (const right of refused) clinic.refused.add(right);
  await open();
  await screen.findByText(says);
});

it('needs no right to treatments of their own from an assistant, who has none, to say that all is paid', async () => {
  // Evaluates real predicates and refuses just the parts that concern `own_treatments`, so a
  // predicate that demands them from this role would fail.
  const can = (predicate: PermissionPredicate) => evaluatePredicate(predicate, ({ on }) => on !== 'own_treatments');
  clinic.refused.add('own_treatments.read');
  const user = await clinic.show(
    <PermissionCheckerContext value={{ roles: ['assistant'], can } as unknown as PermissionChecker}>
      <QuickPaymentLayer organizationId="clinic" lockedPatientProfileId="huda" isOpen onClose={onClose} />
    </PermissionCheckerContext>,
  );
  await screen.findByText(/دُفعت معالجات هذا المريض كلها/);
  // The same knowledge decides about credit: since nothing can be owed, the 75 becomes credit
  // without the question.
  await user.type(amount(), '75');
  await screen.findByTestId('quick-payment-credit');
});

it('shows no treatments until a patient is chosen, and names the patient once the payment is stored', async () => {
  await treat('crown', 60);
  await clinic.db.updateTable('patient_profiles').set({ first_name: 'هدى' }).where('id', '=', 'huda').execute();
  // No patient is locked here, so the form has to ask for one.
  const user = await clinic.show(<QuickPaymentLayer organizationId="clinic" isOpen onClose={onClose} />);
  await screen.findByText('اختر المريض لعرض المعالجات القابلة للدفع.');
  await user.type(amount(), '60');
  // The amount is valid, but without a patient the save is refused with an error on that field.
  // After the choice, the same amount is saved without being typed again.
  await user.click(save());
  await screen.findByText('يجب اختيار المريض');
  await user.click(screen.getByTestId('quick-payment-patient'));
  await user.click(await screen.findByText('هدى'));
  await row('crown');
  await user.click(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await paid()).toEqual([{ treatment_id: 'crown', amount: 60, kind: 'paid_by_patient_to_organization' }]);
  // The name comes from the profile chosen in the form. The pattern ends in a space after 60, so
  // the way the currency is written stays open.
  expect(toasts$.peek()).toMatchObject([{ text: expect.stringMatching(/^قُبضت دفعة من هدى: 60\s/) }]);
});
