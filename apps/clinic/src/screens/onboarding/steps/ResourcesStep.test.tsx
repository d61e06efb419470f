/*
 * Drives the resources step against a test clinic's database and checks which chairs and expense
 * categories end up stored. Each visit mounts the step afresh, while `drafts` lives on between the
 * visits of one test, as it would when the owner leaves the step and returns. `goOn` calls the
 * step's submit handle in place of the surrounding screen's button. Several tests depend on the
 * order of visit, change and save, because a later save has to work on the rows that an earlier
 * one stored.
 */
import { act, cleanup, screen, waitFor, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { ResourcesStep } from './ResourcesStep';
import type { ResourcesDrafts } from './resourcesDraft';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
/**
 * Replaced before each test, but shared by all visits within one: it is what carries the changes
 * over an unmount.
 */
let drafts: ResourcesDrafts;
const handleRef: { current: { submit: () => unknown } | null } = { current: null };
const onSaved = vi.fn();

beforeEach(async () => {
  clinic = await openTestClinic();
  drafts = new Map();
  onSaved.mockClear();
});
afterEach(() => clinic.close());

/** Opens the step anew, as when the owner comes back to it. */
const visit = (props: Partial<Parameters<typeof ResourcesStep>[0]> = {}) => {
  // Unmounts the previous visit, so its component state is gone and only `drafts` and the database
  // can bring anything back.
  cleanup();
  return clinic.show(
    <ResourcesStep
      {...{ drafts, handleRef, onSaved, organizationId: 'clinic', showChairs: true, showExpenseCategories: true }}
      formatNumber={String}
      gender="male"
      {...props}
    />,
  );
};
/**
 * Waits for the whole save, including the state updates that follow it. Does nothing while the
 * step still shows its spinner, since there is no handle then.
 */
const goOn = () => act(async () => void (await handleRef.current?.submit()));
/**
 * Reads the table itself, without leaving out archived rows. Names settle the order of rows with
 * the same creation time.
 */
const namesIn = async (table: 'chairs' | 'expense_categories') =>
  (await clinic.db.selectFrom(table).select('name').orderBy('created_at').orderBy('name').execute()).map(
    ({ name }) => name,
  );
const press = async (user: Awaited<ReturnType<typeof visit>>, name: string) => user.click(screen.getByLabelText(name));

it('keeps changes after going back, and applies them to the rows that it stored before', async () => {
  let user = await visit();
  await press(user, 'حذف الكرسي الكرسي 2');
  await user.click(screen.getByLabelText('مخابر'));
  await goOn();
  expect(await namesIn('chairs')).toEqual(['الكرسي 1']);
  expect(await namesIn('expense_categories')).toEqual(expect.arrayContaining(['رواتب', 'إيجار']));

  user = await visit();
  expect(screen.queryByText('الكرسي 2')).toBe(null);
  await press(user, 'تعديل الكرسي الكرسي 1');
  const field = await screen.findByTestId('chair-name');
  await user.clear(field);
  await user.type(field, 'كرسي النافذة{Enter}');
  await screen.findByText('كرسي النافذة');
  // The first save stored this category, so the press unticks it and the next save has to take its
  // row away again.
  await user.click(screen.getByLabelText('رواتب'));
  await goOn();
  // Saving a third time without any change must neither duplicate nor lose rows.
  await visit();
  await goOn();
  expect(await namesIn('chairs')).toEqual(['كرسي النافذة']);
  expect(await namesIn('expense_categories')).toHaveLength(3);
  expect(onSaved).toHaveBeenCalledTimes(3);

  user = await visit();
  await press(user, 'حذف الكرسي كرسي النافذة');
  await goOn();
  expect(await namesIn('chairs')).toEqual([]);
});

it('shows what another device has stored meanwhile before it stores anything itself', async () => {
  await visit();
  // Arrives after the step has built its lists, so the draft on the screen no longer matches the
  // clinic.
  await clinic.insert('chairs', { id: 'other', organization_id: 'clinic', name: 'كرسي الأشعة' });
  await clinic.sync();
  await goOn();
  // The first attempt only refreshes the draft and stops; the second, with nothing new to show,
  // stores it.
  expect(onSaved).not.toHaveBeenCalled();
  expect(screen.queryByText('الكرسي 2')).toBe(null);
  await screen.findByText('كرسي الأشعة');
  await goOn();
  expect(onSaved).toHaveBeenCalledOnce();
  expect(await namesIn('chairs')).toEqual(['كرسي الأشعة']);
});

it('removes no chair of others, and none on which something is booked', async () => {
  await clinic.insert('chairs', { id: 'old', organization_id: 'clinic', name: 'الكرسي 1', archived_at: '2026-01-01' });
  let user = await visit();
  await goOn();
  // Archived rows count here too: the 2 are the old chair and a single one that the save added.
  expect(await namesIn('chairs')).toHaveLength(2);
  const { id } = await clinic.db.selectFrom('chairs').select('id').where('id', '!=', 'old').executeTakeFirstOrThrow();
  // Books the chair that this step itself added, so that ownership alone would allow its removal
  // but the appointment doesn't.
  await clinic.insert('patient_appointments', { id: 'booked', assigned_chair_id: id });

  user = await visit();
  await press(user, 'حذف الكرسي الكرسي 1');
  await press(user, 'حذف الكرسي الكرسي 2');
  await goOn();
  expect(await namesIn('chairs')).toHaveLength(2);
});

it('numbers added chairs, and refuses a name that is taken', async () => {
  const user = await visit();
  await press(user, 'حذف الكرسي الكرسي 1');
  // One chair is left at this point, number 2. The new one has to become number 3, as counting the
  // chairs would give a second 2.
  await press(user, '+ إضافة كرسي');
  await press(user, 'تعديل الكرسي الكرسي 3');
  const field = await screen.findByTestId('chair-name');
  await user.clear(field);
  await user.type(field, 'الكرسي 2{Enter}');
  await screen.findByText('يوجد كرسي بنفس الاسم "الكرسي 2" بالفعل');
  // The refused form is still open with its text, so this is appended to it and gives a name that
  // is free.
  await user.type(field, ' ب{Enter}');
  await screen.findByText('الكرسي 2 ب');
});

it('selects the proposed category when one of the same name is added', async () => {
  const user = await visit();
  await press(user, '+ إضافة فئة');
  const dialog = await screen.findByTestId('onboarding-category-form');
  await user.type(within(dialog).getByTestId('expense-category-name'), 'صيانة{Enter}');
  // Matching a list with one element also proves that no second chip of that name was added.
  await waitFor(() => expect(screen.getAllByLabelText('صيانة')).toMatchObject([{ ariaChecked: 'true' }]));
});

it('shows and saves no expense categories if the member may not add any', async () => {
  await visit({ showExpenseCategories: false });
  expect(screen.queryByText('فئات النفقات')).toBe(null);
  await goOn();
  expect(await namesIn('expense_categories')).toEqual([]);
});

it('says why a member may not add chairs', async () => {
  // Makes the permission check for adding chairs fail; the button stays, but opens an explanation
  // instead of adding a chair.
  clinic.refused.add('chairs.add');
  const user = await visit();
  await press(user, '+ إضافة كرسي');
  await screen.findByTestId('question-dialog');
  expect(screen.queryByText('الكرسي 3')).toBe(null);
});
