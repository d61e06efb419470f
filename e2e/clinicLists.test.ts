/*
 * Changes the clinic's labels, chairs and labs in the settings, and checks what becomes of the
 * records that use them. The owner works at a desktop, while an assistant has a patient open on a
 * phone in the first test. The clinic, the patient and the two pages are opened once and shared,
 * so the tests run on what earlier ones left. The last test loads pages within the settings again
 * and expects each to stay where it was.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';

const now = new Date();
const times = { created_at: now.toISOString(), updated_at: now.toISOString() };
/** Far from the appointments of the demonstration. */
const hourAhead = (hour: number) => new Date(now.getFullYear(), now.getMonth(), now.getDate() + 70, hour).toISOString();

let clinic: Clinic;
let rana: Page;
let huda: Page;
let ofClinic: { organization_id: string | null };
let patient_profile_id: string;
beforeAll(async () => {
  clinic = await openClinic();
  ofClinic = { organization_id: clinic.memberOf('doctor').organization_id };
  patient_profile_id = clinic.add('patient_profiles', { ...ofClinic, first_name: 'ليان', ...times });
  [rana, huda] = await Promise.all([clinic.signIn('owner', DESKTOP), clinic.signIn('assistant', PHONE)]);
});
afterAll(() => clinic.close());

/**
 * Answers the dialog that asks before something is deleted or archived.
 */
const agree = (name: string) => rana.getByTestId('question-dialog').getByRole('button', { name }).click();

it('takes a deleted label from its patients, also where one of them is open', async () => {
  const name = 'ينسى مواعيده';
  const patient_profile_label_id = clinic.add('patient_profile_labels', { ...ofClinic, label: name, ...times });
  // Serves twice: to make the link, and at the end to look for it on the server, where it must be
  // gone along with the label.
  const link = { patient_profile_id, patient_profile_label_id };
  clinic.add('patient_profile_label_associations', { ...link, ...times });
  await huda.goto(`/patients/${patient_profile_id}`);
  const shown = huda.getByText(name).filter({ visible: true });
  await shown.first().waitFor();

  await rana.goto('/settings/labels');
  // Typed with `ي` where the name has `ى`; the search must take them for the same letter.
  await rana.getByTestId('labels-search').fill('ينسي');
  await rana.getByRole('button', { name: `حذف ${name}` }).click();
  await agree('حذف');
  // Huda's page isn't loaded again, so the label has to vanish from it through syncing.
  await expect.poll(() => shown.count()).toBe(0);
  expect(clinic.server.services.rows.find('patient_profile_label_associations', link)).toEqual([]);
  expect(clinic.faults).toEqual([]);
});

it('leaves an archived chair with its appointments, and offers it no more', async () => {
  const chairId = clinic.add('chairs', { ...ofClinic, name: 'كرسي القبو', ...times });
  const visit = clinic.book(patient_profile_id, hourAhead(10), hourAhead(11), { assigned_chair_id: chairId });
  await rana.goto('/settings/chairs');
  await rana.getByTestId(`chair-menu-${chairId}`).click();
  await rana.getByTestId(`chair-menu-${chairId}-archive`).click();
  await agree('أرشفة');
  await rana.getByTestId(`chair-${chairId}`).getByText('مؤرشف').waitFor();

  await rana.goto(`/patients/${patient_profile_id}/appointments`);
  await rana.getByTestId(new RegExp(`^appointment-block-.*${visit}`)).click();
  const chair = rana.getByTestId('appointment-chair');
  await expect.poll(() => chair.textContent()).toContain('كرسي القبو (مؤرشف)');
  // The field still names the archived chair, but the list behind it must not: a search for a word
  // of its name finds nothing.
  await chair.click();
  await rana.getByTestId('appointment-chair-search').fill('القبو');
  await rana.getByText('لا نتائج مطابقة').waitFor();
  expect(clinic.faults).toEqual([]);
});

