/*
 * Saves chairs through `saveCatalogueRow` into a database opened before each test and closed after
 * it, then reads the table back to compare whole rows.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { generateStableHexColor } from '#/utils/labelColorUtils';
import { openTestDatabase } from '#test/openTestDatabase';
import { saveCatalogueRow } from './saveCatalogueRow';

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
let powersync: Awaited<ReturnType<typeof openTestDatabase>>['powersync'];
beforeEach(async () => {
  ({ db, powersync } = await openTestDatabase());
});
afterEach(() => powersync.close());

it('gives new rows without a colour one of their own, but not changed rows', async () => {
  const save = (editId: string | null, name: string) =>
    saveCatalogueRow(db, 'chairs', { organizationId: 'clinic', editId, name, hex_color: '' });
  const id = await save(null, 'كرسي النافذة');
  const read = () => db.selectFrom('chairs').select(['id', 'name', 'hex_color', 'organization_id']).execute();
  const chair = { id, organization_id: 'clinic' };
  expect(await read()).toEqual([{ ...chair, name: 'كرسي النافذة', hex_color: generateStableHexColor(id) }]);
  expect(await save(id, 'كرسي الأشعة')).toBe(id);
  // An update that matches no row adds none and still returns the id it was given, so the table
  // must hold one chair afterwards.
  expect(await save('gone', 'كرسي القبو')).toBe('gone');
  // The empty colour is stored as null on a change, which also clears the colour generated when
  // the row was added.
  expect(await read()).toEqual([{ ...chair, name: 'كرسي الأشعة', hex_color: null }]);
});
