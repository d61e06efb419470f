import { afterAll, beforeAll, expect, it } from 'vitest';
import { applyChange } from '../apps/server/src/sync/applyChange.ts';
import { type Clinic, openClinic } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { findInDatabase } from './support/findInDatabase.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it("takes colleagues' prices off a device whose user may see them no more", async () => {
  const { services } = clinic.server;
  const { id: doctorId } = clinic.memberOf('doctor');
  const treatment = services.rows
    .find('treatments', {})
    .find(({ assigned_organization_member_id: id }) => id && id !== doctorId);
  if (!treatment) throw new Error('Nobody else treats');
  const priced = { ...treatment, amount: 31415926, assigned_organization_member_profit_share: 0.2718281828 };
  services.store.transaction(() => applyChange(services, null, { table: 'treatments', id: treatment.id, row: priced }));
  clinic.setRight('doctor', 'non_own_treatments.read_extra', 'allow');

  const system = await dataSystemOf(await clinic.signIn('doctor'));
  const prices = ['31415926', '2718281828'];
  const findPrices = () => findInDatabase(system, prices);
  await expect.poll(findPrices).toEqual(prices);
  clinic.setRight('doctor', 'non_own_treatments.read_extra', 'deny');
  await expect.poll(findPrices).toEqual([]);
  const stored = await system.evaluate(
    ({ powersync }, id) => powersync.getAll('select amount from treatments where id = ?', [id]),
    treatment.id,
  );
  expect(stored).toEqual([{ amount: null }]);
});

it('takes a right away from an open screen, gives it back, and shuts out who works there no more', async () => {
  const huda = await clinic.signIn('assistant');
  const add = huda.getByRole('button', { name: 'إضافة مريض' });
  expect(await add.isEnabled()).toBe(true);

  clinic.setRight('assistant', 'patients.add', 'deny');
  await expect.poll(() => add.isDisabled()).toBe(true);
  await add.hover({ force: true });
  await huda.getByRole('tooltip').getByText('ليس لديك صلاحية لتنفيذ هذا الإجراء').waitFor();

  clinic.setRight('assistant', 'patients.view', 'deny');
  await huda.getByRole('heading', { name: 'ليس لديك صلاحية' }).waitFor();

  clinic.setRight('assistant', 'patients.add', null);
  clinic.setRight('assistant', 'patients.view', null);
  await expect.poll(() => add.isEnabled()).toBe(true);

  const { services } = clinic.server;
  const membership = clinic.memberOf('assistant');
  const disabled = { ...membership, disabled_at: new Date().toISOString() };
  services.store.transaction(() =>
    applyChange(services, null, { table: 'user_organization_associations', id: membership.id, row: disabled }),
  );
  await huda.getByText('لا توجد عيادة').waitFor();
  expect(clinic.faults).toEqual([]);
});
