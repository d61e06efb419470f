/*
 * Drives the treatment form as a user would, by clicks and keys, against a test clinic that is
 * opened and seeded anew for each test. A test opens the form empty or with a stored treatment,
 * changes fields through the helpers, and then compares what the form shows with the row that was
 * saved. Rights are withdrawn through clinic.refused, and changes by colleagues are imitated by
 * writing to the database behind the open form. Several tests hold back or replace a read to check
 * what happens before its data has arrived.
 */
import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { pause } from '#/utils/pause';
import { openTestClinic } from '#test/openTestClinic';
import { TREATMENT_GONE_ERROR } from '../submitTreatment';
import { FillOutTreatmentFormModal, fillOutTreatmentForm } from './fillOutTreatmentForm';
import { TreatmentRecordFormLayer } from './TreatmentRecordFormLayer';
import type { TreatmentRecord } from './treatmentRecord';
import { PAID_CURRENCY_ERROR } from './useSaveTreatment';

/**
 * Replaced before each test. The helpers below read it when they are called, so they work only
 * inside a test.
 */
let clinic: Awaited<ReturnType<typeof openTestClinic>>;

/**
 * Spread into the rows that belong to the clinic's organization.
 */
const of = { organization_id: 'clinic' };
// The browser's storage outlives a test, so it is emptied first; otherwise values kept there by
// one test could fill in the form of the next.
beforeEach(async () => {
  localStorage.clear();
  clinic = await openTestClinic();
  await clinic.insert('patient_profiles', { ...of, id: 'rana', first_name: 'رنا' });
  // Each doctor has three ids: the user id, such as lina, that of the profile, and m-lina for the
  // membership. Treatments and payouts refer to the membership, so the tests use that one for
  // doctors.
  for (const [user_id, first_name] of [
    ['lina', 'لينا'],
    ['omar', 'عمر'],
  ]) {
    await clinic.insert('user_profiles', { id: `${user_id}-profile`, user_id, first_name });
    await clinic.insert('user_organization_associations', { ...of, id: `m-${user_id}`, user_id, roles: '["doctor"]' });
  }
  await clinic.insert('treatment_types', { ...of, id: 'crown', name: 'تاج' }, { ...of, id: 'cleaning', name: 'تنظيف' });
  // The two services differ in how teeth count: two crowns cost 2 × 140 = 280, while a cleaning
  // stays at 25 for any number of teeth.
  await clinic.insert(
    'treatment_type_organization_customizations',
    { ...of, id: 'c1', treatment_type_id: 'crown', amount: 140, currency: 'USD', unit: 'tooth' },
    { ...of, id: 'c2', treatment_type_id: 'cleaning', amount: 25, currency: 'USD', unit: null },
  );
  // Gives Lina a former treatment from which a new one can take its shares, so tests that are not
  // about shares can save without entering them. Those that need a doctor without a history delete
  // it first.
  await clinic.insert('treatments', {
    id: 'earlier',
    patient_profile_id: 'rana',
    assigned_organization_member_id: 'm-lina',
    assigned_organization_member_profit_share: 1,
    created_at: '2026-01-01',
  });
});
afterEach(() => {
  // One test sets the clock, which must not carry over. Returning the result of closing lets the
  // runner wait for it before the next clinic is opened.
  vi.useRealTimers();
  return clinic.close();
});

/**
 * Grants whatever is asked; tests take single rights away through clinic.refused instead. The
 * member id matches the association row of the user id given below, which makes treatments of
 * m-lina the user's own.
 */
const lina = { memberId: 'm-lina', roles: ['doctor'], can: () => true } as unknown as PermissionChecker;
const open = (form: ReactNode) =>
  clinic.show(
    <UserProvider value={{ userId: 'lina' } as UserContextValue}>
      <PermissionCheckerContext value={lina}>{form}</PermissionCheckerContext>
    </UserProvider>,
  );
type User = Awaited<ReturnType<typeof open>>;

