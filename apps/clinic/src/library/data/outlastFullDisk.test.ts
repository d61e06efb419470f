/*
 * Plays a full disk on a test database in two ways: one save loses its transaction at the commit,
 * the other within its insert. The id of the saved row chooses the failure. After the first kind
 * later saves must work, after the second they must be refused.
 */
import { expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { outlastFullDisk } from './outlastFullDisk';

const FULL = 'database or disk is full';

const openFullDisk = async () => {
  const { db, powersync } = await openTestDatabase();
  const { database } = powersync;
  const writeTransaction = database.writeTransaction.bind(database);
  database.writeTransaction = (work, options) =>
    writeTransaction((tx) => {
      const commit = tx.commit.bind(tx);
      tx.commit = async () => {
        if (await tx.getOptional("SELECT id FROM labs WHERE id = 'fails at its end'")) {
          // Ends the transaction as SQLite does on a full disk, so that the rollback that follows
          // the error finds none.
          await tx.execute('ROLLBACK');
          throw new Error(FULL);
        }
        return commit();
      };
      return work(tx);
    }, options);
  // The trigger undoes the transaction before `commit` is called, which is how `outlastFullDisk`
  // tells this failure from the other.
  await powersync.execute(`CREATE TRIGGER fill_disk BEFORE INSERT ON ps_data__labs WHEN NEW.id = 'fails before'
    BEGIN SELECT raise(ROLLBACK, '${FULL}'); END`);
  // Wrapped last, so that its `commit` runs around the failing one above.
  outlastFullDisk(database);
  const save = (id: string) => db.transaction().execute((tx) => tx.insertInto('labs').values({ id }).execute());
  return { powersync, save };
};

it('says why a save failed for lack of room, and saves the next one', async () => {
  const { powersync, save } = await openFullDisk();
  await expect(save('fails at its end')).rejects.toThrow(FULL);
  await save('little');
  expect(await powersync.getAll('SELECT id FROM labs')).toEqual([{ id: 'little' }]);
  await powersync.close();
});

it('never says that something is saved once the engine no longer stores it', async () => {
  const { powersync, save } = await openFullDisk();
  await expect(save('fails before')).rejects.toThrow(FULL);
  await expect(save('little')).rejects.toThrow(/فتح التطبيق من جديد/);
  await expect(powersync.execute("INSERT INTO labs (id) VALUES ('alone')")).rejects.toThrow(/فتح التطبيق من جديد/);
  expect(await powersync.getAll('SELECT id FROM labs')).toEqual([]);
  await powersync.close();
});
