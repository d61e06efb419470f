import { randomUUID } from 'node:crypto';
import { describe, isTableName, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import { RefusalCode, type UploadChange, type UploadTransaction } from '@quorvelane/domain/upload';
import { makeReader } from '../../rights/makeReader.ts';
import type { Services } from '../../services.ts';
import { perTable } from '../../store/perTable.ts';
import { applyChanges, type RowChange, StillInUseError } from '../applyChange.ts';
import { isConvertedAmount } from '../otherCurrencyAmounts.ts';
import { Draft, type DraftedRow } from './draft.ts';
import { draftChange } from './draftChange.ts';
import { judgeConversion } from './judgeConversion.ts';
import { judgeRow } from './judgeRow.ts';
import { Refusal } from './Refusal.ts';
import { replaceWeeks } from './replaceWeeks.ts';
import { restatePayment } from './restatePayment.ts';
import { makeUploader } from './uploader.ts';
import { completeTransfers, judgeTransfers } from './walletTransfers.ts';

/** How many rows lie between a table's row and its clinic. */
const depth: (table: TableName) => number = perTable((table) =>
  Math.max(
    0,
    ...(describe(table).clinicBy ?? []).map((column) => {
      const parent = describe(table).columns[column]?.to as TableName | undefined;
      return parent ? 1 + depth(parent) : 0;
    }),
  ),
);

/** From the root down: a row finds its clinic when it is written, and the row that was kept for the one it names. */
const inWritingOrder = (changes: readonly UploadChange[]): UploadChange[] => {
  const place = ({ table_name }: UploadChange) => (isTableName(table_name) ? depth(table_name) : 0);
  return changes.toSorted((a, b) => place(a) - place(b));
};

/** What the server works out is passed over: the device gets the server's own again. */
const isServersAmount = (draft: Draft, { table, before, after }: DraftedRow): boolean =>
  [before, after].some((row) => row !== undefined && isConvertedAmount(draft, table, row));

const isUnchanged = ({ before, after }: DraftedRow): boolean =>
  before === after ||
  (!!before && !!after && Object.keys(after).every((name) => (before[name] ?? null) === after[name]));

/**
 * Applies the transaction whole. Returns what its sender should hear all the same: halves that were put aside alone,
 * and hours that gave way. Throws the `Refusal` that refuses it whole.
 */
export const applyTransaction = (
  services: Services,
  userId: string,
  transaction: UploadTransaction,
  { reader = makeReader(services, userId), bringsBack = false } = {},
): Refusal[] => {
  const { store, rows } = services;
  const draft = new Draft(rows, reader);
  const uploader = makeUploader(rows, userId, bringsBack);
  const putAside = inWritingOrder(transaction.changes).flatMap((change) => draftChange(store, draft, uploader, change));
  // Rows that are brought back come one by one.
  const replaced = bringsBack ? [] : replaceWeeks(rows, draft, uploader, transaction.changes);
  if (!bringsBack) completeTransfers(draft);

  const changes: RowChange[] = [];
  for (const drafted of draft.drafted) {
    const { table, id, change, unseen, isAddedAgain } = drafted;
    const isNews = !isUnchanged(drafted);
    // What changes nothing is judged all the same where the answer would tell what the sender's devices don't get.
    if (!isNews && id === change.id && unseen.size === 0 && !isAddedAgain) continue;
    const row = judgeRow(draft, uploader, drafted);
    if (!isNews || isServersAmount(draft, drafted)) continue;
    const written = { table, id, row: (row as StoredRow<TableName>) ?? null, clientChangeId: change.client_change_id };
    changes.push(...restatePayment(rows, draft, written));
  }
  // Only now: to those who may not change the payments, it would tell of their amounts.
  if (!bringsBack) {
    judgeConversion(draft);
    judgeTransfers(draft);
  }

  const transactionId = transaction.id === null ? null : String(transaction.id);
  try {
    applyChanges(services, { userId, transactionId, batchId: randomUUID() }, changes);
  } catch (error) {
    if (!(error instanceof StillInUseError)) throw error;
    const { table, id } = error.row;
    // What is in use may only have gone along with the row that was deleted.
    const change =
      draft.get(table, id)?.change ?? transaction.changes.findLast(({ operation }) => operation === 'delete');
    if (!change) throw error;
    throw new Refusal(RefusalCode.DoesNotFit, 'أُضيف ما يرتبط بهذا السجل في هذه الأثناء.', change);
  }
  return [...putAside, ...replaced];
};