/**
 * Shared by the tests, so both openers reset it. Without that, a call left from an earlier test
 * would break the checks that it was called once or not at all.
 */
const onClose = vi.fn();
const openNew = () => {
  onClose.mockReset();
  return open(<TreatmentRecordFormLayer patientId="rana" isOpen onClose={onClose} />);
};

/** A stored treatment that the form is opened with. */
const STORED = {
  id: 't1',
  treatment_type_id: 'crown',
  amount: 280,
  currency: 'USD',
  assigned_organization_member_id: 'm-lina',
  assigned_organization_member_profit_share: 0,
  assigned_organization_member_expense_share: 0,
  starts_at: '2026-03-01T08:15:00.000Z',
  ends_at: null,
  notes: 'لون A2',
} satisfies TreatmentRecord;
/**
 * Stores the row and opens the form with the same values, so that later differences come from the
 * user or from a write behind the form. The teeth are given to the form only: no tooth
 * associations are stored for them.
 */
const openStored = async (changes: TreatmentRecord = {}, teeth: TreatmentRecord['involved_teeth'] = []) => {
  onClose.mockReset();
  const row = { ...STORED, ...changes };
  await clinic.insert('treatments', { ...row, patient_profile_id: 'rana' });
  const initialValues = { ...row, involved_teeth: teeth, label_ids: [] };
  return open(<TreatmentRecordFormLayer patientId="rana" isOpen onClose={onClose} initialValues={initialValues} />);
};
/**
 * Leaves out the seeded treatment and expects at most one other. Tests that store more rows select
 * theirs by its service instead. Undefined means that nothing was saved.
 */
const treatment = () => clinic.db.selectFrom('treatments').selectAll().where('id', '!=', 'earlier').executeTakeFirst();

/**
 * Throws if the field is missing, so tests that expect a hidden field query for it directly.
 */
const field = (name: string) => screen.getByTestId<HTMLInputElement>(`treatment-${name}`);
/**
 * Picks an option by searching for its name, then waits until the field shows it, because the
 * choice may take effect only after a further render.
 */
const choose = async (user: User, name: string, option: string) => {
  await user.click(field(name));
  await user.type(await screen.findByTestId(`treatment-${name}-search`), option);
  // The first option offers to add a new service.
  await user.keyboard(name === 'doctor' ? '{Enter}' : '{ArrowDown}{Enter}');
  await waitFor(() => expect(field(name).textContent).toContain(option));
};
/**
 * Toggles the teeth and applies the selection: pressing one that is already chosen removes it.
 * Teeth are focused and pressed with the space bar, and nothing reaches the form until the dialog
 * is saved.
 */
const press = async (user: User, ...teeth: string[]) => {
  await user.click(screen.getByTestId('teeth-field'));
  for (const tooth of teeth) {
    (await screen.findByTestId(`tooth-Tooth${tooth}`)).focus();
    await user.keyboard(' ');
  }
  await user.click(screen.getByTestId('teeth-save'));
};
/**
 * An empty text leaves the field cleared, as there is nothing to type.
 */
const retype = async (user: User, name: string, text: string) => {
  await user.clear(field(name));
  if (text) await user.type(field(name), text);
};
const save = (user: User) => user.click(screen.getByTestId('form-save'));
/**
 * Saving goes on after the click, so the stored row may be read only once the form has reported
 * that it closed.
 */
const saveAndClose = async (user: User) => {
  await save(user);
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
};

it('fills in the price by the number of teeth, and assigns the treatment to the user', async () => {
  const user = await openNew();
  // Without a service the form must refuse to save and stay open, so that the same form can be
  // completed below.
  await save(user);
  await screen.findByText('هذا الحقل إجباريّ');
  await choose(user, 'service', 'تاج');
  await press(user, '36', '37');
  expect(field('amount').value).toBe('280');
  // This text about the price of a single tooth appears once the service's unit is known.
  await screen.findByText('لكلّ سن ×');
  await saveAndClose(user);
  expect(await treatment()).toMatchObject({
    patient_profile_id: 'rana',
    treatment_type_id: 'crown',
    amount: 280,
    currency: 'USD',
    assigned_organization_member_id: 'm-lina',
  });
  // One association is stored for each of the two teeth.
  expect(await clinic.db.selectFrom('treatment_tooth_associations').selectAll().execute()).toHaveLength(2);
  expect(clinic.track.mock.calls.map(([name]) => name)).toEqual(['treatment:created', 'treatment:selected_teeth']);
});

