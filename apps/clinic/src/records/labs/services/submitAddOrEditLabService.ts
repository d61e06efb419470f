import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '../../../utils/createId';
import { type AmountValue, readAmount } from '../../../utils/evaluateExpression';
import { storedTexts } from '../../../utils/storedTexts';
import { insertPendingCategory, type PendingCategory } from '../../services/form/pendingCategory';
import { type PendingLab, submitAddOrEditLab } from '../lab/submitAddOrEditLab';

type Text = string | null | undefined;

/** What the form edits of a lab's service. */
export type LabServiceValues = {
  name?: Text;
  description?: Text;
  default_amount?: AmountValue;
  default_currency?: Text;
  category_id?: Text;
  unit?: Text;
};

type Options = {
  /** What is missing is not written. */
  values: LabServiceValues;
  /** None for a new service, which is the lab's for good. */
  labServiceId?: string | null;
  labId?: Text;
  organizationId: string;
  /** Stored if they are the chosen ones. */
  newCategory?: PendingCategory | null;
  newLab?: PendingLab | null;
  defaultCountry: string | null;
};

const TEXTS = ['name', 'description', 'default_currency', 'category_id', 'unit'] as const;

/** Stores a service of a lab, and what was named for it on the way: all of it, or nothing. */
export const submitAddOrEditLabService = (
  db: Kysely<ClinicDatabase>,
  { values, labServiceId, labId, organizationId, newCategory, newLab, defaultCountry }: Options,
): Promise<{ labServiceId: string }> =>
  db.transaction().execute(async (transaction) => {
    const now = new Date().toISOString();
    const row = {
      ...storedTexts(values, TEXTS),
      ...(values.default_amount !== undefined && { default_amount: readAmount(values.default_amount) }),
      updated_at: now,
    } as Partial<StoredRow<'lab_services'>>;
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
      return { labServiceId };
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
    return { labServiceId: id };
  });
