import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { type ColumnValues, type EditedColumns, storedColumns } from '../../../library/data/storedColumns';
import { createId } from '../../../utils/createId';
import { readAmount } from '../../../utils/evaluateExpression';
import { storedText } from '../../../utils/storedText';
import { readServiceItem, type ServiceItem } from '../list/serviceItem';
import { pricingUnitForPrice } from '../unitPricing';
import { insertPendingCategory, type PendingCategory } from './pendingCategory';

/** What the form edits of a service, but for its name, which is kept in two tables. */
const SERVICE_COLUMNS = {
  description: storedText,
  amount: readAmount,
  currency: storedText,
  unit: storedText,
  category_id: storedText,
} satisfies EditedColumns<'treatment_type_organization_customizations'>;

export type ServiceFormValues = ColumnValues<typeof SERVICE_COLUMNS> & {
  name: string;
  /** Stored if it is the chosen one. */
  new_category?: PendingCategory | null;
};

/** Adds a service of the clinic's own, with its price, and gives it as it is chosen from a list. */
export const submitService = (
  db: Kysely<ClinicDatabase>,
  organizationId: string,
  { name, new_category: newCategory, ...values }: ServiceFormValues,
): Promise<ServiceItem | undefined> =>
  db.transaction().execute(async (transaction) => {
    const columns = storedColumns(SERVICE_COLUMNS, values);
    const id = createId();
    const now = new Date().toISOString();
    const shared = { name, organization_id: organizationId, created_at: now, updated_at: now };
    await insertPendingCategory(transaction, {
      table: 'treatment_type_categories',
      categoryId: values.category_id,
      newCategory,
      organizationId,
      now,
    });
    await transaction
      .insertInto('treatment_types')
      .values({ ...shared, id })
      .execute();
    await transaction
      .insertInto('treatment_type_organization_customizations')
      .values({
        ...columns,
        ...shared,
        id: createId(),
        treatment_type_id: id,
        unit: pricingUnitForPrice(columns.unit, columns.amount, columns.currency),
        archived: 0,
      })
      .execute();
    return readServiceItem(transaction, organizationId, id);
  });
