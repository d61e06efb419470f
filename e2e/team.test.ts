/*
 * Follows what a change to a member's role, rights or state does on pages that are already open
 * elsewhere. An owner's desktop and an assistant's phone are signed in once and shared by the
 * tests, which therefore depend on their order: the first takes a right from the assistant, the
 * second resets her rights, and a later one changes her role. The owner's page stays on the list
 * of members, from where the helpers open a member's menu, change rights and save. Outcomes are
 * read from the other page or from the server's rows.
 */
import type { PermissionKey } from '@quorvelane/domain/permissions';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, type Member, openClinic, PHONE } from './support/clinic.ts';

let clinic: Clinic;
let rana: Page;
let huda: Page;
beforeAll(async () => {
  clinic = await openClinic();
  [rana, huda] = await Promise.all([clinic.signIn('owner', DESKTOP), clinic.signIn('assistant', PHONE)]);
  await rana.goto('/settings/team/members');
});
afterAll(() => clinic.close());

/** Chooses from the menu beside a member's name. */
const choose = async (page: Page, member: Member, action: string) => {
  await page.getByTestId(`member-menu-${clinic.memberOf(member).id}`).click();
  await page.getByRole('menuitem', { name: action }).click();
};

/**
 * Ends with the group of patients unfolded, since press() clicks a right without unfolding
 * anything first.
 */
const openPermissions = async (page: Page, member: Member) => {
  await choose(page, member, 'تعديل الصلاحيات');
  const patients = page.getByTestId('editable-accordion-toggle-patients');
  // A press while the layer is still opening may miss it.
  const open = async () => {
    // Pressing only while the group is folded lets the poll repeat this: an unconditional second
    // press would fold again what the first had opened.
    if ((await patients.getAttribute('aria-expanded')) !== 'true') await patients.click();
    return patients.getAttribute('aria-expanded');
  };
  await expect.poll(open).toBe('true');
};
/**
 * Flips the right, so the result depends on where it stood. Below, patients.archive is held and
 * gets withdrawn, while patient_labels.add is missing and gets granted.
 */
const press = (page: Page, right: PermissionKey) => page.getByTestId(`permission-${right}`).click();
const save = async (page: Page) => {
  await page.getByTestId('permissions-save').click();
  await page.getByTestId('member-permissions-layer').waitFor({ state: 'detached' });
};

it('takes a right from an open phone, and names the patient there whose change is refused', async () => {
  // The route reads this flag at each request, so setting it to false later lets uploads through
  // without removing the route.
  let isCutOff = true;
  // Just the uploads are cut off. The rest of the phone's traffic goes on, so it can still learn
  // of its lost right.
  await huda.route(/sync\.upload/, (route) => (isCutOff ? route.abort() : route.continue()));
  await huda.goto('/patients');
  await huda.getByTestId('add-patient-button').click();
  await huda.getByLabel('الاسم الأول').fill('نارين');
  await huda.getByRole('button', { name: 'حفظ' }).click();
  await huda.getByText('نارين').first().waitFor();

  // The right has to go while the new patient is still waiting on the phone. Uploaded earlier, the
  // patient would have been accepted and there would be no refusal to show.
  await openPermissions(rana, 'assistant');
  await press(rana, 'patients.view');
  await save(rana);
  isCutOff = false;
  await huda.getByRole('heading', { name: 'ليس لديك صلاحية' }).waitFor();
  await huda.getByTestId('refused-changes').getByText('نارين').waitFor();
  expect(clinic.faults).toEqual([]);
});

