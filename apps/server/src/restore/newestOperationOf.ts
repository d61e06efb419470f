import { perStore } from '../store/perStore.ts';

/** The operation by which devices got the row as it is; later than any other if none gets it. */
export const newestOperationOf = perStore(({ sqlite }) => {
  const select = sqlite
    .prepare<[string, string], number | null>(
      'select max(id) from sync_operations where table_name = ? and row_id = ? and is_living = 1',
    )
    .pluck();
  return (table: string, id: string): number => select.get(table, id) ?? Number.POSITIVE_INFINITY;
});
