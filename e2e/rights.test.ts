import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { applyChange } from '../apps/server/src/sync/applyChange.ts';
import { type Clinic, type Member, openClinic } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** What changes during a device's first download arrives after it. */
const patiently = { timeout: 30_000 };

const memberOf = (name: Member) => {
  const { accounts, rows } = clinic.server.services;
  const account = accounts.findAccount({ email: `${name}@demo.quorvelane.test` });
  const membership = rows.find('user_organization_associations', { user_id: account?.id ?? '' })[0];
  if (!membership) throw new Error(`The ${name} works nowhere`);
  return membership;
};

it("takes colleagues' prices off a device whose user may see them no more", async () => {
  const { services } = clinic.server;
  const { id: doctorId, user_id, organization_id } = memberOf('doctor');
  const treatment = services.rows
    .find('treatments', {})
    .find(({ assigned_organization_member_id: id }) => id && id !== doctorId);
  if (!treatment) throw new Error('Nobody else treats');
  const priced = { ...treatment, amount: 31415926, assigned_organization_member_profit_share: 0.27182 };
  const right = { user_id, organization_id, on: 'non_own_treatments', action: 'read_extra' };
  const override = randomUUID();
  const judge = (effect: 'allow' | 'deny') =>
    services.store.transaction(() =>
      applyChange(services, null, { table: 'permission_overrides', id: override, row: { ...right, effect } }),
    );
  services.store.transaction(() => applyChange(services, null, { table: 'treatments', id: treatment.id, row: priced }));
  judge('allow');

  const system = await dataSystemOf(await clinic.signIn('doctor'));
  /** Wherever the database keeps it. */
  const findPrices = () =>
    system.evaluate(async ({ powersync }) => {
      const tables = await powersync.getAll<{ name: string }>("select name from sqlite_master where type = 'table'");
      const contents = await Promise.all(tables.map(({ name }) => powersync.getAll(`select * from "${name}"`)));
      return new Set(JSON.stringify(contents).match(/31415926|27182/g)).size;
    });
  await expect.poll(findPrices, patiently).toBe(2);
  judge('deny');
  await expect.poll(findPrices, patiently).toBe(0);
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

  const { services } = clinic.server;
  const membership = memberOf('assistant');
  const { user_id, organization_id } = membership;
  const overrides = ['add', 'view'].map((action) => ({ id: randomUUID(), on: 'patients', action }));
  const deny = ({ id, ...permission }: (typeof overrides)[number]) =>
    applyChange(services, null, {
      table: 'permission_overrides',
      id,
      row: { user_id, organization_id, ...permission, effect: 'deny' },
    });

  services.store.transaction(() => overrides.slice(0, 1).forEach(deny));
  await expect.poll(() => add.isDisabled(), patiently).toBe(true);
  await add.hover({ force: true });
  await huda.getByRole('tooltip').getByText('ليس لديك صلاحية لتنفيذ هذا الإجراء').waitFor();

  services.store.transaction(() => overrides.slice(1).forEach(deny));
  await huda.getByRole('heading', { name: 'ليس لديك صلاحية' }).waitFor();

  services.store.transaction(() => {
    for (const { id } of overrides) applyChange(services, null, { table: 'permission_overrides', id, row: null });
  });
  await expect.poll(() => add.isEnabled(), patiently).toBe(true);

  const disabled = { ...membership, disabled_at: new Date().toISOString() };
  services.store.transaction(() =>
    applyChange(services, null, { table: 'user_organization_associations', id: membership.id, row: disabled }),
  );
  await huda.getByText('لا توجد عيادة').waitFor(patiently);
  expect(clinic.faults).toEqual([]);
});
