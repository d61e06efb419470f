import { afterAll, expect, it } from 'vitest';
import { openTestDatabase } from '../../../../test/openTestDatabase';
import { createBuildInsightsQuery } from './createBuildInsightsQuery';

const { db, insert, powersync } = await openTestDatabase();
afterAll(() => powersync.close());

it('adds up a period', async () => {
  const day = '2025-05-14T09:00:00.000Z';
  await insert('patient_profiles', { id: 'layan', organization_id: 'clinic', first_name: 'ليان' });
  await insert('treatments', {
    id: 'crown',
    patient_profile_id: 'layan',
    amount: 500,
    currency: 'USD',
    starts_at: day,
  });
  await insert('user_organization_associations', { id: 'rana', organization_id: 'clinic', roles: '["doctor"]' });
  const row = { organization_id: 'clinic', paid_at: day, currency: 'USD' };
  await insert(
    'transactions',
    {
      ...row,
      id: '1',
      kind: 'paid_by_patient_to_organization',
      amount: 300,
      treatment_id: 'crown',
      patient_profile_id: 'layan',
    },
    {
      ...row,
      id: '2',
      kind: 'paid_by_organization_as_expense',
      amount: 50,
      treatment_id: 'crown',
      lab_work_item_id: 'x',
    },
    {
      ...row,
      id: '3',
      kind: 'paid_by_organization_to_organization_member',
      amount: 100,
      treatment_id: 'crown',
      payee_organization_association_id: 'rana',
    },
    { ...row, id: '4', kind: 'paid_by_organization_as_expense', amount: 40 },
  );
  const build = createBuildInsightsQuery('clinic', 'USD', new Date('2025-05-01'), new Date('2025-06-01'));
  const [money] = await build(db).execute();
  const rows = Object.fromEntries(Object.entries(money ?? {}).map(([name, text]) => [name, JSON.parse(text)]));
  expect(rows.kpi[0].total_org_profit).toBe(110);
});
