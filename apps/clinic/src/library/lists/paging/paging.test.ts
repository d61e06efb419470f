import { randomUUID } from 'node:crypto';
import { sql } from 'kysely';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { dbHelpers } from '#/library/data/dbHelpers';
import { configureFts } from '#/library/data/search/configureFts';
import { fetchAllPaginatedSearchTableRows } from '#/library/export/fetchAllRows';
import { openTestDatabase } from '#test/openTestDatabase';
import { createPageReader } from './createPageReader';
import type { BuildListQuery } from './ListQuery';
import { loadDatabaseListPage } from './loadDatabaseListPage';
import { loadSearchTablePage } from './loadSearchTablePage';
import { keyAfter, keyBefore, keyBetween, keyForFirstItem, keysBetween } from './orderKeys';
import { searchTermsOf } from './whereFound';

const open = async () => ({ ...(await openTestDatabase()), dialect: 'sqlite3' as const, dbHelpers });
let system: Awaited<ReturnType<typeof open>>;
beforeEach(async () => {
  system = await open();
  await configureFts(system);
});
afterEach(() => system.powersync.close());

type Patient = { id: string; first_name: string | null };

const patientsOf =
  (clinic: string): BuildListQuery<Patient> =>
  (db) =>
    db
      .selectFrom('patient_profiles')
      .select(['id', 'first_name'])
      .where('organization_id', '=', clinic)
      .orderBy('org_local_id');

const addPatients = (clinic: string, name: string, count: number, phone?: string) =>
  system.powersync.writeTransaction(async (tx) => {
    for (let index = 0; index < count; index += 1) {
      const id = randomUUID();
      await tx.execute(
        'INSERT INTO patient_profiles (id, organization_id, first_name, org_local_id) VALUES (?, ?, ?, ?)',
        [id, clinic, name, String(index).padStart(5, '0')],
      );
      if (phone) {
        await tx.execute('INSERT INTO patient_phone_numbers (id, patient_profile_id, value) VALUES (uuid(), ?, ?)', [
          id,
          phone,
        ]);
      }
    }
  });

const search = (typed: string, clinic: string, cursor = 0, pageSize = 70) =>
  loadSearchTablePage(
    system,
    {
      table: 'patient_profiles',
      terms: searchTermsOf(typed, 'SY'),
      buildQuery: patientsOf(clinic),
      withFilteredCount: true,
    },
    { cursor, pageSize },
  );

