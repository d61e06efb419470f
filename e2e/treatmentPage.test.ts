/*
 * Tests the page of a single treatment: writing notes with and without a network, moving by
 * keyboard between list and page, and what is withheld from an assistant or for an archived
 * patient. Each test takes a treatment from the server's rows through one helper, which also gives
 * the address of the patient's list. The pages are then opened from that address, and changes made
 * directly in the server's rows are expected to reach them.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** A treatment by the doctor, of a patient who is not archived, and not this one. */
const findTreatment = (otherThan?: string | null) => {
  const { rows } = clinic.server.services;
  const treatment = rows
    .find('treatments', { assigned_organization_member_id: clinic.memberOf('doctor').id })
    .find(({ patient_profile_id: id }) => id !== otherThan && !rows.read('patient_profiles', id ?? '')?.archived_at);
  if (!treatment) throw new Error('The doctor treats nobody');
  return { ...treatment, list: `/patients/${treatment.patient_profile_id}/treatments` };
};

it('keeps a note that was begun, stores it without a network, and shows colleagues who wrote it', async () => {
  // Works on a copy under a new id and without the added address, so deleting it at the end leaves
  // the original for the tests that follow.
  const { list, ...treatment } = findTreatment();
  const id = randomUUID();
  clinic.write('treatments', id, treatment);
  const samer = await clinic.signIn('doctor', PHONE);
  await samer.goto(list);
  // Playwright clicks the middle by default, where some rows have their status control, so the
  // click is put near the corner.
  await samer
    .getByTestId(`treatment-row-${id}`)
    .getByRole('link')
    .click({ position: { x: 8, y: 8 } });
  const box = samer.getByTestId('new-treatment-note');
  await box.fill('أُخذت الطبعة، اللون A2');
  // Leaves the notes and returns without saving: the draft has to outlast the change of tabs.
  await samer.getByTestId('treatment-tab-lab-work').click();
  await samer.getByTestId(`lab-work-${id}`).waitFor();
  await samer.getByTestId('treatment-tab-notes').click();
  await expect.poll(() => box.inputValue()).toBe('أُخذت الطبعة، اللون A2');

  // The server stops before the note is added, so the note can appear and the box can empty only
  // from what the device itself has stored.
  await clinic.server.stop();
  await samer.getByTestId('add-treatment-note').click();
  await samer.getByText('أُخذت الطبعة، اللون A2', { exact: true }).waitFor();
  expect(await box.inputValue()).toBe('');
  await samer.locator('[data-testid^="treatment-note-edit-"]').tap();
  // Types into whatever has the focus, so editing must put the cursor at the end of the note: the
  // colleague later looks for the old text followed by this word.
  await samer.keyboard.type(' فاتح');
  await samer.locator('[data-testid^="treatment-note-save-"]').tap();
  await clinic.server.restart();

  const rana = await clinic.signIn('owner');
  await rana.goto(`${list}/${id}`);
  // The prefix also fits the buttons for editing and saving. The text narrows the matches, and
  // first() takes the outermost of nested ones.
  const note = rana.locator('[data-testid^="treatment-note-"]', { hasText: 'اللون A2 فاتح' }).first();
  await note.getByText('سامر عيد').waitFor();

  // The page of a treatment that is deleted meanwhile leads back to the others.
  clinic.write('treatments', id, null);
  await rana.getByTestId('treatment-not-found').getByRole('button').click();
  await rana.waitForURL((url) => url.pathname === list);
  expect(clinic.faults).toEqual([]);
});

it('leads a keyboard from a list to a treatment and back to its row', async () => {
  const { id, list } = findTreatment();
  const rana = await clinic.signIn('owner', DESKTOP);
  // Asks for three states, so the row is listed in any of them, and gives the address something to
  // keep until the return.
  await rana.goto(`${list}?tStatus=done,ongoing,upcoming`);
  const row = rana.getByTestId(`treatment-row-${id}`).getByRole('link');
  await row.focus();
  // Steps off the row and back, so that the keys themselves have put the focus there before Enter
  // is pressed.
  await rana.keyboard.press('Tab');
  await rana.keyboard.press('Shift+Tab');
  await rana.keyboard.press('Enter');
  await rana.getByTestId('treatment-tab-notes').waitFor();
  const hasFocus = (element: Element) => element === document.activeElement;
  // The focus must have reached the heading before the next keys: from there, Shift+Tab steps back
  // to the control that leads to the list.
  await expect.poll(() => rana.getByRole('heading', { level: 1 }).last().evaluate(hasFocus)).toBe(true);
  await rana.keyboard.press('Shift+Tab');
  await rana.keyboard.press('Enter');
  await expect.poll(() => row.evaluate(hasFocus)).toBe(true);
  expect(new URL(rana.url()).searchParams.get('tStatus')).toBe('done,ongoing,upcoming');
  expect(clinic.faults).toEqual([]);
});

it('tells an assistant no price, and lets nobody change what belongs to an archived patient', async () => {
  const treated = findTreatment();
  // A different patient, so that archiving this one leaves the treatment for the assistant's check
  // untouched.
  const archived = findTreatment(treated.patient_profile_id);
  const patient = clinic.server.services.rows.read('patient_profiles', archived.patient_profile_id ?? '');
  clinic.write('patient_profiles', patient?.id ?? '', { ...patient, archived_at: new Date().toISOString() });
  const huda = await clinic.signIn('assistant');
  await huda.goto(`${treated.list}/${treated.id}`);
  // count() doesn't wait, so the page must be there before the zeros below prove anything.
  await huda.getByTestId('treatment-tab-notes').waitFor();
  expect(await huda.getByTestId('treatment-figures').count()).toBe(0);
  expect(await huda.getByTestId('new-treatment-note').count()).toBe(0);

  const rana = await clinic.signIn('owner');
  await rana.goto(`${archived.list}/${archived.id}`);
  // The owner does see the figures, which also shows that the page has loaded and that the
  // controls below are really absent.
  await rana.getByTestId('treatment-figures').waitFor();
  for (const control of ['treatment-action-edit', 'treatment-status', 'new-treatment-note']) {
    expect(await rana.getByTestId(control).count()).toBe(0);
  }
  expect(clinic.faults).toEqual([]);
});
