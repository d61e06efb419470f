/*
 * Writes the chairs and categories of a draft to the clinic's tables and returns which row now
 * belongs to which entry. Both kinds go through `saveEntries` in one transaction, so a failure in
 * either undoes both. `stored` links entries to rows from one save to the next: with it a repeated
 * save updates a row, without it the entry counts as new.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely, Transaction } from 'kysely';
import { saveExpenseCategory } from '#/records/money/expenseCategories/expenseCategoryWrites';
import { saveChair } from '#/records/schedules/chairs/chairWrites';
import type { ChairEntry, ResourcesDraft, StoredEntries } from './resourcesDraft';

type Kind = 'chairs' | 'expense_categories';
const SAVE = { chairs: saveChair, expense_categories: saveExpenseCategory };

/** Whether something was booked on the chair, or spent under the category. */
const isUsed = async (transaction: Transaction<ClinicDatabase>, kind: Kind, rowId: string) => {
  const use = await (kind === 'chairs'
    ? transaction.selectFrom('patient_appointments').select('id').where('assigned_chair_id', '=', rowId)
    : transaction.selectFrom('transactions').select('id').where('expense_category_id', '=', rowId)
  ).executeTakeFirst();
  return use !== undefined;
};

type Entries = { organizationId: string; kind: Kind; entries: readonly ChairEntry[]; stored: StoredEntries };

const saveEntries = async (
  transaction: Transaction<ClinicDatabase>,
  { organizationId, kind, entries, stored }: Entries,
): Promise<StoredEntries> => {
  const rows = await transaction
    .selectFrom(kind)
    .where('organization_id', '=', organizationId)
    .select(['id', 'name'])
    .execute();
  // `stored` mixes chairs and categories. Matching it against the rows of this kind leaves out the
  // other kind, and also rows that have been deleted since.
  const own = new Map(Object.entries(stored).filter(([, { rowId }]) => rows.some(({ id }) => id === rowId)));
  const ownRowIds = new Set([...own.values()].map(({ rowId }) => rowId));
  // Names in rows that no entry owns. An entry with such a name is skipped below; if it had a row
  // of its own, that row is then handled like one whose entry was removed.
  const othersNames = new Set(rows.flatMap(({ id, name }) => (ownRowIds.has(id) ? [] : [name])));

  const saved: Record<string, StoredEntries[string]> = {};
  for (const { id, name, hex_color } of entries) {
    if (othersNames.has(name)) continue;
    const before = own.get(id);
    // An unchanged entry keeps its row without a write. For a new entry `before` is undefined, so
    // this is false and `editId` becomes null.
    const isSame = before?.name === name && before.hex_color === hex_color;
    const rowId = isSame
      ? before.rowId
      : await SAVE[kind](transaction, { organizationId, editId: before?.rowId ?? null, name, hex_color });
    saved[id] = { rowId, name, hex_color };
  }
  // Runs after the saves, because an owned row without an entry in `saved` is one that the list no
  // longer holds.
  for (const [id, entry] of own) {
    if (saved[id]) continue;
    // A row in use stays under its old name and colour, and remains linked to its entry, so that a
    // later save can consider it again.
    if (await isUsed(transaction, kind, entry.rowId)) saved[id] = entry;
    else await transaction.deleteFrom(kind).where('id', '=', entry.rowId).execute();
  }
  return saved;
};

type Options = { organizationId: string; draft: ResourcesDraft; savesChairs: boolean; savesCategories: boolean };

/**
 * Adds the chairs and expense categories of the lists whose names the clinic lacks. Rows that belong to an entry are
 * renamed with it, and deleted with it unless they are in use by now.
 */
export const saveOnboardingResources = (
  db: Kysely<ClinicDatabase>,
  { organizationId, draft: { chairs, categories, stored }, savesChairs, savesCategories }: Options,
): Promise<StoredEntries> =>
  db.transaction().execute(async (transaction) => {
    const save = (kind: Kind, entries: readonly ChairEntry[]) =>
      saveEntries(transaction, { organizationId, kind, entries, stored });
    // Spreading `false` adds nothing, so a kind that isn't saved has no entries in the result.
    return {
      ...(savesChairs && (await save('chairs', chairs))),
      ...(savesCategories &&
        (await save(
          'expense_categories',
          categories.filter(({ selected }) => selected),
        ))),
    };
  });