it('uses the service’s new price if it changes while the form is open', async () => {
  const user = await openNew();
  await choose(user, 'service', 'تاج');
  await press(user, '36', '37');
  await clinic.db.updateTable('treatment_type_organization_customizations').set({ amount: 150 }).execute();
  // Lets the form's queries notice the new price before the next tooth is pressed.
  await act(() => clinic.sync());
  await press(user, '38');
  // All three teeth are charged at the new price, 3 × 150. Adding one tooth to the former 280
  // would give 430.
  expect(field('amount').value).toBe('450');
});

it('adds a further tooth to an agreed price, and nothing for one that was pressed by mistake', async () => {
  const user = await openNew();
  await choose(user, 'service', 'تاج');
  await press(user, '36', '37');
  await retype(user, 'amount', '250');
  await press(user, '38');
  // The agreed 250 for two teeth plus 140 for the third.
  expect(field('amount').value).toBe('390');
  await press(user, '38');
  // The price is worked out from what was typed and the teeth it was typed for, not from the
  // amount last shown: scaling 390 down to two teeth would give 260.
  expect(field('amount').value).toBe('250');
  await press(user, '37');
  // Half of the 250 agreed for two teeth. Pressing the tooth again must return to 250, where
  // adding its listed price to 125 would give 265.
  expect(field('amount').value).toBe('125');
  await press(user, '37');
  expect(field('amount').value).toBe('250');
  // What is typed is what further teeth are added to.
  await retype(user, 'amount', '240');
  await press(user, '38');
  // The typed 240 is the new basis for the two teeth, so a third makes 240 + 140.
  expect(field('amount').value).toBe('380');
});

it('fills in the price of a service added from the form, before queries return it', async () => {
  const user = await openNew();
  await user.click(field('service'));
  // Enter alone takes the first option, which adds a service with the typed name.
  await user.type(await screen.findByTestId('treatment-service-search'), 'زيركون{Enter}');
  await user.type(await screen.findByTestId('service-price'), '300');
  // On a busy device, queries return a saved row only after a delay.
  vi.spyOn(clinic.powersync, 'getAll').mockResolvedValue([]);
  await user.click(screen.getByTestId('save-service'));
  // Since getAll now finds nothing, the 300 has to come from what was just saved.
  await waitFor(() => expect(field('amount').value).toBe('300'));
});

it('counts teeth that are chosen while the price of their service is still being read', async () => {
  const user = await openNew();
  await user.click(field('service'));
  await user.type(await screen.findByTestId('treatment-service-search'), 'تاج{ArrowDown}');
  // Enter chooses the active option, so the list must have one before the database is held up; the
  // search itself needs a read.
  await waitFor(() => expect(field('service-search').getAttribute('aria-activedescendant')).toBeTruthy());
  let letRead = () => {};
  // Holds the lock until letRead is called, so that the price is still being read while teeth are
  // pressed. The promise is not awaited here, as it would settle only after the release further
  // down.
  void clinic.powersync.writeLock(
    () =>
      new Promise<void>((resolve) => {
        letRead = resolve;
      }),
  );
  await user.keyboard('{Enter}');
  await press(user, '36', '37');
  letRead();
  await screen.findByText('لكلّ سن ×');
  // Both teeth count although they were chosen before the price was known: 2 × 140.
  expect(field('amount').value).toBe('280');
});

