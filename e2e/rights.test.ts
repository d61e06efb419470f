import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { applyChange } from '../apps/server/src/sync/applyChange.ts';
import { type Clinic, openClinic } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** What changes during a device's first download arrives after it. */
const patiently = { timeout: 30_000 };

it('takes a right away from an open screen, gives it back, and shuts out who works there no more', async () => {
  const huda = await clinic.signIn('assistant');
  const add = huda.getByRole('button', { name: 'إضافة مريض' });
  expect(await add.isEnabled()).toBe(true);

  const { services } = clinic.server;
  const account = services.accounts.findAccount({ email: 'assistant@demo.quorvelane.test' });
  const membership = services.rows.find('user_organization_associations', { user_id: account?.id ?? '' })[0];
  const { user_id, organization_id } = membership ?? {};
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

  if (!membership) throw new Error('The assistant works nowhere');
  const disabled = { ...membership, disabled_at: new Date().toISOString() };
  services.store.transaction(() =>
    applyChange(services, null, { table: 'user_organization_associations', id: membership.id, row: disabled }),
  );
  await huda.getByText('لا توجد عيادة').waitFor(patiently);
  expect(clinic.faults).toEqual([]);
});