describe('a searched table', () => {
  it('finds the patients of a clinic behind all namesakes of another', async () => {
    await addPatients('a', 'محمد', 100);
    await addPatients('b', 'محمّد', 3);
    const page = await search('محمد', 'b');
    expect(page.items).toHaveLength(3);
    expect(page.meta?.filteredCount).toBe(3);
    expect(Object.values(page.meta?.highlights ?? {})).toEqual(
      Array(3).fill(expect.objectContaining({ first_name: '\ue000محمّد\ue001' })),
    );
  });

  it.each([
    ['0944 123', 1],
    ['+963944', 1],
    ['د. سامر', 1],
    [' ', 1],
    ['+', 1],
    ['أحمد', 0],
  ])('takes "%s" as people mean it', async (typed, count) => {
    await addPatients('a', 'د سامر', 1, '+963944123456');
    expect((await search(typed, 'a')).items).toHaveLength(count);
    const all = await fetchAllPaginatedSearchTableRows({
      ...system,
      table: 'patient_profiles',
      country: 'SY',
      filterText: typed,
      buildQuery: patientsOf('a'),
    });
    expect(all).toHaveLength(count);
  });

  it.each(['د. سامر', 'أبو-علي', 'سمر (ابنة علي)', 'عبدالله', 'نور الدين', 'مُحَمّد ٤٧', 'A-1047'])(
    'finds "%s" under that very name or number, and however it is spelled',
    async (typed) => {
      for (const name of ['د. سامر', 'ابوعلي', 'سمر (ابنة علي)', 'عبد الله', 'نورالدّين', 'محمد 47']) {
        await addPatients('a', name, 1);
      }
      await system.powersync.execute("UPDATE patient_profiles SET org_local_id = 'A-1047' WHERE first_name = 'ابوعلي'");
      expect((await search(typed, 'a')).items).toHaveLength(1);
    },
  );

  describe('with what is just as it was typed on top', () => {
    const people = [
      { id: 'first', org_local_id: '5', first_name: 'سامر', last_name: 'العلي' },
      { id: 'part', org_local_id: '15007', first_name: 'محمد أحمد', last_name: 'الحلبي' },
      { id: 'exact', org_local_id: '1500', first_name: 'محمّد', last_name: 'أحمد' },
      { id: 'phone', org_local_id: 'A1', first_name: 'هدى', last_name: null },
      { id: 'zeros', org_local_id: '0005', first_name: 'رامي', last_name: null },
      { id: 'longer', org_local_id: '62012', first_name: 'ريم', last_name: null },
      { id: 'paper', org_local_id: '0620', first_name: 'زيد', last_name: null },
    ];
    beforeEach(async () => {
      const rows = people.map((person, index) => ({ ...person, updated_at: `${9 - index}`, organization_id: 'a' }));
      await system.insert('patient_profiles', ...rows);
      await system.insert(
        'patient_phone_numbers',
        { id: 'n1', patient_profile_id: 'part', value: '+9639441234567' },
        { id: 'n2', patient_profile_id: 'phone', value: '+963944123456' },
        { id: 'n3', patient_profile_id: 'first', value: '+963571500000' },
      );
    });
    const page = (typed: string, cursor = 0, pageSize = 70) =>
      loadSearchTablePage(
        system,
        {
          table: 'patient_profiles',
          terms: searchTermsOf(typed, 'SY'),
          buildQuery: (db) =>
            db
              .selectFrom('patient_profiles')
              .select('id')
              .where('organization_id', '=', 'a')
              .orderBy('updated_at', 'desc'),
          withFilteredCount: true,
        },
        { cursor, pageSize },
      );
    const idsOf = ({ items }: { items: { id: string }[] }) => items.map(({ id }) => id).join(' ');

    it.each([
      ['1500', 'exact part'],
      [' ١٥٠٠ ', 'exact part'],
      ['5', 'first zeros'],
      ['٥', 'first zeros'],
      ['620', 'paper longer'],
      ['a1', 'phone'],
      ['سامر 5', 'first'],
      ['سامر 6', ''],
      ['57', ''],
      ['محمد احمد', 'exact part'],
      ['0944123456', 'phone part'],
      ['٠٩٤٤ ١٢٣ ٤٥٦', 'phone part'],
      ['944123456', 'phone part'],
      ['+963 944 123 456', 'phone part'],
      ['00963944123456', 'phone part'],
    ])('finds by "%s": %s', async (typed, expected) => {
      const found = await page(typed);
      expect(idsOf(found)).toBe(expected);
      expect(found.meta?.filteredCount).toBe(found.items.length);
    });

    it.each([
      ['إلياس', 'الياس خوري، إلياس حداد'],
      ['الياس', 'الياس خوري، إلياس حداد، ياسر عيد'],
      ['ياس', 'ياسر عيد، الياس خوري، إلياس حداد'],
      ['إلياس عبد الله', ''],
      ['ألماني', 'رنا الألماني'],
      ['الألماني', 'رنا الألماني'],
      ['حداد', 'إلياس حداد، هبة الحداد'],
    ])('finds by the name "%s", with the article and without: %s', async (typed, expected) => {
      const names = ['هبة الحداد', 'ياسر عيد', 'الياس خوري', 'إلياس حداد', 'رنا الألماني', 'ياسر عبدالله'];
      const rows = names.map((name, index) => {
        const [first_name = '', last_name = ''] = name.split(' ');
        return { id: name, first_name, last_name, updated_at: `${9 - index}`, organization_id: 'a' };
      });
      await system.insert('patient_profiles', ...rows.slice(0, typed.includes(' ') ? 6 : 5));
      const found = await page(typed);
      expect(found.items.map(({ id }) => id).join('، ')).toBe(expected);
      const onePerPage = [await page(typed, 0, 1), await page(typed, 1, 1), await page(typed, 2, 1)];
      expect(onePerPage.flatMap(({ items }) => items)).toEqual(found.items);
    });

    it('on the first page only, and marks a short file number', async () => {
      const pages = [await page('1500', 0, 1), await page('1500', 1, 1), await page('1500', 2, 1)];
      expect(pages.map(idsOf)).toEqual(['exact', 'part', '']);
      expect((await page('5')).meta?.highlights.first).toMatchObject({ org_local_id: '\ue0005\ue001' });
    });
  });

  it('goes on exactly as long as pages are full', async () => {
    await addPatients('a', 'رنا', 140);
    const count = (await search('', 'a')).meta?.filteredCount;
    expect(typeof count === 'function' && (await count())).toBe(140);
    const second = await search('', 'a', 70);
    expect(second.nextCursor).toBe(140);
    const third = await search('', 'a', 140);
    expect(third.items).toEqual([]);
    expect(third.nextCursor).toBeUndefined();
  });
});

