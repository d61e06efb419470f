/*
 * Runs the two queries for members' hours on a test database in which one doctor belongs to two
 * clinics. Between them they must split her hours without overlap: those of her membership here,
 * and all others.
 */
import { expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { externalCommitmentsQuery, inOrgMemberSchedulesQuery } from './workScheduleQueries';

it("separates a doctor's hours in this clinic from those elsewhere, even in a clinic that the device doesn't know", async () => {
  const { db, powersync } = await openTestDatabase();
  const hours = (id: string, organization_association_id: string | null, starts_at: string, user_id = 'lina') => ({
    ...{ id, organization_association_id, user_id, day_of_week: 'monday', starts_at },
    ends_at: '17:00:00',
  });
  await db
    .insertInto('user_organization_associations')
    .values([
      { id: 'lina here', organization_id: 'here', user_id: 'lina' },
      { id: 'lina there', organization_id: 'there', user_id: 'lina' },
    ] as never)
    .execute();
  await db
    .insertInto('member_work_schedules')
    .values([
      hours('1', 'lina here', '09:00:00'),
      hours('2', 'lina there', '10:00:00'),
      hours('3', 'of a clinic unknown here', '11:00:00'),
      hours('4', null, '12:00:00'),
      hours('5', null, '13:00:00', 'sami'),
    ] as never)
    .execute();

  const here = await inOrgMemberSchedulesQuery('here')(db).execute();
  // The inner join drops rows 3 and 4, which match no known membership.
  expect(here).toMatchObject([{ id: '1', member_id: 'lina here', starts_at: '09:00:00', ends_at: '17:00:00' }]);
  const elsewhere = await externalCommitmentsQuery('lina', 'here')(db).execute();
  // Row 2 belongs to another clinic. Rows 3 and 4 find no membership, so the left join leaves
  // their clinic null, which counts as elsewhere. Row 5 is another user's. The query sets no
  // order, hence the sort.
  expect(elsewhere.map(({ starts_at }) => starts_at).sort()).toEqual(['10:00:00', '11:00:00', '12:00:00']);
  await powersync.close();
});
