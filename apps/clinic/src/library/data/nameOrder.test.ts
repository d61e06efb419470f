/*
 * Saves chairs whose names hold Latin or Arabic digits, and checks the order `nameOrder` gives
 * them.
 */
import { expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { nameOrder } from './nameOrder';

it('orders names by the number in them', async () => {
  const { db, insert, powersync } = await openTestDatabase();
  const sorted = ['1', '٢', '10', 'أشعة', 'الكرسي', 'الكرسي 1', 'الكرسي ٢ يمين', 'الكرسي 10', 'Room 9', 'Room 11'];
  const names = [...sorted].reverse();
  await insert('chairs', ...names.map((name) => ({ id: name, name })), { id: 'unnamed' });
  const rows = await db.selectFrom('chairs').select('name').orderBy(nameOrder('chairs.name')).execute();
  // Null comes before text in SQLite, and Latin letters before Arabic ones, so the rooms stand
  // before the five Arabic names.
  expect(rows.map(({ name }) => name)).toEqual([null, '1', '٢', '10', 'Room 9', 'Room 11', ...sorted.slice(3, 8)]);
  await powersync.close();
});
