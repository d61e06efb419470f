/*
 * Checks the list of patients through the browser: finding people by differently written names and
 * numbers, keeping to one clinic, and returning to the same filters and place. Each test signs in
 * afresh on the shared clinic and changes no patients, so the tests don't depend on each other's
 * pages.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it('finds a patient however the name or number is typed, and nobody of the other clinic', async () => {
  const rana = await clinic.signIn('owner');
  const search = rana.getByRole('searchbox', { name: 'بحث' });
  const list = rana.getByTestId('patients');

  // Typed without the doubling mark that the stored name has; the next search differs in the
  // letter that carries the hamza.
  await search.fill('محمد');
  await list.getByText('محمّد', { exact: true }).first().waitFor();
  await search.fill('وايل');
  await list.getByText('وائل', { exact: true }).first().waitFor();

  const { sqlite } = clinic.server.services.store;
  // Takes the number from the server's database, so that the test isn't tied to one sample
  // patient. Archived patients are left out.
  const patient = sqlite
    .prepare(
      `select p.id, n.value from patient_profiles p join organizations o on o.id = p.organization_id
      join patient_phone_numbers n on n.patient_profile_id = p.id
      where o.name = 'عيادة الياسمين' and p.archived_at is null and n.value like '+9639%' limit 1`,
    )
    .get() as { id: string; value: string };
  // Writes the number as someone there might dial it: '+963955123451' becomes '0955123451' and
  // then '٠٩٥٥١٢٣٤٥١'.
  const dialled = patient.value.replace('+963', '0').replace(/\d/g, (digit) => '٠١٢٣٤٥٦٧٨٩'[Number(digit)] ?? '');
  await search.fill(dialled);
  await list.getByTestId(`patient-row-${patient.id}`).waitFor();
  await rana.getByText('مريض واحد').waitFor();

  // Input that a search could take for operators, quotes or an open bracket. No result is awaited;
  // an error would have to show in the faults at the end.
  for (const odd of ['+964', 'احمد-علي', 'NOT', 'ّ', '"(']) await search.fill(odd);
  await search.fill('لا أحد بهذا الاسم');
  await rana.getByText('لا نتائج مطابقة').waitFor();
  expect(clinic.faults).toEqual([]);
});

it('keeps the chosen clinic after a reload, and offers an assistant only her own', async () => {
  const rana = await clinic.signIn('owner');
  await rana.getByTestId('profile-button').click();
  await rana.getByRole('menuitemcheckbox', { name: 'عيادة النور' }).click();
  await rana.getByTestId('patients').waitFor();
  await rana.reload();
  await rana.getByTestId('profile-button').click();
  // The locator matches only a ticked item, so the choice itself must have survived the reload.
  await rana.getByRole('menuitemcheckbox', { name: 'عيادة النور', checked: true }).waitFor();

  const huda = await clinic.signIn('assistant');
  await huda.getByTestId('profile-button').click();
  await huda.getByRole('menuitemcheckbox', { name: 'عيادة الياسمين' }).waitFor();
  // `count()` doesn't wait, hence the wait for her own clinic before it.
  expect(await huda.getByRole('menuitemcheckbox').count()).toBe(1);
  expect(clinic.faults).toEqual([]);
});

it('brings back the filters and the place in the list, after a patient and after a reload', async () => {
  // A fixed size, because the test later clicks at a point of the window.
  const rana = await clinic.signIn('owner', { viewport: { width: 390, height: 844 } });
  await rana.goto('/patients?gender=f');
  const list = rana.getByTestId('patients');
  const rows = list.getByTestId(/^patient-row-[\da-f]+-/);
  // Pins the row by its id: `rows.first()` would mean another row after scrolling.
  const first = rana.getByTestId((await rows.first().getAttribute('data-testid')) ?? '');
  // The wheel scrolls whatever is under the pointer.
  await list.hover();
  await rana.mouse.wheel(0, 2000);
  // The list drops rows that are far out of view, so this shows that it has really scrolled.
  await first.waitFor({ state: 'detached' });
  // Which row lies here isn't known beforehand, so the patient's id is read from the address that
  // opens.
  await rana.mouse.click(250, 450);
  await rana.getByTestId('patient-edit').waitFor();
  const far = rana.getByTestId(`patient-row-${new URL(rana.url()).pathname.split('/').at(-1)}`);
  await rana.goBack();
  await far.waitFor();
  // A row may be in the page yet below the window; its top has to lie above the lower edge.
  await expect.poll(() => far.evaluate((row) => row.getBoundingClientRect().top < innerHeight)).toBe(true);
  expect(new URL(rana.url()).search).toBe('?gender=f');
  await rana.reload();
  await rows.first().waitFor();
  expect(new URL(rana.url()).search).toBe('?gender=f');
  expect(clinic.faults).toEqual([]);
});
