import { randomUUID } from 'node:crypto';
import { describe, isTableName, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import { RefusalCode, type UploadChange, type UploadTransaction } from '@quorvelane/domain/upload';
import { isUploadProgress } from '../../objects/isUploadProgress.ts';
import { makeReader, type Reader } from '../../rights/makeReader.ts';
import type { Services } from '../../services.ts';
import type { AnyRow } from '../../store/anyRow.ts';
import { perTable } from '../../store/perTable.ts';
import { applyChanges, type RowChange, StillInUseError } from '../applyChange.ts';
import { makeConverter } from '../makeConverter.ts';
import { isConvertedAmount } from '../otherCurrencyAmounts.ts';
import { Draft, type DraftedRow } from './draft.ts';
import { draftChange } from './draftChange.ts';
import { fillInShares } from './fillInShares.ts';
import { judgeConversion } from './judgeConversion.ts';
import { judgeRow } from './judgeRow.ts';
import { keepCorrectedMoney } from './keepCorrectedMoney.ts';
import { mergeTemplates } from './mergeTemplates.ts';
import { nameTemplates } from './nameTemplates.ts';
import { Refusal } from './Refusal.ts';
import { replaceWeeks } from './replaceWeeks.ts';
import { restatePayment } from './restatePayment.ts';
import { judgeSpending } from './spentCredit.ts';
import { makeUploader } from './uploader.ts';
import { completeTransfers, judgeTransfers } from './walletTransfers.ts';

/*
 * Whatever a device writes in one local transaction arrives here as one transaction, and is applied atomically: half a
 * payment would be worse than none. What is too large for that comes in parts (see `inParts`). There are three steps:
 * 1. `draftChange` brings every change into a `Draft`, in memory. Nothing is written yet, so the order of the changes
 *    does not matter: a row may refer to another that is added later in the same transaction.
 * 2. `judgeRow` checks what becomes of each row in the end: permissions, references, money. One row that does not pass
 *    throws a `Refusal`, which refuses the whole transaction.
 * 3. `applyChanges` writes the rows, with their history and all that follows from them.
 */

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

/** Parents first: their children need them to find their clinic, and the id under which the parent was kept. */
const inWritingOrder = (changes: readonly UploadChange[]): UploadChange[] => {
  const place = ({ table_name }: UploadChange) => (isTableName(table_name) ? depth(table_name) : 0);
  return changes.toSorted((a, b) => place(a) - place(b));
};

/** Amounts in other currencies are the server's own: what a device sends of them is ignored, and overwritten there. */
const isServersAmount = (draft: Draft, { table, before, after }: DraftedRow): boolean =>
  [before, after].some((row) => row !== undefined && isConvertedAmount(draft, table, row));

const isUnchanged = ({ before, after }: DraftedRow): boolean =>
  before === after ||
  (!!before && !!after && Object.keys(after).every((name) => (before[name] ?? null) === after[name]));

type Options = {
  reader?: Reader;
  restores?: boolean;
  isRepeated?: boolean;
  /** Changes with the same id are one entry in the clinic's history. */
  batchId?: string;
};

/** The first two steps: drafts the changes and judges the rows. */
const judge = (
  services: Services,
  userId: string,
  transaction: UploadTransaction,
  reader: Reader,
  { restores, isRepeated }: { restores: boolean; isRepeated: boolean },
) => {
  const { store, rows } = services;
  const draft = new Draft(rows, reader);
  const uploader = makeUploader(services, userId, restores);
  const putAside = inWritingOrder(transaction.changes).flatMap((change) => draftChange(store, draft, uploader, change));
  // What is restored comes one by one: the deletion of a former week must not take the one that replaced it.
  const replaced = isRepeated ? [] : replaceWeeks(rows, draft, uploader, transaction.changes);
  if (!restores) {
    completeTransfers(draft);
    keepCorrectedMoney(draft);
    replaced.push(...mergeTemplates(draft, uploader));
    nameTemplates(draft, uploader);
  }

  const changes: RowChange[] = [];
  const convert = makeConverter(rows);
  for (const drafted of draft.drafted) {
    const { table, id, change, unseen, isAddedAgain } = drafted;
    const isNews = !isUnchanged(drafted);
    // A change without effect is skipped, but not if the sender can't read the column: an answer that differs for the
    // right value would let anybody guess it.
    if (!isNews && id === change.id && unseen.size === 0 && !isAddedAgain) continue;
    let row: AnyRow | undefined;
    try {
      row = judgeRow(draft, uploader, drafted);
      if (!restores) row = fillInShares(store, draft, uploader, drafted, row);
    } catch (error) {
      const isByHand = change.operation !== 'update' || !isUploadProgress(drafted.before, drafted.after, unseen);
      if (isByHand || !(error instanceof Refusal)) throw error;
      continue;
    }
    if (!isNews || isServersAmount(draft, drafted)) continue;
    const written = { table, id, row: (row as StoredRow<TableName>) ?? null, clientChangeId: change.client_change_id };
    changes.push(...restatePayment(convert, draft, written, drafted));
  }
  // Only after the permissions were checked: these refusals give away amounts.
  if (!restores) judgeConversion(draft);
  judgeSpending(draft);
  judgeTransfers(draft);
  return { draft, changes, refusals: [...putAside, ...replaced] };
};

/** The refusal that the transaction would meet now. Writes nothing. */
export const findRefusal = (
  services: Services,
  userId: string,
  transaction: UploadTransaction,
): Refusal | undefined => {
  const undo = new Error('Only a trial');
  try {
    services.store.transaction(() => {
      judge(services, userId, transaction, makeReader(services, userId), { restores: false, isRepeated: false });
      throw undo;
    });
  } catch (error) {
    if (error instanceof Refusal) return error;
    if (error !== undo) throw error;
  }
  return undefined;
};

/**
 * Applies the transaction. Returns what its sender should be told all the same: single changes that were left out, and
 * working hours that were replaced. Throws a `Refusal` if nothing of it is applied.
 */
export const applyTransaction = (
  services: Services,
  userId: string,
  transaction: UploadTransaction,
  {
    reader = makeReader(services, userId),
    restores = false,
    isRepeated = restores,
    batchId = randomUUID(),
  }: Options = {},
): Refusal[] => {
  const { draft, changes, refusals } = judge(services, userId, transaction, reader, { restores, isRepeated });
  const transactionId = transaction.id === null ? null : String(transaction.id);
  try {
    applyChanges(services, { userId, transactionId, batchId, isRepeated }, changes);
  } catch (error) {
    if (!(error instanceof StillInUseError)) throw error;
    const { table, id } = error.row;
    // The row in use may have been deleted only along with another (a cascade): then that deletion is to blame.
    const change =
      draft.get(table, id)?.change ?? transaction.changes.findLast(({ operation }) => operation === 'delete');
    if (!change) throw error;
    throw new Refusal(RefusalCode.DoesNotFit, 'أُضيف ما يرتبط بهذا السجل في هذه الأثناء.', change);
  }
  return refusals;
};