describe('a list for pickers', () => {
  const load = (mode: { autoFilter?: boolean; skipCount?: boolean }, pageSize = 2) =>
    loadDatabaseListPage(
      system,
      {
        ...mode,
        buildQuery: (db, _dialect, _helpers, typed) =>
          db
            .selectFrom('patient_profiles')
            .select('id as key')
            .where(sql<boolean>`first_name LIKE ${`${typed}%`}`),
        getTextValueWithExtraPropsForItem: async ({ key }: { key: string }) => ({ textValue: `#${key}` }),
      },
      'ر',
      { cursor: 0, pageSize },
    );

  it.each([
    [{ autoFilter: true }, { count: 3, hasMore: false }],
    [{ skipCount: true }, { count: 2, hasMore: true }],
    [{}, { count: 2, hasMore: true }],
  ])('reads what %o asks for', async (mode, { count, hasMore }) => {
    await addPatients('a', 'رنا', 3);
    await addPatients('a', 'سعاد', 2);
    const { items, nextCursor } = await load(mode);
    expect(items).toHaveLength(count);
    expect(items[0]?.textValue).toBe(`#${items[0]?.key}`);
    expect(nextCursor !== undefined).toBe(hasMore);
  });
});

it('reads a list anew in blocks, and ends where it has become shorter', async () => {
  const rows = Array.from({ length: 25 }, (_, index) => index);
  const load = vi.fn(async ({ cursor, pageSize }: { cursor: number; pageSize: number }) => {
    const items = rows.slice(cursor, cursor + pageSize);
    return { items, nextCursor: items.length === pageSize ? cursor + pageSize : undefined };
  });
  const read = createPageReader(load, 2);
  const known = Array.from({ length: 15 }, (_, index) => index * 2);
  const pages = [];
  for (const cursor of known) {
    const page = await read(cursor, known);
    pages.push(page.items);
    if (page.nextCursor === undefined) break;
  }
  expect(pages.flat()).toEqual(rows);
  expect(load.mock.calls.map(([{ cursor, pageSize }]) => [cursor, pageSize])).toEqual([
    [0, 20],
    [20, 10],
  ]);
});

it('always finds a place between two rows, in the order of the database', async () => {
  const first = keyForFirstItem();
  const keys = [keyBefore(first), first, keyBetween(first, keyAfter(first)), keyAfter(first)];
  for (let round = 0; round < 50; round += 1) keys.splice(2, 0, keyBetween(keys[1], keys[2]));
  const { rows } = await sql<{
    value: string;
  }>`SELECT value FROM json_each(${JSON.stringify(keys.toReversed())}) ORDER BY value`.execute(system.db);
  expect(rows.map(({ value }) => value)).toEqual(keys);
  expect(new Set(keys).size).toBe(keys.length);
  // Two devices gave two rows the same place.
  expect(keysBetween(first, first, 2).every((key) => key > first)).toBe(true);
});
