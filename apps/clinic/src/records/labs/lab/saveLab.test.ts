/*
 * These tests run `saveLab` against a test database that is opened anew for each of them. They
 * check which names are refused as duplicates, and how phone numbers are merged when two people
 * edit the same lab.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { setArchived } from '../setArchived';
import { createBuildLabsQuery } from './createBuildLabsQuery';
import { saveLab } from './saveLab';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  database = await openTestDatabase();
});
afterEach(() => database.powersync.close());

const clinic = { organizationId: 'clinic', defaultCountry: 'SY' };
/**
 * Resolves to the lab's id, or to null if the name is taken.
 */
const save = (name: string, labId?: string, organizationId = 'clinic') =>
  saveLab(database.db, { ...clinic, organizationId, values: { name }, labId });
const listed = async () => (await createBuildLabsQuery('clinic')(database.db).execute()).map(({ name }) => name);

it('refuses the name of another lab, archived or not, but accepts a lab’s own name', async () => {
  const noor = (await save(' مخبر النور ')) ?? '';
  const closed = (await save('المغلق')) ?? '';
  await setArchived(database.db, { table: 'labs', id: closed, isArchived: true });
  // The refusals cover a new lab with a current name, a new lab with an archived one's name, and a
  // rename to that name.
  expect(await Promise.all([save('مخبر النور '), save('المغلق'), save('المغلق', noor)])).toEqual([null, null, null]);
  expect(await save('مخبر النور', noor)).toBe(noor);
  expect(await save('مخبر النور', undefined, 'other clinic')).toBeTruthy();
  // The archived lab comes last here, but first by name once it is restored below.
  expect(await listed()).toEqual(['مخبر النور', 'المغلق']);

  await setArchived(database.db, { table: 'labs', id: closed, isArchived: false });
  expect(await listed()).toEqual(['المغلق', 'مخبر النور']);
});

it('keeps phone numbers that a colleague has added or deleted since the form was opened', async () => {
  const [desk, mobile, evenings, own] = ['+963112223344', '+963944111222', '+963944333444', '+963944555666'] as const;
  const write = (phone_numbers: string[], labId?: string, openedNumbers?: string[]) =>
    saveLab(database.db, { ...clinic, values: { phone_numbers }, labId, openedNumbers });
  const labId = (await write([desk, mobile])) ?? '';
  // A colleague replaces `mobile` with `evenings`. The next save still starts from `desk` and
  // `mobile` and adds `own`, so the result is `desk`, `evenings` and `own`: `mobile` stays
  // deleted.
  await write([desk, evenings], labId, [desk, mobile]);
  await write([desk, mobile, own], labId, [desk, mobile]);
  const { phone_numbers } = await database.db.selectFrom('labs').select('phone_numbers').executeTakeFirstOrThrow();
  expect(JSON.parse(phone_numbers ?? '').toSorted()).toEqual([desk, evenings, own].toSorted());
});
