import { randomUUID } from 'node:crypto';
import { perStore } from '../store/perStore.ts';

/**
 * Notes every start of the server, with the last operation before it. When the database is restored from a backup,
 * devices still know what came after it. The server notices that because they name a start that it has never heard of,
 * or operations that it no longer has.
 */
export const serverStarts = perStore(({ sqlite }) => {
  const current = randomUUID();
  sqlite
    .prepare(
      `insert into server_starts (id, operation)
       select ?, coalesce((select seq from sqlite_sequence where name = 'sync_operations'), 0)`,
    )
    .run(current);
  const findNumber = sqlite.prepare<[string], number>('select number from server_starts where id = ?').pluck();
  const findEnd = sqlite
    .prepare<[number], number>('select operation from server_starts where number > ? order by number limit 1')
    .pluck();

  return {
    current,
    /**
     * The last operation that a device has in common with the server; null when the server lacks nothing of what the
     * device has. `known`: the starts that the device has met, the last one first.
     */
    findGap: (known: readonly string[], lastOperation: number): number | null => {
      const numbers = known.map((id) => findNumber.get(id));
      const common = numbers.find((number) => number !== undefined);
      const end = (common === undefined ? 0 : findEnd.get(common)) ?? lastOperation;
      return common !== numbers[0] || end < lastOperation ? end : null;
    },
  };
});
