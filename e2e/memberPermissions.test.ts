/*
 * Edits the permissions of team members, first as the owner by keyboard, then as a doctor on a
 * phone who may grant only what he has himself. The rights given to the doctor beforehand open the
 * editor to him, and also enter into the count that the first test expects.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { findClipped } from './support/findClipped.ts';
import { findMissedByFingers } from './support/findMissedByFingers.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
  // Samer manages the team, but may not delete labels himself.
  for (const key of ['team_members.read', 'team_members.write', 'team_member_permissions.read'] as const)
    clinic.setRight('doctor', key, 'allow');
  clinic.setRight('doctor', 'team_member_permissions.write', 'allow');
});
afterAll(() => clinic.close());

const openEditor = async (page: Page, member: 'doctor' | 'assistant') => {
  await page.goto('/settings/team/members');
  await page.getByTestId(`member-menu-${clinic.memberOf(member).id}`).click();
  await page.getByRole('menuitem', { name: 'تعديل الصلاحيات' }).click();
  await page.getByTestId('permissions-save').waitFor();
};
const box = (page: Page, key: string) => page.getByTestId(`permission-${key}`);

it('is used by keyboard alone, and keeps the choices when the server is away', async () => {
  const rana = await clinic.signIn('owner', DESKTOP);
  await openEditor(rana, 'doctor');
  // Focus is set once by hand. From there Tab must lead to the next box and Space must tick it.
  await box(rana, 'patient_labels.view').focus();
  await rana.keyboard.press('Tab');
  await rana.keyboard.press('Space');
  expect(await box(rana, 'patient_labels.add').getAttribute('aria-checked')).toBe('true');

  // Aborts a single request: the first attempt to save fails and shows the error, the second goes
  // through with the choices still in place.
  await rana.route(/updateMemberOverrides/, (route) => route.abort(), { times: 1 });
  await rana.getByTestId('permissions-save').press('Enter');
  await rana.getByTestId('form-error').waitFor();
  expect(await box(rana, 'patient_labels.add').getAttribute('aria-checked')).toBe('true');

  await rana.getByTestId('permissions-save').press('Enter');
  await rana.getByTestId('permissions-save').waitFor({ state: 'detached' });
  const samer = rana.getByTestId(`member-${clinic.memberOf('doctor').id}`);
  // Five: the four rights set before the tests, and the one just ticked.
  await samer.getByText('٥ صلاحيّات إضافيّة ممنوحة').hover();
  await rana.getByRole('tooltip').getByText('وسوم المرضى — الإضافة').waitFor();
});

it('explains at a tap why a permission is locked, and cuts no word off with the largest letters', async () => {
  const samer = await clinic.signIn('doctor', PHONE);
  const key = `user.${clinic.memberOf('doctor').user_id}/uiFontSize`;
  // Written before the editor is opened, because that loads the page anew, and the size is then
  // read from the storage. The key carries the user's id, so it counts for this user alone.
  await samer.evaluate((name) => localStorage.setItem(name, JSON.stringify('xl')), key);
  await openEditor(samer, 'assistant');
  // What stands in a closed section couldn't be measured, so these are opened before the checks.
  for (const section of ['financials', 'clinic'])
    await samer.getByTestId(`editable-accordion-toggle-${section}`).click();
  await box(samer, 'audit_logs.read').waitFor();
  expect(await findClipped(samer)).toEqual([]);
  // Controls beneath the layer aren't hit at all, and are reported with a single pixel.
  expect((await findMissedByFingers(samer)).filter((control) => !control.startsWith('1 '))).toEqual([]);

  // The tap goes to the words, not to a box, and must still open the explanation.
  await samer.getByRole('group', { name: 'الكراسي' }).getByText('الحذف').tap();
  await samer
    .getByRole('dialog', { name: 'لا يمكن تغيير هذا الخيار' })
    .getByText('لا يمكن منح صلاحية غير متاحة لك.')
    .waitFor();
  expect(clinic.faults).toEqual([]);
});
