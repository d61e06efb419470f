/*
 * Opens the menu against a test clinic and checks which actions it offers and what cancelling
 * does. The viewer is the member to whom the sample items are assigned.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { type CalendarItemMeta, TASK_BLOCK_COLOR } from '#/records/appointments/block/calendarItem';
import { openTestClinic } from '#test/openTestClinic';
import { BlockMenu } from './BlockMenu';
import { openBlockMenu } from './openBlockMenu';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  viewerMemberId$.set('me');
});
// The viewer is state shared beyond one test, so it is reset.
afterEach(async () => {
  await clinic.close();
  viewerMemberId$.set(null);
});

/**
 * Null stands for an active patient; the tests pass 'then' for an archived one.
 */
const visit = (archived_at: string | null): CalendarItemMeta => ({
  id: 'visit',
  patient_profile_id: 'samer',
  starts_at: '2020-12-01T08:00:00.000Z',
  ends_at: '2020-12-01T09:00:00.000Z',
  status: 'scheduled',
  assigned_organization_member_id: 'me',
  patient_profile: { archived_at },
});
const call: CalendarItemMeta = {
  type: 'task',
  id: 'call',
  description: 'الاتصال بالمخبر',
  notes: null,
  completed_at: null,
  due_at: '2020-12-01T08:00:00.000Z',
  due_date: null,
  due_is_all_day: false,
  assigned_organization_member_id: 'me',
  assigned_doctor_user_id: null,
  color: TASK_BLOCK_COLOR,
};

/**
 * The selector matches by prefix, so it also finds items with roles such as menuitemradio.
 */
const open = async (meta: CalendarItemMeta) => {
  const user = await clinic.show(<BlockMenu />);
  act(() => openBlockMenu(meta, { x: 20, y: 20 }));
  const menu = await screen.findByRole('menu');
  return { user, items: [...menu.querySelectorAll('[role^=menuitem]')].map((item) => item.textContent) };
};

it.each<[string, CalendarItemMeta, string[]]>([
  ['an appointment', visit(null), ['فتح صفحة المريض', 'مجدول', 'منتهٍ', 'لم يحضر', 'إلغاء الموعد']],
  ["an archived patient's appointment", visit('then'), ['فتح صفحة المريض', 'إلغاء الموعد', 'حذف الموعد']],
  ['a task', call, ['تحديد كمكتملة', 'حذف']],
])('lists the actions for %s', async (_, meta, offered) => {
  expect((await open(meta)).items).toEqual(offered);
});

it("does not say that an archived patient's cancelled appointment can be restored", async () => {
  // The menu works from `meta` alone, but cancelling needs a stored row to change.
  await clinic.insert('patient_appointments', { id: 'visit', assigned_organization_member_id: 'me' });
  const { user } = await open(visit('then'));
  await user.click(screen.getByText('إلغاء الموعد'));
  // The text must match in full, so an added sentence about restoring would fail here.
  await screen.findByText('سيتم إلغاء الموعد.');
  // The role tells the dialog's button from the menu item with the same text.
  await user.click(screen.getByRole('button', { name: 'إلغاء الموعد' }));
  const status = () => clinic.db.selectFrom('patient_appointments').select('status').executeTakeFirst();
  // The row changes some time after the click, so it is polled.
  await waitFor(async () => expect(await status()).toEqual({ status: 'cancelled' }));
});
