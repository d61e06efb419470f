import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestDatabase } from '../../../../../test/openTestDatabase';
import { dbHelpers } from '../../../../library/data/dbHelpers';
import { configureFts } from '../../../../library/data/search/configureFts';
import type { MemberTransactionsFilters } from '../memberPage';
import { createBuildMemberTransactionsQuery } from './memberPayouts';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
const at = (day: number) => new Date(2024, 2, day, 12).toISOString();

beforeAll(async () => {
  database = await openTestDatabase();
  const { insert } = database;
  await configureFts(database);
  await insert('treatments', {
    id: 'crown',
    patient_profile_id: 'layan',
    treatment_type_id: 'type',
    assigned_organization_member_id: 'samer',
  });
  await insert('payment_groups', { id: 'month', kind: 'member_payout', notes: 'حصة آذار' });
  const payout = {
    organization_id: 'clinic',
    kind: 'paid_by_organization_to_organization_member',
    payee_organization_association_id: 'samer',
    paid_at: at(3),
  };
  await insert(
    'transactions',
    { ...payout, id: 'advance-1' },
    { ...payout, id: 'advance-2' },
    { ...payout, id: 'month-1', payment_group_id: 'month', treatment_id: 'crown' },
    { ...payout, id: 'month-2', payment_group_id: 'month', treatment_id: 'crown' },
    { ...payout, id: 'to-rana', payee_organization_association_id: 'rana', treatment_id: 'crown' },
    { ...payout, id: 'expense', kind: 'paid_by_organization_as_expense', treatment_id: 'crown' },
  );
});
afterAll(() => database.powersync.close());

it.each<[string, Partial<MemberTransactionsFilters>, string, string]>([
  ['all of them, of one time the larger id first', {}, '', 'advance-2 advance-1 month-2 month-1'],
  ['those for a patient', { patientIds: ['layan'] }, '', 'month-2 month-1'],
  ['those for a service', { treatmentTypeIds: ['type'] }, '', 'month-2 month-1'],
  ['those whose payment has the word in its note', {}, 'اذار', 'month-2 month-1'],
])('lists a member’s payouts: %s', async (_case, filters, searchText, expected) => {
  const build = createBuildMemberTransactionsQuery({ organizationId: 'clinic', memberId: 'samer', filters });
  const rows = await build(database.db, 'sqlite3', dbHelpers, searchText).execute();
  expect(rows.map(({ id }) => id).join(' ')).toBe(expected);
});
