import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely, Transaction } from 'kysely';
import { type ColumnValues, type EditedColumns, storedColumns } from '#/library/data/storedColumns';
import { createId } from '#/utils/createId';
import { readAmount } from '#/utils/evaluateExpression';
import { storedText } from '#/utils/storedText';
import { settleService } from '../settleService';
import { pricingUnitForPrice } from '../unitPricing';
import { insertPendingCategory, type PendingCategory } from './pendingCategory';

/** What the form edits of a service. */
const SERVICE_COLUMNS = {
  name: storedText,
  description: storedText,
  amount: readAmount,
  currency: storedText,
  unit: storedText,
  category_id: storedText,
} satisfies EditedColumns<'treatment_type_organization_customizations'>;

type ServiceValues = ColumnValues<typeof SERVICE_COLUMNS>;
export type ServiceFormValues = ServiceValues & {
  /** Stored if it is the chosen one. */
  new_category?: PendingCategory | null;
};

const toColumns = (values: ServiceValues) => {
  const columns = storedColumns(SERVICE_COLUMNS, values);
  return {
    ...columns,
    category_id: columns.category_id ?? null,
    unit: pricingUnitForPrice(columns.unit, columns.amount, columns.currency),
  };
};
type Columns = ReturnType<typeof toColumns>;
const PRICE: readonly string[] = ['amount', 'currency', 'unit'];

/** Without what is as it was when the form was opened: colleagues may have changed it since. A price is one thing. */
const changesOf = (columns: Columns, opened: ServiceValues): Partial<Columns> => {
  const before = toColumns(opened);
  const isKept = (name: string) => name in opened && before[name as 'unit'] === columns[name as 'unit'];
  const isPriceKept = PRICE.every(isKept);
  return Object.fromEntries(
    Object.entries(columns).filter(([name]) => !(PRICE.includes(name) ? isPriceKept : isKept(name))),
  );
};

type Options = {
  /** What is missing is not written; null empties it. */
  values: ServiceValues;
  /** Whatever the form was opened with: the id of the service, unless it is new. */
  initialValues?: ServiceValues & { treatment_type_id?: string | null };
  newCategory?: PendingCategory | null;
  organizationId: string;
};

/**
 * Adds a service of the clinic's own, or changes what the clinic settled for one. A service itself never changes: all
 * clinics may share it.
 */
export const addOrEditService = async (
  transaction: Transaction<ClinicDatabase>,
  { values, initialValues = {}, newCategory, organizationId }: Options,
): Promise<{ treatmentTypeId: string }> => {
  const { treatment_type_id: editedId, ...opened } = initialValues;
  const columns = toColumns(values);
  const now = new Date().toISOString();
  await insertPendingCategory(transaction, {
    table: 'treatment_type_categories',
    categoryId: columns.category_id,
    newCategory,
    organizationId,
    now,
  });
  const serviceId = editedId || createId();
  if (!editedId) {
    await transaction
      .insertInto('treatment_types')
      .values({
        id: serviceId,
        name: columns.name ?? null,
        organization_id: organizationId,
        created_at: now,
        updated_at: now,
      })
      .execute();
  }
  await settleService(transaction, { organizationId, serviceId, now }, editedId ? changesOf(columns, opened) : columns);
  return { treatmentTypeId: serviceId };
};

/** The same for a form that saves one service. */
export const submitAddOrEditService = (db: Kysely<ClinicDatabase>, options: Options) =>
  db.transaction().execute((transaction) => addOrEditService(transaction, options));
