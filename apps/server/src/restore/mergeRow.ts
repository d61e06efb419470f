import { mergedColumns } from '@quorvelane/domain/mergedColumns';
import { mergeTexts } from '@quorvelane/domain/mergeLists';
import { describe, type TableName } from '@quorvelane/domain/tables';
import type { StoredValue } from '@quorvelane/domain/upload';
import type { AnyRow } from '../store/anyRow.ts';
import type { Store } from '../store/store.ts';
import { mergeAnswers } from '../sync/upload/mergeAnswers.ts';
import { changedColumnsOf } from './changedColumns.ts';
import { changedAt } from './deletedRows.ts';

/**
 * Columns that mean something only together: 90 dollars and 1,300,000 pounds must not become 90 pounds, and a visit that
 * two people moved must not begin at the one's time and end at the other's.
 */
const TOGETHER: readonly (readonly string[])[] = [
  ['amount', 'currency', 'preferred_display_currency'],
  ['default_amount', 'default_currency'],
  ['type', 'value'],
  ['starts_at', 'ends_at', 'start_date', 'end_date', 'is_all_day'],
  ['due_at', 'due_date', 'due_is_all_day'],
  ['status', 'canceled_at'],
  ['patient_profile_id', 'treatment_id', 'treatment_type_step_id'],
];

/** Lists and answers that two people have changed have what either of them entered. */
const mergeBoth = (column: string, later: StoredValue, earlier: StoredValue): StoredValue =>
  column === 'response_json'
    ? mergeAnswers(later, null, earlier)
    : JSON.stringify(mergeTexts({ before: [], mine: JSON.parse(String(later)), theirs: JSON.parse(String(earlier)) }));

/**
 * What a device's row changes in the stored one, column by column: what was not touched since the copy is as the device
 * has it, and of what was changed here since, the later change stays. `gap`: the last operation of the copy; `returned`:
 * the columns that the device gets; `operation`: the one by which it got them.
 */
export const mergeRow = (
  store: Store,
  table: TableName,
  stored: AnyRow,
  { returned, operation = 0, gap }: { returned: Record<string, unknown>; operation?: number; gap: number },
): Record<string, unknown> => {
  const { columns } = describe(table);
  const changedColumns = changedColumnsOf(store);
  const changeOf = changedColumns.of(table, stored);
  const returnedAt = changedAt(returned);

  /** Above 0 if the device's value is later than the stored one, and 0 if both came together. */
  const compare = (name: string): number => {
    const known = changeOf(name);
    // What is as in the copy is older, whatever its time: people change rows without a network, and send that later.
    if (known.operation <= gap) return 1;
    if (known.lostOperation && operation) return operation - known.lostOperation;
    return returnedAt === known.changedAt ? 0 : returnedAt > known.changedAt ? 1 : -1;
  };
  const compareTogether = (name: string) =>
    Math.min(
      ...(TOGETHER.find((names) => names.includes(name)) ?? [name]).filter((one) => one in columns).map(compare),
    );
  const isChangedHere = (name: string) => {
    const { operation: changedBy, lostOperation } = changeOf(name);
    return changedBy > gap && lostOperation === undefined;
  };

  const merged: Record<string, unknown> = {};
  const taken: string[] = [];
  for (const [name, value] of Object.entries(returned)) {
    const order = compareTogether(name);
    const own = stored[name] ?? null;
    if (order > 0) taken.push(name);
    if (value === own) continue;
    if (value !== null && own !== null && isChangedHere(name) && mergedColumns(table).includes(name)) {
      const [later, earlier] = order > 0 ? [value, own] : [own, value];
      merged[name] = mergeBoth(name, later as StoredValue, earlier as StoredValue);
    } else if (order > 0) merged[name] = value;
    // Who made the row never changes, and whoever sent the newer state may not have been believed.
    else if (own === null && (order === 0 || columns[name]?.guard === 'author')) merged[name] = value;
  }
  if (taken.length > 0) {
    changedColumns.noteRestored(
      table,
      { id: stored.id, before: stored, columns: taken },
      { changedAt: returnedAt, lostOperation: operation },
    );
  }
  return merged;
};
