import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely, Transaction } from 'kysely';
import { type ColumnValues, type EditedColumns, storedColumns } from '#/library/data/storedColumns';
import { createId } from '#/utils/createId';
import { readAmount } from '#/utils/evaluateExpression';
import { storedText } from '#/utils/storedText';
import { TakenNameError } from '#/utils/TakenNameError';
import { tidyLine } from '#/utils/tidyLine';
import { createBuildServicesQuery } from '../list/createBuildServicesQuery';
import { createBuildShowPublicQuery, isPublicShown } from '../list/createBuildShowPublicQuery';
import { pricingUnitForPrice } from '../unitPricing';
import { upsertServiceCustomization } from '../upsertServiceCustomization';
import { insertPendingCategory, type PendingCategory } from './pendingCategory';

/** The columns that the form edits. */
const SERVICE_COLUMNS = {
  name: storedText,
  description: storedText,
  amount: readAmount,
  currency: storedText,
  unit: storedText,
  category_id: storedText,
} satisfies EditedColumns<'treatment_type_organization_customizations'>;

export type ServiceValues = ColumnValues<typeof SERVICE_COLUMNS>;
export type ServiceFormValues = ServiceValues & {
  /** Stored only if it is still the chosen one. */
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

/**
 * The columns that differ from those the form was opened with; colleagues may have changed the others since. Amount,
 * currency and unit are saved together.
 */
const changesOf = (columns: Columns, opened: ServiceValues): Partial<Columns> => {
  const before = toColumns(opened);
  const isKept = (name: string) => name in opened && before[name as 'unit'] === columns[name as 'unit'];
  const isPriceKept = PRICE.every(isKept);
  return Object.fromEntries(
    Object.entries(columns).filter(([name]) => !(PRICE.includes(name) ? isPriceKept : isKept(name))),
  );
};

type Options = {
  /** Missing values are not written; null empties the column. */
  values: ServiceValues;
  /** The values that the form was opened with. They have the service's id, unless it is new. */
  initialValues?: ServiceValues & { treatment_type_id?: string | null };
  newCategory?: PendingCategory | null;
  organizationId: string;
};

/**
 * Adds a service to the clinic, or changes the clinic's values for one. The row in `treatment_types` never changes,
 * because all clinics may share it.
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
  await upsertServiceCustomization(
    transaction,
    { organizationId, serviceId, now },
    editedId ? changesOf(columns, opened) : columns,
  );
  return { treatmentTypeId: serviceId };
};

/** Of two services with one name, pickers would take either for it, with its price. */
const refuseTakenName = async (
  transaction: Transaction<ClinicDatabase>,
  { values, initialValues = {}, organizationId }: Options,
) => {
  const name = tidyLine(values.name ?? '');
  // Two offline devices may have added the same name. Both services can still be edited.
  if (!name || name === tidyLine(initialValues.name ?? '')) return;
  const clinic = await createBuildShowPublicQuery(organizationId)(transaction).executeTakeFirst();
  const services = await createBuildServicesQuery(organizationId, isPublicShown(clinic))(transaction).execute();
  const others = services.filter(
    ({ treatment_type_id: id, display_name }) =>
      id !== initialValues.treatment_type_id && tidyLine(display_name ?? '') === name,
  );
  if (others.length === 0) return;
  throw new TakenNameError(
    others.every(({ archived }) => archived)
      ? 'توجد خدمة مؤرشفة بهذا الاسم، ويمكن إلغاء أرشفتها'
      : 'توجد خدمة بهذا الاسم',
  );
};

/** `addOrEditService` in a transaction of its own. Throws a `TakenNameError` if another service has the same name. */
export const submitAddOrEditService = (db: Kysely<ClinicDatabase>, options: Options) =>
  db.transaction().execute(async (transaction) => {
    await refuseTakenName(transaction, options);
    return addOrEditService(transaction, options);
  });