// The treatment is stored with one tooth at 140, and a second is pressed before the list price is
// known. Untouched, the amount becomes 280 once the price arrives; a typed 250 is kept as agreed
// for both teeth.
it.each([
  ['charges for a further tooth', '', '280'],
  ['keeps a price that is typed', '250', '250'],
])('%s while the price of a stored treatment’s service is still being read', async (_, typed, amount) => {
  let letRead = () => {};
  const held = new Promise<void>((resolve) => {
    letRead = resolve;
  });
  // Bound before the spy takes its place, so that the replacement can still run real queries
  // without calling itself.
  const read = clinic.powersync.getAll.bind(clinic.powersync);
  vi.spyOn(clinic.powersync, 'getAll').mockImplementation(async (sql, parameters) => {
    // Only the query that reads a service's price waits; the others must go on for the form to
    // open. The prefix has to match the generated SQL, including the order of its columns.
    if (sql.startsWith('select "id", "amount", "currency", "unit"')) await held;
    return read(sql, parameters);
  });
  const user = await openStored({ amount: 140 }, ['Tooth36']);
  await press(user, '37');
  if (typed) await retype(user, 'amount', typed);
  // Confirms that the price has not arrived yet, without which the test would not cover the
  // waiting.
  expect(screen.queryByText('لكلّ سن ×')).toBeNull();
  letRead();
  await screen.findByText('لكلّ سن ×');
  await waitFor(() => expect(field('amount').value).toBe(amount));
  await press(user, '38');
  // A third tooth adds its listed price to either amount: 280 + 140 = 420, or 250 + 140 = 390.
  expect(field('amount').value).toBe(`${Number(amount) + 140}`);
});

it('requires a currency for a price, and an end after the start', async () => {
  // A service without an amount fills in neither price nor currency, which leaves the currency
  // empty when 5 is typed.
  await clinic.db.updateTable('treatment_type_organization_customizations').set({ amount: null }).execute();
  const user = await openNew();
  await choose(user, 'service', 'تاج');
  await retype(user, 'amount', '5');
  await save(user);
  await screen.findByText('اختر العملة');
  // Dates are typed with the day first. The end, 1 March, is valid when it is entered and becomes
  // wrong only as the start moves to 1 April, so a change of either field has to be checked
  // against the other.
  await retype(user, 'start', '1/2/2020');
  await retype(user, 'end', '1/3/2020');
  await retype(user, 'start', '1/4/2020');
  await user.tab();
  await screen.findByText('تاريخ الانتهاء قبل تاريخ البدء');
  expect(await treatment()).toBeUndefined();
});

it('takes an end that is typed without its year for the next such day after the beginning', async () => {
  // The clock is in the year after the start. Read in the year of the start, 1 May would fall
  // before 10 November 2026; the next one is in 2027.
  vi.setSystemTime('2027-01-02T09:00:00.000Z');
  const user = await openStored({ starts_at: '2026-11-10T08:15:00.000Z' });
  await retype(user, 'end', '1/5');
  await saveAndClose(user);
  expect((await treatment())?.ends_at).toMatch(/^2027-05-01T/);
});

it('saves only changed fields, including emptied ones, and keeps what colleagues changed', async () => {
  const user = await openStored();
  // A colleague changes the start and the amount after the form has read them. Only the notes
  // differ from what the form was opened with, so only they may be written.
  await clinic.db.updateTable('treatments').set({ starts_at: '2026-04-01T08:00:00.000Z', amount: 300 }).execute();
  await retype(user, 'notes', '');
  await saveAndClose(user);
  // Emptied notes are stored as null, and the share of 0 stays a number instead of being taken for
  // an empty field.
  expect(await treatment()).toMatchObject({
    notes: null,
    starts_at: '2026-04-01T08:00:00.000Z',
    amount: 300,
    assigned_organization_member_profit_share: 0,
  });
});

