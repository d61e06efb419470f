/*
 * Drives the list, trigger and form of a treatment's lab work as a member would, then checks the
 * stored rows, the screen and the tracked events. Each test gets a new clinic with one treatment,
 * one lab and two services at 35 dollars. Since `LabWork` passes three teeth, the service priced
 * per tooth costs 105 and the other one 35. Rows and refused permissions are mostly set up before
 * `open` renders the page, and failures are simulated by making one database call throw.
 */
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { useLiveQuery } from '#/library/data/liveQueries';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { createBuildTreatmentLabWorkQuery, type LabWorkRow } from './labWorkQueries';
import { TreatmentLabWorkList } from './TreatmentLabWorkList';
import { TreatmentLabWorkRecordForm } from './TreatmentLabWorkRecordForm';
import { TreatmentLabWorkTrigger } from './TreatmentLabWorkTrigger';

/**
 * Assigned anew before each test, so the helpers below may use it only when called from within
 * one.
 */
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
type User = Awaited<ReturnType<typeof clinic.show>>;

/**
 * Reads what was really stored, not what the screen shows. No order is set, so tests look up a row
 * among several by its id or name.
 */
const all = async <Table extends TableName>(table: Table) =>
  (await clinic.db
    .selectFrom(table as TableName)
    .selectAll()
    .execute()) as StoredRow<Table>[];

const of = { organization_id: 'clinic' };
const crown = { ...of, id: 'crown', lab_id: 'noor', name: 'تاج زيركون', default_amount: 35, default_currency: 'USD' };
/**
 * The 90 dollars differ from both 35 and 3 × 35 = 105, so a test can tell the agreed cost from a
 * price taken from the service.
 */
const STORED = {
  id: 'i1',
  treatment_id: 't1',
  lab_id: 'noor',
  lab_service_id: 'crown',
  name: 'تاج زيركون',
  amount: 90,
  currency: 'USD',
  status: 'sent_to_lab',
};
beforeEach(async () => {
  // Keeps what one test left in the browser storage from reaching the next.
  localStorage.clear();
  clinic = await openTestClinic();
  await clinic.insert('treatments', { id: 't1' });
  await clinic.insert('labs', { ...of, id: 'noor', name: 'مخبر النور' });
  // `crown` is priced per tooth, while `model` has no unit, so its price isn't multiplied by the
  // number of teeth.
  await clinic.insert(
    'lab_services',
    { ...crown, unit: 'tooth' },
    { ...crown, id: 'model', name: 'نموذج', unit: null },
  );
});
afterEach(() => clinic.close());

/**
 * Created once, outside the component, so that each render passes the same function to
 * `useLiveQuery`.
 */
const build = createBuildTreatmentLabWorkQuery('t1');

/** The list, trigger and form of a treatment’s lab work, connected as on its page. */
function LabWork({ canEdit = true }: { canEdit?: boolean }) {
  const { data: rows = [] } = useLiveQuery(build);
  const [isExpanded, setIsExpanded] = useState(false);
  // Has three states: undefined is a closed form, a null row is a form for new work, and any other
  // row is being edited.
  const [form, setForm] = useState<{ row: LabWorkRow | null }>();
  const treatment = { treatmentId: 't1', isOwnTreatment: true };
  return (
    <>
      <TreatmentLabWorkTrigger {...treatment} isOpen={isExpanded} onToggle={setIsExpanded} count={rows.length} />
      <TreatmentLabWorkList
        {...treatment}
        canEditTreatment={canEdit}
        isExpanded={isExpanded}
        rows={rows}
        onEdit={(row) => setForm({ row })}
        onAdd={() => setForm({ row: null })}
      />
      <TreatmentLabWorkRecordForm
        {...treatment}
        toothCount={3}
        editingRow={form?.row ?? null}
        isOpen={form !== undefined}
        onClose={() => setForm(undefined)}
      />
    </>
  );
}

const open = async (props = {}) => {
  const user = await clinic.show(
    <UserProvider value={{ userId: 'lina' } as UserContextValue}>
      <LabWork {...props} />
    </UserProvider>,
  );
  // The list starts collapsed, and its rows and the button for adding are used only after this
  // click.
  await user.click(await screen.findByTestId('lab-work-trigger-t1'));
  return user;
};
const openStored = async (changes = {}) => {
  await clinic.insert('lab_work_items', { ...STORED, ...changes });
  const user = await open();
  await user.click(await screen.findByRole('button', { name: 'تاج زيركون' }));
  return user;
};

/**
 * Throws if the field isn't there yet, so await something that shows it is rendered before using
 * this.
 */