it('never calls a paid treatment unpaid on the phone of somebody who may see payments from now on', async () => {
  const { organization_id } = clinic.memberOf('assistant');
  const patient_profile_id = clinic.add('patient_profiles', { organization_id, first_name: 'ليان' });
  // Shared by the treatment and its payment: 100 of 100 dollars are paid, so the treatment counts
  // as paid in full once both are known.
  const money = { amount: 100, currency: 'USD' };
  const crown = { patient_profile_id, assigned_organization_member_id: clinic.memberOf('doctor').id, ...money };
  const treatment_id = clinic.add('treatments', { ...crown, created_at: new Date().toISOString() });
  // Payments of past years are downloaded last.
  const paid = { kind: 'paid_by_patient_to_organization', paid_at: '2024-03-01T09:00:00.000Z' };
  clinic.add('transactions', { organization_id, patient_profile_id, treatment_id, ...money, ...paid });
  await huda.goto(`/patients/${patient_profile_id}`);
  // The watch runs inside the page at each animation frame, because a wrong word that stands for a
  // moment could fall between two polls of the test. It begins before the rights are reset, and
  // goes on until the page is left.
  await huda.evaluate(() => {
    const look = () => {
      if (document.body.textContent?.includes('غير مدفوعة')) console.error('A paid treatment was called unpaid');
      requestAnimationFrame(look);
    };
    look();
  });

  await choose(rana, 'assistant', 'تعديل الصلاحيات');
  // Also brings back patients.view, which the first test withdrew and without which the phone
  // could not show this patient.
  await rana.getByTestId('permissions-reset').click();
  await save(rana);
  await huda.getByText('مدفوعة بالكامل').waitFor();
  expect(clinic.faults).toEqual([]);
});

it('keeps what one owner has just withdrawn when another one saves a form that was open before', async () => {
  const samer = clinic.memberOf('doctor');
  // Makes the doctor a second owner before he signs in, so that two people can edit the same
  // member's rights.
  clinic.write('user_organization_associations', samer.id, { ...samer, roles: '["doctor","owner"]' });
  const other = await clinic.signIn('doctor', DESKTOP);
  await other.goto('/settings/team/members');
  // This form is opened before the withdrawal, so it starts out with patients.archive still
  // granted.
  await openPermissions(other, 'receptionist');
  await openPermissions(rana, 'receptionist');
  await press(rana, 'patients.archive');
  await save(rana);
  // The open form has to take over the withdrawal by itself. The save that follows changes another
  // right and must not write this one back.
  await expect.poll(() => other.getByTestId('permission-patients.archive').getAttribute('aria-checked')).toBe('false');
  await press(other, 'patient_labels.add');
  await save(other);

  const { rows } = clinic.server.services;
  const { user_id, organization_id } = clinic.memberOf('receptionist');
  // A right is held when a row for it exists, and withdrawn when there is none.
  const has = (resource: string, action: string) =>
    rows.find('resolved_permissions', { user_id, organization_id, resource, action }).length > 0;
  expect([has('patients', 'archive'), has('patient_labels', 'add')]).toEqual([false, true]);
  expect(clinic.faults).toEqual([]);
});

it('opens and closes the clinic on a phone when its member gets another role and is disabled', async () => {
  await huda.goto('/insights');
  await huda.getByRole('heading', { name: 'ليس لديك صلاحية' }).waitFor();
  await choose(rana, 'assistant', 'تغيير الدور');
  await rana.getByTestId('role-admin').click();
  await rana.getByRole('button', { name: 'حفظ' }).click();
  // The phone is not reloaded: the refusal has to vanish from the open page once the new role
  // arrives.
  await huda.getByRole('heading', { name: 'ليس لديك صلاحية' }).waitFor({ state: 'detached' });

  await choose(rana, 'assistant', 'تعطيل');
  await rana.getByRole('button', { name: 'تعطيل "هدى منصور"' }).click();
  await huda.getByText('لا توجد عيادة').waitFor();
  await rana
    .getByTestId(`member-${clinic.memberOf('assistant').id}`)
    .getByText('معطَّل')
    .waitFor();

  await choose(rana, 'assistant', 'تفعيل');
  await rana.getByRole('button', { name: 'تفعيل "هدى منصور"' }).click();
  await huda.getByRole('heading', { name: 'المرضى' }).waitFor();
  expect(clinic.faults).toEqual([]);
});

it('says that a member was not disabled when the call failed', async () => {
  const { id } = clinic.memberOf('receptionist');
  await rana.route(/setMemberDisabled/, (route) => route.abort());
  await rana.getByTestId(`member-menu-${id}`).click();
  await rana.getByRole('menuitem', { name: 'تعطيل' }).click();
  await rana.getByRole('button', { name: 'تعطيل "سلمى الرفاعي"' }).click();
  await rana.getByText('لم يُعطَّل "سلمى الرفاعي"').waitFor();
  // Reads the member's row again: the message alone would not show that the server left it
  // unchanged.
  expect(clinic.memberOf('receptionist').disabled_at).toBeNull();
});