it('keeps the typed values if a colleague has deleted the treatment', async () => {
  const user = await openStored();
  // The update then finds no row, which has to be reported as an error; closing as if it had been
  // saved would lose the typed notes.
  await clinic.db.deleteFrom('treatments').execute();
  await retype(user, 'notes', 'لون A3');
  await save(user);
  await screen.findByText(TREATMENT_GONE_ERROR);
  expect(field('notes').value).toBe('لون A3');
  expect(onClose).not.toHaveBeenCalled();
});

it('does not change the currency after a payment, even one made while the form was open', async () => {
  const user = await openStored({ currency: 'EUR' });
  await user.click(field('currency'));
  await user.keyboard('{ArrowUp}{Enter}');
  // Makes sure that the keys really chose another currency, since the save would otherwise have
  // nothing to refuse.
  expect(field('currency').textContent).not.toBe('يورو');
  await retype(user, 'amount', '300');
  // Inserted without a sync, so the open form does not know of the payment yet and the save itself
  // has to look for it.
  await clinic.insert('transactions', { id: 'x', treatment_id: 't1', amount: 50, currency: 'EUR' });
  await save(user);
  await screen.findByText(PAID_CURRENCY_ERROR);
  // After the sync the form's own query sees the payment, and the form explains that the currency
  // is fixed.
  await clinic.sync();
  await screen.findByText('لا تتغيّر بعد قبض دفعة');
});

// Each row names the doctor, the refused rights and how the price appears. The first refuses
// rights to colleagues' treatments only, which must not affect an own one.
it.each<[string, string, string[], 'hidden' | 'readOnly' | 'editable']>([
  ['an own treatment', 'm-lina', ['non_own_treatments.read_extra', 'non_own_treatments.edit_financials'], 'editable'],
  ['an own treatment without the permission to price it', 'm-lina', ['own_treatments.edit_financials'], 'readOnly'],
  ['a colleague’s', 'm-omar', ['non_own_treatments.read_extra'], 'hidden'],
  ['a colleague’s with a visible price', 'm-omar', ['non_own_treatments.edit_financials'], 'readOnly'],
])('shows the price according to the permissions for %s', async (_, doctor, refused, shown) => {
  // Refused before the form opens, because whether a price is hidden is settled at that moment.
  for (const right of refused) clinic.refused.add(right);
  const user = await openStored({ assigned_organization_member_id: doctor });
  // Amount, currency and both shares are shown or hidden together, hence none or four.
  expect(screen.queryAllByTestId(/^treatment-(amount|currency|profit-share|expense-share)$/)).toHaveLength(
    shown === 'hidden' ? 0 : 4,
  );
  if (shown !== 'hidden') expect(field('amount').readOnly).toBe(shown === 'readOnly');
  await choose(user, 'service', 'تنظيف');
  await saveAndClose(user);
  // A new service brings its price of 25 only where the user may edit it; otherwise the stored 280
  // stays while the service still changes.
  expect(await treatment()).toMatchObject({ treatment_type_id: 'cleaning', amount: shown === 'editable' ? 25 : 280 });
});

it('keeps a price hidden when the form was opened, even if the user gets the permission meanwhile', async () => {
  const hidden = 'non_own_treatments.read_extra';
  clinic.refused.add(hidden);
  const user = await openStored({ assigned_organization_member_id: 'm-omar' });
  // The right returns while the form is open. The price stays out of sight, and choosing a service
  // must not replace an amount that the user cannot see.
  clinic.refused.delete(hidden);
  await choose(user, 'service', 'تنظيف');
  expect(screen.queryByTestId('treatment-amount')).toBeNull();
  await saveAndClose(user);
  expect(await treatment()).toMatchObject({ treatment_type_id: 'cleaning', amount: 280 });
});

