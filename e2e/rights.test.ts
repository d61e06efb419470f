/*
 * Changes the rights of members on the running server while their browsers are open, and checks
 * what the devices then store and show. The doctor's device is used in the first test only; the
 * others share Huda's page, so a right that one of them leaves changed holds for the next.
 * Disabling her membership takes the clinic from her page and therefore comes last. Most tests end
 * by expecting no faults, so whatever a test provokes on purpose has to be filtered out and
 * cleared.
 */
import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { applyChange } from '../apps/server/src/sync/applyChange.ts';
import { type Clinic, openClinic } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { findInDatabase } from './support/findInDatabase.ts';
import { makePicture } from './support/makePicture.ts';

let clinic: Clinic;
let huda: Page;
beforeAll(async () => {
  clinic = await openClinic();
  huda = await clinic.signIn('assistant');
});
afterAll(() => clinic.close());

it("takes colleagues' prices off a device whose user may see them no more", async () => {
  const { services } = clinic.server;
  const { id: doctorId } = clinic.memberOf('doctor');
  // Treatments that are assigned to nobody are passed over too: it has to be one of another
  // member.
  const treatment = services.rows
    .find('treatments', {})
    .find(({ assigned_organization_member_id: id }) => id && id !== doctorId);
  if (!treatment) throw new Error('Nobody else treats');
  // Conspicuous digits, so that a hit in the device's database can only be these prices. The share
  // is searched for without its '0.', as '2718281828'.
  const priced = { ...treatment, amount: 31415926, assigned_organization_member_profit_share: 0.2718281828 };
  services.store.transaction(() => applyChange(services, null, { table: 'treatments', id: treatment.id, row: priced }));
  clinic.setRight('doctor', 'non_own_treatments.read_extra', 'allow');

  const system = await dataSystemOf(await clinic.signIn('doctor'));
  const prices = ['31415926', '2718281828'];
  const findPrices = () => findInDatabase(system, prices);
  // The prices must be found first, or finding none after the right is denied would prove nothing.
  await expect.poll(findPrices).toEqual(prices);
  clinic.setRight('doctor', 'non_own_treatments.read_extra', 'deny');
  await expect.poll(findPrices).toEqual([]);
  // The treatment itself stays on the device, and only its price is emptied.
  const stored = await system.evaluate(
    ({ powersync }, id) => powersync.getAll('select amount from treatments where id = ?', [id]),
    treatment.id,
  );
  expect(stored).toEqual([{ amount: null }]);
});

it('calls no treatment unpaid while the payments that an assistant may now see are still being downloaded', async () => {
  const { organization_id } = clinic.memberOf('assistant');
  const patient_profile_id = clinic.add('patient_profiles', { organization_id, first_name: 'ليان' });
  const assigned_organization_member_id = clinic.memberOf('doctor').id;
  const money = { amount: 100, currency: 'USD' };
  const crown = { patient_profile_id, assigned_organization_member_id, ...money };
  const treatment_id = clinic.add('treatments', { ...crown, created_at: new Date().toISOString() });
  // Payments of past years are downloaded last.
  const paid = { kind: 'paid_by_patient_to_organization', paid_at: '2024-03-01T09:00:00.000Z' };
  // The payment covers the whole price, 100 of 100 USD, so "unpaid" is wrong at every moment. So
  // far the assistant may not read it.
  clinic.add('transactions', { organization_id, patient_profile_id, treatment_id, ...money, ...paid });
  clinic.setRight('assistant', 'non_own_treatments.read_extra', 'allow');
  await huda.goto(`/patients/${patient_profile_id}`);
  // The price has arrived, while the payment is still hidden from her.
  await huda.getByText('US$').first().waitFor();
  // Looks at the page in every frame, since a wrong label might show for too short a time to be
  // caught from outside. The error goes to the console, and the check of `clinic.faults` at the
  // end relies on its being collected there.
  await huda.evaluate(() => {
    const look = () => {
      if (document.body.textContent?.includes('غير مدفوعة')) console.error('A paid treatment was called unpaid');
      requestAnimationFrame(look);
    };
    look();
  });
  // Given only after the watch has started, so that the whole download is observed.
  clinic.setRight('assistant', 'non_own_transactions.read', 'allow');
  await huda.getByText('مدفوعة بالكامل').waitFor();
  expect(clinic.faults).toEqual([]);
});

