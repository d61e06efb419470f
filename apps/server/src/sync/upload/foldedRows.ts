import type { TableName } from '@quorvelane/domain/tables';
import { perStore } from '../../store/perStore.ts';

/**
 * When two devices insert a row for the same thing, the server keeps one of them. The other device goes on using its
 * own id for a while: this table leads from there to the row that was kept.
 */
export const foldedRows = perStore(({ sqlite }) => {
  const insert = sqlite.prepare<[string, string, string]>('insert or replace into folded_rows values (?, ?, ?)');
  const select = sqlite
    .prepare<[string, string], string>('select kept_id from folded_rows where table_name = ? and id = ?')
    .pluck();
  return {
    fold: (table: TableName, id: string, keptId: string) => void insert.run(table, id, keptId),
    keptId: (table: TableName, id: string): string => select.get(table, id) ?? id,
  };
});