const field = (name: string) => screen.getByTestId<HTMLInputElement>(name);
const retype = async (user: User, name: string, text: string) => {
  await user.clear(field(name));
  if (text) await user.type(field(name), text);
};
/** Chooses the first result, which is below the option to add a new item. */
const choose = async (user: User, picker: string, name: string) => {
  await user.click(field(picker));
  await user.type(await screen.findByTestId(`${picker}-search`), name);
  await user.keyboard('{ArrowDown}{Enter}');
  // The steps after this act on the form, so the picker has to be gone first.
  await waitFor(() => expect(screen.queryByTestId(`${picker}-search`)).toBeNull());
  expect(field(picker).textContent).toContain(name);
};
/**
 * Presses Enter without moving down, which takes the option to add a new item instead of a search
 * result.
 */
const addAnother = async (user: User, picker: string, name: string) => {
  await user.click(field(picker));
  await user.type(await screen.findByTestId(`${picker}-search`), name);
  await user.keyboard('{Enter}');
};
/**
 * Resolves after the click, not after the saving. Wait for `closed`, a question or an error before
 * checking the tables.
 */
const save = (user: User) => user.click(screen.getByTestId('form-save'));
const closed = () => waitFor(() => expect(screen.queryByTestId('lab-work-form')).toBeNull());
/**
 * Finds all matches because the same words can occur twice: the question about deleting has the
 * same text as its button.
 */
const answer = async (user: User, question: string, button: string) => {
  await screen.findAllByText(question);
  await user.click(screen.getByRole('button', { name: button }));
};
/**
 * Names only; tests that care about the properties check `clinic.track` itself.
 */
const events = () => clinic.track.mock.calls.map(([name]) => name);

// The price for three teeth is 3 × 35 = 105. Saving is first tried without a service, which must
// show an error and store nothing.
it('adds lab work at the service’s price for the treatment’s teeth', async () => {
  const user = await open();
  await screen.findByText('لا أعمال مخبرية على هذه المعالجة');
  await user.click(screen.getByTestId('add-lab-work'));
  await save(user);
  await screen.findByText('يجب اختيار الخدمة المخبرية', { selector: '[role=alert] *' });
  expect(await all('lab_work_items')).toEqual([]);

  await choose(user, 'lab-work-service', 'تاج زيركون');
  await waitFor(() => expect(field('lab-work-cost').value).toBe('105'));
  // Two spaces count as an empty name, and the error appears on leaving the field, before any
  // saving.
  await retype(user, 'lab-work-name', '  ');
  await user.tab();
  await screen.findByText('هذا الحقل إجباريّ');
  await retype(user, 'lab-work-name', 'ثلاثة تيجان');
  await save(user);
  await closed();
  expect(await all('lab_work_items')).toMatchObject([
    { treatment_id: 't1', lab_id: 'noor', lab_service_id: 'crown', name: 'ثلاثة تيجان', amount: 105, currency: 'USD' },
  ]);
  await clinic.sync();
  await screen.findByText('الأعمال (1)');
  // A single event also proves that the refused first attempt wasn't tracked.
  expect(events()).toEqual(['lab_work:created']);
});

// The service without a unit keeps the sum simple: 35 × 0.9 = 31.5 euros. The buying and selling
// rates are equal, so the result doesn't depend on which is used.
it('converts the listed cost with its currency, but leaves typed digits', async () => {
  await clinic.insert('currency_rates', {
    id: 'rate',
    ...of,
    one_of_currency: 'USD',
    equals_x_of_currency: 'EUR',
    buy_rate: 0.9,
    sell_rate: 0.9,
    timestamp: '2026-01-01T00:00:00.000Z',
  });
  const user = await open();
  await user.click(screen.getByTestId('add-lab-work'));
  await choose(user, 'lab-work-service', 'نموذج');
  await user.click(field('lab-work-cost-currency'));
  await user.keyboard('{ArrowDown}{Enter}');
  expect(field('lab-work-cost').value).toBe('31.5');
  // Once typed, the number belongs to the member: going back to dollars must leave 5000 as it is,
  // not divide it by 0.9.
  await retype(user, 'lab-work-cost', '5000');
  await user.click(field('lab-work-cost-currency'));
  await user.keyboard('{ArrowUp}{Enter}');
  expect(field('lab-work-cost').value).toBe('5000');
});