it('restores the stored price when the chosen doctor’s prices may not be edited', async () => {
  clinic.refused.add('non_own_treatments.edit_financials');
  const user = await openStored();
  await retype(user, 'amount', '100');
  await choose(user, 'doctor', 'عمر');
  // Omar's prices may not be edited, so the stored 280 replaces the typed 100 in the field. The
  // typed amount is set aside, not lost: it returns with Lina below.
  expect(field('amount')).toMatchObject({ value: '280', readOnly: true });
  await choose(user, 'doctor', 'لينا');
  expect(field('amount')).toMatchObject({ value: '100', readOnly: false });
  await choose(user, 'doctor', 'عمر');
  await saveAndClose(user);
  // What is saved is the amount shown for the chosen doctor, not the one that was typed for Lina.
  expect(await treatment()).toMatchObject({ assigned_organization_member_id: 'm-omar', amount: 280 });
});

it('saves a new treatment at the clinic’s price if the user may not enter one', async () => {
  clinic.refused.add('non_own_treatments.edit_financials');
  const user = await openNew();
  await choose(user, 'service', 'تاج');
  await press(user, '36', '37');
  // Typed while the treatment is still the user's own, to show that it does not survive the change
  // to a doctor whose prices the user may not enter.
  await retype(user, 'amount', '10');
  await choose(user, 'doctor', 'عمر');
  expect(screen.queryByTestId('treatment-amount')).toBeNull();
  await saveAndClose(user);
  // The price comes from the list again, 2 × 140, and the profit share stays null, as the user
  // could not see or enter one.
  expect(await treatment()).toMatchObject({
    assigned_organization_member_id: 'm-omar',
    amount: 280,
    currency: 'USD',
    assigned_organization_member_profit_share: null,
  });
});

it('cannot be saved for an archived patient', async () => {
  await clinic.db.updateTable('patient_profiles').set({ archived_at: '2026-03-01T10:00:00.000Z' }).execute();
  await openNew();
  await screen.findByText('المريض مُؤرشف. ألغِ أرشفة المريض لتتمكّن من التعديل.');
  // The form can still be opened and read, but offers no way to save.
  expect(screen.queryByTestId('form-save')).toBeNull();
});

it('fills in the shares of the doctor’s last treatment, and requires them if there is none', async () => {
  const row = { patient_profile_id: 'rana', assigned_organization_member_id: 'm-omar' };
  await clinic.db.deleteFrom('treatments').execute();
  const shares = (profit: number | null, expense: number | null) => ({
    assigned_organization_member_profit_share: profit,
    assigned_organization_member_expense_share: expense,
  });
  // The newest treatment has no shares and is passed over, so those of 3 March count: 0.4 and 0.2.
  // The older 0.8 must not be used.
  await clinic.insert(
    'treatments',
    { ...row, id: 'old', created_at: '2026-03-01', ...shares(0.8, 0.8) },
    { ...row, id: 'last', created_at: '2026-03-03', ...shares(0.4, 0.2) },
    { ...row, id: 'unsettled', created_at: '2026-03-04', ...shares(null, null) },
  );
  const user = await openNew();
  const shown = () => ['profit', 'expense'].map((name) => field(`${name}-share`).getAttribute('aria-valuenow'));
  // Without a value the slider has no aria-valuenow, which reads as null here; a share of 0 would
  // read as '0'.
  expect(shown()).toEqual([null, null]);
  await choose(user, 'service', 'تاج');
  await save(user);
  // Both shares are empty, but one message is enough, as the expense share follows the profit
  // share while the switch for equal shares is on.
  expect(await screen.findAllByText('هذا الحقل إجباريّ')).toHaveLength(1);
  await choose(user, 'doctor', 'عمر');
  await waitFor(() => expect(shown()).toEqual(['0.4', '0.2']));
  await choose(user, 'doctor', 'لينا');
  // Omar's shares must not stay behind when the choice returns to a doctor who has none.
  await waitFor(() => expect(shown()).toEqual([null, null]));
  expect(field('same-share').getAttribute('aria-checked')).toBe('true');
  field('profit-share').focus();
  // The form runs from right to left, so the right arrow lowers and the left one raises. From an
  // empty slider the first press gives 0, and both shares move together.
  await user.keyboard('{ArrowRight}');
  expect(shown()).toEqual(['0', '0']);
  await user.keyboard('{ArrowLeft}');
  // After one step up both are at 0.05. With the switch off, the next step moves only the profit
  // share, to 0.1.
  await user.click(field('same-share'));
  field('profit-share').focus();
  await user.keyboard('{ArrowLeft}');
  expect(shown()).toEqual(['0.1', '0.05']);
  await saveAndClose(user);
  // Omar's treatments are stored as well, so the new one is found by its service.
  const stored = clinic.db.selectFrom('treatments').selectAll().where('treatment_type_id', '=', 'crown');
  expect(await stored.executeTakeFirst()).toMatchObject(shares(0.1, 0.05));
});