it('prices the service of a new lab, and once archived offers the lab no more, but keeps it on its work', async () => {
  await rana.goto('/settings/labs');
  await rana.getByTestId('add-lab').click();
  await rana.getByTestId('lab-name').fill('مخبر القبو');
  await rana.getByTestId('save-lab').click();
  await rana.getByTestId('add-lab-service').click();
  await rana.getByTestId('lab-service-name').fill('تاج القبو');
  // Arabic digits with the Arabic decimal separator, which have to be stored as the number 12.5.
  await rana.getByTestId('lab-service-price').fill('١٢٫٥');
  await rana.getByTestId('save-lab-service').click();
  const { rows } = clinic.server.services;
  const stored = () => rows.find('lab_services', { name: 'تاج القبو' })[0];
  // Has to come before the next line: until the service is on the server, `stored()` is undefined
  // and there is no id to look for.
  await expect.poll(() => stored()?.default_amount).toBe(12.5);
  const price = rana.getByTestId(`lab-service-${stored()?.id}`).getByText('١٢٫٥');
  await price.waitFor();
  // Each reload must leave the lab's own address for the next one.
  for (const _ of [1, 2, 3]) {
    await rana.reload();
    await price.waitFor();
  }

  const [treatment] = rows.find('treatments', { assigned_organization_member_id: clinic.memberOf('doctor').id });
  const ordered = { treatment_id: treatment?.id, lab_id: stored()?.lab_id, lab_service_id: stored()?.id };
  // Puts the lab to use before it is archived, so there is work that must go on naming it.
  clinic.add('lab_work_items', { ...ofClinic, ...ordered, name: 'تاج', status: 'sent_to_lab', ...times });
  await rana.getByTestId('lab-header-ellipsis').click();
  await rana.getByTestId('lab-header-ellipsis-archive').click();
  await agree('أرشفة');
  await rana.getByTestId('screen-header').getByText('مؤرشف').waitFor();

  await rana.goto(`/patients/${treatment?.patient_profile_id}/treatments/${treatment?.id}/lab-work`);
  await rana.getByText('مخبر القبو').waitFor();
  await rana.getByTestId('add-lab-work').first().click();
  await rana.getByTestId('lab-work-service').click();
  await rana.getByTestId('lab-work-service-search').fill('القبو');
  // This offer to add a service shows that the search has finished. Without waiting for it, the
  // count of 0 below would also hold while the list was still empty.
  await rana.getByRole('option', { name: 'إضافة خدمة مخبرية باسم "القبو"' }).waitFor();
  expect(await rana.getByRole('option', { name: 'تاج القبو' }).count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});

it('stays on a page within a section of the settings when it is loaded three times', async () => {
  const question = 'أين أجد الوسوم؟';
  await rana.goto('/settings/support/new');
  await rana.getByTestId('support-composer').fill(question);
  await rana.getByTestId('support-send').click();
  // The address now ends in the id of the new conversation. `rana.url()` is read right after this,
  // so it must not be read sooner.
  await rana.waitForURL(/support\/[\da-f-]{36}$/);
  // Only a selected tab counts, so a reload that falls back to another one fails.
  const tab = (name: string) => rana.getByRole('tab', { name, selected: true });
  const pages = [
    [rana.url(), rana.getByText(question)],
    ['/settings/labels/treatment', tab('وسوم المعالجات')],
    ['/settings/team/invites', tab('الدعوات')],
    ['/settings/intake-forms/treatment', tab('بطاقات تشخيص المعالجات')],
  ] as const;
  for (const [address, content] of pages) {
    await rana.goto(address);
    await content.waitFor();
    for (const _ of [2, 3]) {
      await rana.reload();
      await content.waitFor();
    }
    // The first address is a full one and the others are paths; `new URL` uses the clinic's
    // address only for the paths.
    expect(rana.url()).toBe(new URL(address, clinic.url).href);
  }
  expect(clinic.faults).toEqual([]);
});
