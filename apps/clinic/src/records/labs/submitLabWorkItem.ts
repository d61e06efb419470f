import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { type EditedColumns, type StoredValues, storedColumns } from '#/library/data/storedColumns';
import { createLogger } from '#/library/logging/createLogger';
import { renewConversions } from '#/records/money/renewConversions';
import { createId } from '#/utils/createId';
import { readAmount } from '#/utils/evaluateExpression';
import { storedText } from '#/utils/storedText';
import { UserFacingError } from '#/utils/UserFacingError';

const logger = createLogger('submitLabWorkItem');

/** The columns that the form edits. */
export const LAB_WORK_COLUMNS = {
  lab_service_id: storedText,
  lab_id: storedText,
  name: storedText,
  notes: storedText,
  amount: readAmount,
  currency: storedText,
} satisfies EditedColumns<'lab_work_items'>;

type Options = {
  /** Missing values are not written; a new item needs a name. */
  values: StoredValues<typeof LAB_WORK_COLUMNS>;
  /** The item to edit; none for a new one. */
  labWorkItemId?: string | null;
  /** The treatment of a new item. */
  treatmentId: string;
  /** Also changes the pricing of the item's service to "per tooth". */
  adoptToothPricing?: boolean;
  defaultCurrency: string;
  /** Keeps the stored cost of an existing item. */
  keepCost?: boolean;
};

export const LAB_WORK_GONE_ERROR = 'لم تُحفظ التعديلات: حُذف هذا العمل المخبري في هذه الأثناء، أو لم يعد متاحًا لك.';

/** Adds lab work to a treatment, or edits it. */
export const submitLabWorkItem = async (
  db: Kysely<ClinicDatabase>,
  { values, labWorkItemId, treatmentId, adoptToothPricing = false, defaultCurrency, keepCost = false }: Options,
): Promise<{ labWorkItemId: string }> => {
  if ((!labWorkItemId || values.name !== undefined) && !values.name?.trim()) throw new Error('Lab work needs a name');
  const now = new Date().toISOString();
  const { amount, currency, ...columns } = storedColumns(LAB_WORK_COLUMNS, values);
  const hasCost = amount !== undefined || currency !== undefined;
  const cost = { amount: amount ?? 0, currency: currency || defaultCurrency };

  if (labWorkItemId) {
    await db.transaction().execute(async (transaction) => {
      const stored = await transaction
        .selectFrom('lab_work_items')
        .select(['id', 'amount', 'currency'])
        .where('id', '=', labWorkItemId)
        .executeTakeFirst();
      if (!stored) throw new UserFacingError(LAB_WORK_GONE_ERROR);
      await transaction
        .updateTable('lab_work_items')
        .set({ ...columns, ...(hasCost && !keepCost && cost), updated_at: now })
        .where('id', '=', labWorkItemId)
        .execute();
      await renewConversions(transaction, 'lab_work_items', [stored]);
    });
    return { labWorkItemId };
  }

  const id = createId();
  await db
    .insertInto('lab_work_items')
    .values({
      ...columns,
      ...cost,
      id,
      treatment_id: treatmentId,
      status: 'to_be_sent_to_lab',
      created_at: now,
      updated_at: now,
    } as StoredRow<'lab_work_items'>)
    .execute();
  if (adoptToothPricing && values.lab_service_id) await priceByTooth(db, values.lab_service_id);
  return { labWorkItemId: id };
};

/** Only logs a failure, because the item is saved already. */
const priceByTooth = async (db: Kysely<ClinicDatabase>, labServiceId: string) => {
  try {
    await db
      .updateTable('lab_services')
      .set({ unit: 'tooth', updated_at: new Date().toISOString() })
      .where('id', '=', labServiceId)
      .execute();
  } catch (error) {
    logger.error('Failed to switch the lab service to per-tooth pricing', error);
  }
};
