/*
 * Tests the row of a treatment in a list: what it shows, which of its parts react to a press, and
 * what a change of status stores. The tests derive their variants from `crown`, and `textOf`
 * renders one and returns its text. The display and press tests need only props and mocks; the
 * last test also stores the treatment, because `useChangeTreatmentStatus` writes to the database.
 */
import { cleanup, screen, waitFor } from '@testing-library/react';
import Pencil from 'lucide-react-native/icons/pencil';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { openTestClinic } from '#test/openTestClinic';
import { useChangeTreatmentStatus } from '../status/useChangeTreatmentStatus';
import type { PatientTreatmentRow } from './patientTreatmentRow';
import { TreatmentListItem } from './TreatmentListItem';

/**
 * Ongoing, as it has a start in the past and no end, and partly paid: 130 of 280 remain.
 */
const crown: PatientTreatmentRow = {
  id: 'crown',
  treatment_type_id: 'zirconia',
  treatment_type_name: 'تاج زيركون',
  notes: null,
  starts_at: '2020-03-10T10:00:00.000Z',
  ends_at: null,
  assigned_organization_member_id: 'huda',
  assigned_organization_member_user_first_name: 'هدى',
  assigned_organization_member_user_last_name: 'السيّد',
  assigned_organization_member_profit_share: 1,
  assigned_organization_member_expense_share: 1,
  amount: 280,
  currency: 'USD',
  remaining_amount: 130,
  labels: [],
  label_ids: [],
  tooth_ids: ['Tooth36', 'Tooth37'],
};

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

const textOf = async (treatment: Partial<PatientTreatmentRow>) => {
  // A test calls this several times; without the cleanup, the rows of earlier calls would remain
  // and the test id would match more than one.
  cleanup();
  await clinic.show(<TreatmentListItem treatment={{ ...crown, ...treatment }} index={0} />);
  const row = await screen.findByTestId('treatment-row-crown');
  // Removes invisible marks for the text direction, which would otherwise split strings that the
  // tests look for.
  return row.textContent?.replace(/[\u2066-\u2069\u200f]/g, '');
};

it('shows service, status, teeth, date, doctor and payment, but no hidden prices', async () => {
  const whole = await textOf({});
  for (const part of ['تاج زيركون', 'جارية', '36 و37', '2020', 'هدى السيّد', '280', 'باقٍ', '130']) {
    expect(whole).toContain(part);
  }
  // A remainder of 0 means fully paid, whereas null, as below, means that nothing may be said
  // about payment.
  expect(await textOf({ remaining_amount: 0 })).toContain('مدفوعة بالكامل');

  const unpriced = await textOf({ amount: null, currency: null, remaining_amount: null });
  expect(unpriced).toContain('هدى السيّد');
  expect(unpriced).not.toMatch(/مدفوع|باقٍ|US\$/);
  expect(await textOf({ remaining_amount: null })).not.toMatch(/مدفوع|باقٍ/);

  const bare = { treatment_type_name: null, starts_at: null, tooth_ids: [], assigned_organization_member_id: null };
  expect(await textOf(bare)).toContain('معالجة بدون اسم');
});

it('puts no dot behind the date where no doctor follows', async () => {
  // Only the names are cleared. The member's id stays, so the dot has to depend on whether there
  // is a name to show.
  const unassigned = {
    assigned_organization_member_user_first_name: null,
    assigned_organization_member_user_last_name: null,
  };
  // Two dots separate three parts; without the doctor, one must go.
  expect((await textOf({}))?.match(/·/g)).toHaveLength(2);
  expect((await textOf(unassigned))?.match(/·/g)).toHaveLength(1);
});

it('opens the status list and the menu without opening the treatment', async () => {
  const [onOpen, onStatusChange, onPress] = [vi.fn(), vi.fn(), vi.fn()];
  const menu = () => [{ id: 'edit', label: 'تعديل', icon: Pencil, onPress }];
  const user = await clinic.show(
    <TreatmentListItem
      treatment={crown}
      index={4}
      href="/patients"
      onOpen={onOpen}
      onStatusChange={onStatusChange}
      menu={menu}
    />,
  );
  await user.click(await screen.findByRole('button', { name: 'حالة المعالجة: جارية، تاج زيركون' }));
  await screen.findByRole('listbox', { name: 'حالة المعالجة' });
  // Moves from the current status to the last one.
  await user.keyboard('{ArrowDown}{ArrowDown}{Enter}');
  // Exactly one call, with the whole row and the chosen status.
  expect(onStatusChange.mock.calls).toEqual([[crown, 'done']]);

  await user.click(screen.getByRole('button', { name: 'خيارات: تاج زيركون' }));
  await user.click(await screen.findByRole('menuitem', { name: 'تعديل' }));
  expect(onPress).toHaveBeenCalledOnce();
  // Neither the status button nor the menu may pass its press on to the row around it.
  expect(onOpen).not.toHaveBeenCalled();

  await user.click(screen.getByLabelText('تاج زيركون'));
  // The row reports its index, not the treatment.
  expect(onOpen.mock.calls).toEqual([[4]]);
});