it('gives a photo back that was added without a network and then refused', async () => {
  const { organization_id } = clinic.memberOf('assistant');
  const patient = clinic.add('patient_profiles', { organization_id, first_name: 'سوار' });
  const uploads = /sync\.upload/;
  // Only uploads fail; the page itself can still be loaded from the server.
  await huda.context().route(uploads, (route) => route.abort());
  await huda.goto(`/patients/${patient}/documents`);
  await huda.getByTestId('add-first-documents').waitFor();
  const photo = makePicture('ابتسامة.bmp', [200, 90, 90], 60, 40);
  const chooser = huda.waitForEvent('filechooser');
  await huda.getByTestId('add-first-documents').click();
  await (await chooser).setFiles([photo]);
  // Shown from the device's own copy, as nothing could be uploaded.
  await huda.getByTestId(/^explorer-item-/).waitFor();

  // The right goes before uploads pass again. In the other order the server would accept the
  // waiting photo and there would be nothing to give back.
  clinic.setRight('assistant', 'patients.edit', 'deny');
  await huda.context().unroute(uploads);
  await huda.getByTestId('refused-changes').getByText('«مستندات المرضى» (سوار)').waitFor();
  await huda.getByTestId(/^explorer-item-/).waitFor({ state: 'detached' });
  // Both start together, so that the download can't begin before anyone listens.
  const [saved] = await Promise.all([
    huda.waitForEvent('download'),
    huda.getByTestId('save-refused-documents').click(),
  ]);
  expect(saved.suggestedFilename()).toBe(photo.name);
  expect(readFileSync(await saved.path()).equals(photo.buffer)).toBe(true);
  await huda.getByTestId('refused-changes').getByText('حسنًا').click();
  // Huda's page and the list of faults serve the next test as well, so the right is reset here and
  // `splice(0)` below empties the list.
  clinic.setRight('assistant', 'patients.edit', null);
  // The browser reports that the bytes were refused, too.
  expect(clinic.faults.splice(0).filter((fault) => !fault.includes('403'))).toEqual([]);
});

it('takes a right away from an open screen, gives it back, and shuts out a member who was disabled', async () => {
  await huda.goto('/patients');
  const add = huda.getByRole('button', { name: 'إضافة مريض' });
  expect(await add.isEnabled()).toBe(true);

  clinic.setRight('assistant', 'patients.add', 'deny');
  await expect.poll(() => add.isDisabled()).toBe(true);
  // `force` skips Playwright's checks on whether the element can be acted on; here just the
  // pointer's position matters, to bring up the explanation.
  await add.hover({ force: true });
  await huda.getByRole('tooltip').getByText('ليس لديك صلاحية لتنفيذ هذا الإجراء').waitFor();

  clinic.setRight('assistant', 'patients.view', 'deny');
  await huda.getByRole('heading', { name: 'ليس لديك صلاحية' }).waitFor();

  // Both have to go back: without the right to view, the page that holds the button isn't shown at
  // all.
  clinic.setRight('assistant', 'patients.add', null);
  clinic.setRight('assistant', 'patients.view', null);
  await expect.poll(() => add.isEnabled()).toBe(true);

  const { services } = clinic.server;
  const membership = clinic.memberOf('assistant');
  // The whole row is passed on with one field changed, as for the treatment above.
  const disabled = { ...membership, disabled_at: new Date().toISOString() };
  services.store.transaction(() =>
    applyChange(services, null, { table: 'user_organization_associations', id: membership.id, row: disabled }),
  );
  await huda.getByText('لا توجد عيادة').waitFor();
  expect(clinic.faults).toEqual([]);
});
