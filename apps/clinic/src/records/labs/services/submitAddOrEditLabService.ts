import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { type ColumnValues, type EditedColumns, storedColumns } from '#/library/data/storedColumns';
import { insertPendingCategory, type PendingCategory } from '#/records/services/form/pendingCategory';
import { createId } from '#/utils/createId';
import { readAmount } from '#/utils/evaluateExpression';
import { storedText } from '#/utils/storedText';
import { type PendingLab, submitAddOrEditLab } from '../lab/submitAddOrEditLab';
import { type LabServiceItem, readLabServiceItem } from './labServiceItem';

/** The columns that the form edits. */
const LAB_SERVICE_COLUMNS = {
  name: storedText,
  description: storedText,
  default_amount: readAmount,
  default_currency: storedText,
  category_id: storedText,
  unit: storedText,
} satisfies EditedColumns<'lab_services'>;

export type LabServiceValues = ColumnValues<typeof LAB_SERVICE_COLUMNS>;

type Options = {
  /** Missing values are not written. */
  values: LabServiceValues;
  /** The service to edit; none for a new one. Its lab can't be changed later. */
  labServiceId?: string | null;
  labId?: string | null;
  organizationId: string;
  /** Stored only if they are still the chosen ones. */
  newCategory?: PendingCategory | null;
  newLab?: PendingLab | null;
  /** The country of the new lab's phone numbers without a calling code. */
  defaultCountry?: string | null;
};

/**
 * Stores a lab's service, with a new lab and category if they were added in its form, in one database transaction.
 * Returns the service as pickers list it.
 */
export const submitAddOrEditLabService = (
  db: Kysely<ClinicDatabase>,
  { values, labServiceId, labId, organizationId, newCategory, newLab, defaultCountry = null }: Options,
): Promise<LabServiceItem | undefined> =>
  db.transaction().execute(async (transaction) => {
    const now = new Date().toISOString();
    const row = { ...storedColumns(LAB_SERVICE_COLUMNS, values), updated_at: now };
    if (!labServiceId && newLab && newLab.id === labId) {
      await submitAddOrEditLab(transaction, {
        values: newLab.values,
        newLabId: newLab.id,
        organizationId,
        defaultCountry,
      });
    }
    await insertPendingCategory(transaction, {
      table: 'lab_service_categories',
      categoryId: values.category_id,
      newCategory,
      organizationId,
      now,
    });
    if (labServiceId) {
      await transaction.updateTable('lab_services').set(row).where('id', '=', labServiceId).execute();
      return readLabServiceItem(transaction, organizationId, labServiceId);
    }
    const id = createId();
    await transaction
      .insertInto('lab_services')
      .values({
        ...row,
        id,
        lab_id: labId,
        organization_id: organizationId,
        created_at: now,
      } as StoredRow<'lab_services'>)
      .execute();
    return readLabServiceItem(transaction, organizationId, id);
  });
