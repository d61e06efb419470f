import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { resolveRights } from '../rights/resolveRights.ts';
import type { Services } from '../services.ts';

export type Actor = {
  userId: string;
  memberId?: string;
  transactionId?: string | null;
  clientChangeId?: number | null;
  batchId: string;
};

export type RowChange = {
  table: TableName;
  id: string;
  /** The whole row, or null when it is deleted. */
  row: Partial<StoredRow<TableName>> | null;
};

/** Writes one checked change with all that follows from it. Without an actor it leaves no trace in the history. */
export const applyChange = (
  { rows }: Pick<Services, 'store' | 'rows'>,
  _actor: Actor | null,
  { table, id, row }: RowChange,
): void => {
  const before = rows.read(table, id) as Record<string, unknown> | undefined;
  if (row) rows.write(table, { ...row, id });
  else rows.remove(table, id);

  if (table === 'user_organization_associations' || table === 'permission_overrides') {
    for (const { user_id, organization_id } of [before, row as Record<string, unknown> | null].filter((it) => !!it)) {
      if (user_id && organization_id) resolveRights(rows, user_id as string, organization_id as string);
    }
  }
};