// The typed 105 is exactly three times the price of 35 for a treatment with three teeth, which
// makes the form ask. Agreeing changes the service's unit but must not multiply the cost again.
it('changes a service’s pricing to “per tooth” after a confirmation', async () => {
  const user = await open();
  await user.click(screen.getByTestId('add-lab-work'));
  await choose(user, 'lab-work-service', 'نموذج');
  await retype(user, 'lab-work-cost', '105');
  await save(user);
  await answer(user, 'تسعير الخدمة المخبرية بعدد الأسنان؟', 'نعم');
  await closed();
  expect(await all('lab_work_items')).toMatchObject([{ lab_service_id: 'model', amount: 105 }]);
  // The unit may be stored a little after the form has closed, so this is polled.
  await waitFor(async () =>
    expect((await all('lab_services')).find(({ id }) => id === 'model')).toMatchObject({ unit: 'tooth' }),
  );
});

it('saves only what was changed, and restores the agreed price with the original service', async () => {
  const user = await openStored();
  // Changes the row behind the open form, as a sync could. The form still shows 90, but as its
  // cost ends up unchanged, saving must keep the 70 and the notes and write just the new name.
  await clinic.db.updateTable('lab_work_items').set({ notes: 'A2', amount: 70 }).execute();
  await choose(user, 'lab-work-service', 'نموذج');
  await waitFor(() => expect(field('lab-work-cost').value).toBe('35'));
  await choose(user, 'lab-work-service', 'تاج زيركون');
  // Returning to the original service brings back the agreed 90, not its list price of 105.
  await waitFor(() => expect(field('lab-work-cost').value).toBe('90'));
  await retype(user, 'lab-work-name', 'جسر');
  await save(user);
  await closed();
  expect(await all('lab_work_items')).toMatchObject([{ ...STORED, name: 'جسر', notes: 'A2', amount: 70 }]);
});

// The lab already got the full 90, so a cost of 80 would be less than was paid. Cancelling must
// keep 90 in the table; only the second, confirmed attempt stores 80.
it('asks before the cost is lowered below what the lab was paid', async () => {
  const payment = { id: 'p', lab_work_item_id: 'i1', amount: 90, currency: 'USD', paid_at: '2026-01-05' };
  await clinic.insert('transactions', { ...payment, kind: 'paid_by_organization_as_expense' });
  const user = await openStored();
  await retype(user, 'lab-work-cost', '80');
  await save(user);
  await answer(user, 'التكلفة أقل من المدفوع', 'إلغاء');
  // The button stops being busy when the cancelled attempt is over. Without this wait the next
  // click could come too early.
  await waitFor(() => expect(field('form-save').getAttribute('aria-busy')).toBe('false'));
  expect(await all('lab_work_items')).toMatchObject([{ amount: 90 }]);
  await save(user);
  await answer(user, 'التكلفة أقل من المدفوع', 'حفظ التكلفة الجديدة');
  await closed();
  expect(await all('lab_work_items')).toMatchObject([{ amount: 80 }]);
});

// The other service costs 35, but a member who can't see the prices mustn't change the cost
// unknowingly, so the service and name change while 90 stays.
it('keeps the cost if the member may not see prices', async () => {
  clinic.refused.add('own_treatments.read');
  const user = await openStored();
  // Either way of locking the field is accepted.
  expect(field('lab-work-cost').disabled || field('lab-work-cost').readOnly).toBe(true);
  await choose(user, 'lab-work-service', 'نموذج');
  await save(user);
  await closed();
  expect(await all('lab_work_items')).toMatchObject([{ lab_service_id: 'model', name: 'نموذج', amount: 90 }]);
});

it('deletes lab work without payments, and says when it can’t', async () => {
  // Not paid yet, but even a payment that is only due keeps the work from being deleted. The
  // refusal comes at once, without the question.
  await clinic.insert('transactions', { id: 'due', lab_work_item_id: 'i1', paid_at: null });
  const user = await openStored();
  const remove = () => user.click(screen.getByRole('button', { name: 'حذف' }));
  await remove();
  await answer(user, 'تعذّر حذف العمل المخبري', 'حسنًا');
  await clinic.db.deleteFrom('transactions').execute();

  // Fails just the next transaction; the third attempt below reaches the real database again.
  vi.spyOn(clinic.db, 'transaction').mockImplementationOnce(() => {
    throw new Error('disk full');
  });
  await remove();
  await answer(user, 'حذف العمل المخبري', 'حذف العمل المخبري');
  await answer(user, 'تعذّر حذف العمل المخبري', 'حسنًا');
  // A failed deletion leaves the row and the open form, from which it can be tried again.
  expect(await all('lab_work_items')).toHaveLength(1);

  await remove();
  await answer(user, 'حذف العمل المخبري', 'حذف العمل المخبري');
  await closed();
  expect(await all('lab_work_items')).toEqual([]);
});