it('saves at the first press while the shares of the doctor are still being read', async () => {
  const last = { patient_profile_id: 'rana', assigned_organization_member_id: 'm-omar', created_at: '2026-03-03' };
  await clinic.insert('treatments', { ...last, id: 'last', assigned_organization_member_profit_share: 0.4 });
  const user = await openNew();
  await choose(user, 'service', 'تاج');
  await user.click(field('doctor'));
  await user.type(await screen.findByTestId('treatment-doctor-search'), 'عمر');
  await waitFor(() => expect(field('doctor-search').getAttribute('aria-activedescendant')).toBeTruthy());
  // Both events are fired in one act, which leaves no time for the shares to be read between
  // choosing the doctor and saving. The save has to wait for them instead of failing on an empty
  // share.
  act(() => {
    fireEvent.keyDown(field('doctor-search'), { key: 'Enter' });
    fireEvent.click(screen.getByTestId('form-save'));
  });
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  const stored = clinic.db.selectFrom('treatments').selectAll().where('treatment_type_id', '=', 'crown');
  // The 0.4 of Omar's last treatment shows that the save did not use the shares filled in for
  // Lina, which were 1.
  const chosen = { assigned_organization_member_id: 'm-omar', assigned_organization_member_profit_share: 0.4 };
  expect(await stored.executeTakeFirst()).toMatchObject(chosen);
});

it('gives an owner the full shares', async () => {
  // With no former treatment to take shares from, the full share can only come from the role of
  // owner.
  await clinic.db.deleteFrom('treatments').execute();
  await clinic.db.updateTable('user_organization_associations').set({ roles: '["owner","doctor"]' }).execute();
  const user = await openNew();
  // getByText throws unless exactly one element matches, so this line checks that both labels are
  // there.
  expect([screen.getByText('للطبيب'), screen.getByText('للعيادة')]).toHaveLength(2);
  await choose(user, 'service', 'تاج');
  await choose(user, 'doctor', 'لينا');
  await waitFor(() => expect(field('profit-share').getAttribute('aria-valuenow')).toBe('1'));
  await saveAndClose(user);
  expect(await treatment()).toMatchObject({
    assigned_organization_member_profit_share: 1,
    assigned_organization_member_expense_share: 1,
  });
});

/**
 * The arrow moves from the currency that is selected now, so the outcome depends on the current
 * one: down leads from USD to EUR, and up leads back.
 */
const chooseCurrency = async (user: User, key: 'ArrowUp' | 'ArrowDown') => {
  await user.click(field('currency'));
  await user.keyboard(`{${key}}{Enter}`);
};

it('asks for the price in a currency for which no rate is known', async () => {
  const user = await openStored();
  const label = () => screen.getByText(/^المبلغ/).textContent;
  expect(label()).toContain('غير إجباريّ');
  await chooseCurrency(user, 'ArrowDown');
  // The stored 280 USD cannot be converted, so the field is emptied rather than showing the same
  // digits in another currency. The label then loses its note that the amount is optional.
  expect(field('amount').value).toBe('');
  expect(label()).toBe('المبلغ');
  await save(user);
  await screen.findByText('هذا الحقل إجباريّ');
  await chooseCurrency(user, 'ArrowUp');
  // Returning to the stored currency needs no rate and brings the stored price back.
  expect(field('amount').value).toBe('280');
});

