import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Transaction } from 'kysely';
import { createId } from '#/utils/createId';
import { createBuildServicePriceQuery } from './createBuildServicePriceQuery';

type Customization = StoredRow<'treatment_type_organization_customizations'>;
type Service = { organizationId: string; serviceId: string; now?: string };

/**
 * Stores a clinic's own values for a service, such as its price, and returns the id of their row. A service needs only
 * one such row: it is looked up here, because another device may have added it since the form was opened.
 */
export const upsertServiceCustomization = async (
  transaction: Transaction<ClinicDatabase>,
  { organizationId, serviceId, now = new Date().toISOString() }: Service,
  values: Partial<Customization>,
): Promise<string> => {
  const stored = await createBuildServicePriceQuery(organizationId, serviceId)(transaction).executeTakeFirst();
  if (stored) {
    await transaction
      .updateTable('treatment_type_organization_customizations')
      .set({ ...values, updated_at: now })
      .where('id', '=', stored.id)
      .execute();
    return stored.id;
  }
  const row = {
    archived: 0,
    ...values,
    id: createId(),
    treatment_type_id: serviceId,
    organization_id: organizationId,
    created_at: now,
    updated_at: now,
  };
  await transaction
    .insertInto('treatment_type_organization_customizations')
    .values(row as Customization)
    .execute();
  return row.id;
};