it('changes the status in the list, and reports a failure', async () => {
  await clinic.insert('lab_work_items', STORED);
  const user = await open();
  // One step down from the stored `sent_to_lab` is `received_by_lab`, so this relies on the order
  // of the statuses in the menu.
  await user.click(await screen.findByTestId('lab-work-status'));
  await user.keyboard('{ArrowDown}{Enter}');
  await waitFor(async () => expect(await all('lab_work_items')).toMatchObject([{ status: 'received_by_lab' }]));
  expect(clinic.track).toHaveBeenCalledWith('lab_work:status_changed', {
    labWorkItemId: 'i1',
    status: 'received_by_lab',
  });

  // Only the next update fails. The toast must report it, and the count of one event below shows
  // that the failed change wasn't tracked.
  vi.spyOn(clinic.db, 'updateTable').mockImplementationOnce(() => {
    throw new Error('disk full');
  });
  await user.click(screen.getByTestId('lab-work-status'));
  await user.keyboard('{ArrowDown}{Enter}');
  await waitFor(() => expect(toasts$.get()).toMatchObject([{ id: 'lab-work-status-not-changed', tone: 'error' }]));
  expect(clinic.track).toHaveBeenCalledOnce();
});

// The status stays readable as plain text, while the menu, the button for adding and the link to
// the form are gone.
it('shows lab work read-only to members who may not change it', async () => {
  clinic.refused.add('own_treatments.add');
  await clinic.insert('lab_work_items', STORED);
  await open({ canEdit: false });
  await screen.findByText('أُرسل إلى المخبر');
  expect(screen.queryByTestId('lab-work-status')).toBeNull();
  expect(screen.queryByTestId('add-lab-work')).toBeNull();
  expect(screen.queryByRole('button', { name: 'تاج زيركون' })).toBeNull();
});

// Goes through nested forms: the service needs a lab, and both the lab and the category are
// created on the way. Saving without a lab first must show an error.
it('adds a service with a new lab and category from within the form', async () => {
  const user = await open();
  await user.click(screen.getByTestId('add-lab-work'));
  await addAnother(user, 'lab-work-service', 'قشرة');
  await user.type(await screen.findByTestId('lab-service-price'), '40');
  await user.click(field('save-lab-service'));
  await screen.findByText('اختر المخبر', { selector: '[role=alert] *' });

  await addAnother(user, 'lab', 'مخبر الفن');
  await user.click(await screen.findByTestId('save-lab'));
  await waitFor(() => expect(field('lab').textContent).toBe('مخبر الفن'));
  // Still only the lab from the setup: the new one is merely chosen so far, and gets stored
  // together with the service.
  expect(await all('labs')).toHaveLength(1);
  await addAnother(user, 'lab-service-category', 'قشور');
  await waitFor(() => expect(field('lab-service-category').textContent).toBe('قشور'));
  await user.click(field('save-lab-service'));

  await waitFor(() => expect(field('lab-work-service').textContent).toBe('قشرة · مخبر الفن'));
  // The new service is priced per tooth, so 3 × 40 = 120 is filled in without choosing it again.
  expect(field('lab-work-cost').value).toBe('120');
  const [category] = await all('lab_service_categories');
  const lab = (await all('labs')).find(({ name }) => name === 'مخبر الفن');
  // The ids prove that the service was linked to the lab and category just created, not stored
  // beside them.
  expect((await all('lab_services')).find(({ name }) => name === 'قشرة')).toMatchObject({
    lab_id: lab?.id,
    category_id: category?.id,
    default_amount: 40,
    default_currency: 'USD',
    unit: 'tooth',
  });
  await save(user);
  await closed();
  expect(await all('lab_work_items')).toMatchObject([{ lab_id: lab?.id, name: 'قشرة', amount: 120 }]);
});

// The services are deleted because the explanation appears only for an empty list. Its second
// sentence depends on the permission: without it, the text names who can add labs.
it('offers no new services to members who may not add labs, and says who may', async () => {
  clinic.refused.add('labs.add');
  await clinic.db.deleteFrom('lab_services').execute();
  const user = await open();
  await user.click(screen.getByTestId('add-lab-work'));
  await screen.findByText(/^لم يُضف مخبر بخدماته بعد. يضيفه مالك العيادة/);
  // The same keys that open the form for a new service in the test above must lead nowhere here.
  await addAnother(user, 'lab-work-service', 'قشرة');
  await screen.findByText('لا نتائج مطابقة');
  expect(screen.queryByTestId('lab-service-form')).toBeNull();
});