it('is no link without a service, because the treatment has no page then', async () => {
  await clinic.show(<TreatmentListItem treatment={{ ...crown, treatment_type_id: null }} index={0} href="/patients" />);
  await screen.findByText('تاج زيركون');
  // The label belongs to the pressable area that the test above clicks, so its absence shows that
  // the name is plain text here.
  expect(screen.queryByLabelText('تاج زيركون')).toBeNull();
});

it('is only a checkbox while treatments are being selected', async () => {
  // Every handler is passed below, to show that selecting turns off opening, status and menu
  // together.
  const [onOpen, onSelectToggle] = [vi.fn(), vi.fn()];
  const user = await clinic.show(
    <TreatmentListItem
      treatment={crown}
      index={0}
      href="/patients"
      onOpen={onOpen}
      onStatusChange={vi.fn()}
      menu={() => [{ id: 'edit', label: 'تعديل', icon: Pencil, onPress: vi.fn() }]}
      isSelected
      onSelectToggle={onSelectToggle}
    />,
  );
  const box = await screen.findByRole('checkbox', { name: 'تاج زيركون', checked: true });
  expect(screen.queryByRole('button')).toBeNull();
  await user.click(box);
  // Unlike `onOpen`, this receives the whole row.
  expect(onSelectToggle.mock.calls).toEqual([[crown]]);
  expect(onOpen).not.toHaveBeenCalled();
});

it('has no buttons if nothing can be changed', async () => {
  // No handlers are passed, so the status must appear as mere text.
  await textOf({ ends_at: '2020-03-11T10:00:00.000Z' });
  expect(screen.getByText('منتهية')).toBeTruthy();
  expect(screen.queryByRole('button')).toBeNull();
});

const ended: PatientTreatmentRow = { ...crown, ends_at: '2020-04-01T10:00:00.000Z' };
/**
 * A component of its own, because the hook can only be called while rendering. Its treatment is a
 * constant, so the row still reads as ended after the status has changed in the database.
 */
const EndedRow = () => <TreatmentListItem treatment={ended} index={0} onStatusChange={useChangeTreatmentStatus()} />;

it('changes the status of a treatment, gives its dates back, and does nothing if the same one is chosen', async () => {
  const { id, starts_at, ends_at } = ended;
  await clinic.db
    .insertInto('treatments')
    .values({ id, starts_at, ends_at } as never)
    .execute();
  const user = await clinic.show(<EndedRow />);
  // The first round confirms the current status and must do nothing. The second moves up two
  // entries to the ongoing status. The button has the same name in both rounds, as the row's props
  // never change.
  for (const keys of ['{Enter}', '{ArrowUp}{ArrowUp}{Enter}']) {
    await user.click(await screen.findByRole('button', { name: 'حالة المعالجة: منتهية، تاج زيركون' }));
    await screen.findByRole('listbox');
    await user.keyboard(keys);
  }
  await waitFor(() => expect(clinic.track).toHaveBeenCalled());
  // A single event for two choices: the first one was not tracked.
  expect(clinic.track.mock.calls).toEqual([['treatment:marked_ongoing', { treatmentId: 'crown' }]]);
  const dates = () => clinic.db.selectFrom('treatments').select(['starts_at', 'ends_at']).execute();
  // Going back to ongoing clears the end and leaves the start alone.
  expect(await dates()).toEqual([{ starts_at, ends_at: null }]);
  const [toast] = await waitFor(() => {
    expect(toasts$.peek()).toMatchObject([{ text: 'المعالجة الآن جارية', action: { label: 'تراجع' } }]);
    return toasts$.peek();
  });
  toast?.action?.onPress();
  // Undo restores the exact former end, not the time at which it was pressed.
  await waitFor(async () => expect(await dates()).toEqual([{ starts_at, ends_at }]));
});
