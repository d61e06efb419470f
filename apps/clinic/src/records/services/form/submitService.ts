import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '../../../utils/createId';
import { type AmountValue, readAmount } from '../../../utils/evaluateExpression';
import { pricingUnitForPrice } from '../unitPricing';
import { insertPendingCategory, type PendingCategory } from './pendingCategory';

export type ServiceFormValues = {
  name: string;
  description?: string | null;
  amount?: AmountValue;
  currency?: string | null;
  unit?: string | null;
  category_id?: string | null;
  /** Stored if it is the chosen one. */
  new_category?: PendingCategory | null;
};

/** Adds a service of the clinic's own, with its price. */
export const submitService = (
  db: Kysely<ClinicDatabase>,
  organizationId: string,
  { name, description, amount, currency, unit, category_id, new_category }: ServiceFormValues,
): Promise<{ id: string }> =>
  db.transaction().execute(async (transaction) => {
    const price = readAmount(amount);
    const id = createId();
    const now = new Date().toISOString();
    const shared = { name, organization_id: organizationId, created_at: now, updated_at: now };
    await insertPendingCategory(transaction, {
      table: 'treatment_type_categories',
      categoryId: category_id,
      newCategory: new_category,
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
        ...shared,
        id: createId(),
        treatment_type_id: id,
        description: description || null,
        amount: price,
        currency: currency || null,
        unit: pricingUnitForPrice(unit, price, currency),
        category_id: category_id || null,
        archived: 0,
      })
      .execute();
    return { id };
  });
