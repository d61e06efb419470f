/*
 * Checks how names of default wallets are stored and read back, using test databases for the
 * writes and plain rows for the choice among several names.
 */
import { expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildDefaultWalletNamesQuery, defaultWalletNamesOf, saveDefaultWalletName } from './defaultWalletNames';

const open = async () => {
  const { db, powersync } = await openTestDatabase();
  const read = () => createBuildDefaultWalletNamesQuery('clinic')(db).execute();
  // `day` sets `updated_at`, by which the query sorts. It fills one digit of the date, so it must
  // stay between 1 and 9.
  const save = (currency: string, name: string, day = 1) =>
    saveDefaultWalletName(db, { organizationId: 'clinic', currency, name, nowIso: `2026-12-0${day}T00:00:00.000Z` });
  return { db, powersync, read, save };
};

it('stores the name of a currency’s wallet under one id on all devices', async () => {
  // Two separate databases stand for two devices that have not exchanged any rows.
  const [one, other] = [await open(), await open()];
  await one.save('USD', ' صندوق الدولار ');
  await other.save('USD', 'الخزنة');
  expect(await one.read()).toEqual([{ id: expect.any(String), currency: 'USD', name: 'صندوق الدولار' }]);
  expect((await other.read())[0]?.id).toBe((await one.read())[0]?.id);
  await Promise.all([one.powersync.close(), other.powersync.close()]);
});

it('renames every row of the currency, and forgets an emptied name', async () => {
  const { db, powersync, read, save } = await open();
  await save('USD', 'صندوق الدولار');
  // A row that another version made under an id of its own.
  const foreign = { id: 'foreign', organization_id: 'clinic', currency: 'USD', name: 'قديم', updated_at: '2026' };
  await db.insertInto('default_wallet_names').values(foreign).execute();
  await save('EUR', 'صندوق اليورو', 2);
  // Both USD rows must take the new name, the foreign one included.
  await save('USD', 'الدرج', 3);
  expect(defaultWalletNamesOf(await read())).toEqual({ USD: 'الدرج', EUR: 'صندوق اليورو' });
  // Both USD rows must go: if only one were deleted, the other would still supply a name.
  await save('USD', '   ');
  expect(defaultWalletNamesOf(await read())).toEqual({ EUR: 'صندوق اليورو' });
  await powersync.close();
});

it('takes the newest name that is not blank', () => {
  const rows = [
    { currency: 'USD', name: ' ' },
    { currency: null, name: 'بلا عملة' },
    { currency: 'USD', name: ' الدرج ' },
    { currency: 'USD', name: 'قديم' },
  ];
  // The blank name and the row without a currency are passed over, the next USD name is trimmed
  // and wins, and the older one after it is ignored.
  expect(defaultWalletNamesOf(rows)).toEqual({ USD: 'الدرج' });
});
