import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Transaction } from 'kysely';
import { createId } from '#/utils/createId';
import { createBuildServicePriceQuery } from './createBuildServicePriceQuery';

type Customization = StoredRow<'treatment_type_organization_customizations'>;
type Service = { organizationId: string; serviceId: string; now?: string };

/**
 * Stores what a clinic settles for a service, such as its price, and gives the id of the row that holds it. There is one
 * for each service: it is looked for here, since another device may have added it after a form was opened.
 */
export const settleService = async (
  transaction: Transaction<ClinicDatabase>,
  { organizationId, serviceId, now = new Date().toISOString() }: Service,
  values: Partial<Customization>,
): Promise<string> => {
  const settled = await createBuildServicePriceQuery(organizationId, serviceId)(transaction).executeTakeFirst();
  if (settled) {
    await transaction
      .updateTable('treatment_type_organization_customizations')
      .set({ ...values, updated_at: now })
      .where('id', '=', settled.id)
      .execute();
    return settled.id;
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