it('converts a listed or stored price to another currency, but leaves typed digits', async () => {
  await clinic.insert('currency_rates', {
    id: 'rate',
    ...of,
    one_of_currency: 'USD',
    equals_x_of_currency: 'EUR',
    buy_rate: 0.9,
    sell_rate: 0.9,
    timestamp: '2026-01-01T00:00:00.000Z',
  });
  const user = await openStored({ amount: 140 });
  await chooseCurrency(user, 'ArrowDown');
  // 140 USD × 0.9 = 126 EUR.
  expect(field('amount').value).toBe('126');
  await retype(user, 'amount', '200');
  await chooseCurrency(user, 'ArrowUp');
  // Typed digits are taken as meant for whichever currency is chosen, so 200 EUR becomes 200 USD
  // without conversion.
  expect(field('amount').value).toBe('200');
  // Choosing a service puts its listed price in place of the typed one, so conversion applies
  // again: 25 × 0.9 = 22.5.
  await choose(user, 'service', 'تنظيف');
  await chooseCurrency(user, 'ArrowDown');
  expect(field('amount').value).toBe('22.5');
});

it('resolves to the new treatment, even if the first save fails, or to null if closed', async () => {
  const user = await open(<FillOutTreatmentFormModal />);
  // The promise is wrapped in an object because act waits for a promise returned to it, and this
  // one settles only when the form is closed.
  const ask = (initialValues?: TreatmentRecord) =>
    act(async () => ({ answer: fillOutTreatmentForm({ patientId: 'rana', initialValues }) }));
  const first = await ask({ assigned_organization_member_profit_share: 0.3 });
  await choose(user, 'service', 'تاج');
  // Fails once only, so the second press on the same open form goes through to the database.
  vi.spyOn(clinic.db, 'transaction').mockImplementationOnce(() => {
    throw new Error('database is locked');
  });
  await save(user);
  await screen.findByText(/حدث خطأ أثناء حفظ المعالجة.*database is locked/);
  await save(user);
  const answer = await first.answer;
  const stored = await treatment();
  expect(answer).toEqual({ id: stored?.id, currency: 'USD' });
  // The share passed in wins over the 1 of Lina's former treatment.
  expect(stored?.assigned_organization_member_profit_share).toBe(0.3);

  const second = await ask();
  await screen.findByTestId('treatment-form');
  // Shares that the form filled in do not count as changes to discard.
  await user.keyboard('{Escape}');
  expect(await second.answer).toBeNull();
});

// Each row changes the payout and gives the message to expect, or null for none. A message is due
// only if the doctor who is being replaced has in fact received money for this treatment.
it.each([
  ['the former doctor was paid', { payee_organization_association_id: 'm-lina' }, /دُفع إلى لينا 40/],
  ['another one was paid before', { payee_organization_association_id: 'm-sami' }, null],
  ['a payment is only due', { payee_organization_association_id: 'm-lina', paid_at: null }, null],
])('says with another doctor what will be taken off the former one’s money: %s', async (_case, payout, text) => {
  const paid = { kind: 'paid_by_organization_to_organization_member', amount: 40, currency: 'USD' } as const;
  // The row's own values are spread last, so that paid_at: null can turn the payout into one that
  // is only due.
  await clinic.insert('transactions', { id: 'payout', treatment_id: 't1', paid_at: '2026-03-02', ...paid, ...payout });
  const user = await openStored();
  expect(screen.queryByText(/دُفع إلى/)).toBeNull();
  await choose(user, 'doctor', 'عمر');
  if (text) await screen.findByText(text);
  // A message could still arrive after a query, so its absence means something only after a short
  // wait. This also catches one that appears twice.
  await act(() => pause(50));
  expect(screen.queryAllByText(/دُفع إلى/)).toHaveLength(text ? 1 : 0);
  // With the former doctor back, nothing would be taken off, so the message has to go.
  await choose(user, 'doctor', 'لينا');
  await waitFor(() => expect(screen.queryByText(/دُفع إلى/)).toBeNull());
});
