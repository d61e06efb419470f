import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '../../utils/createId';
import { createBuildServicePriceQuery } from './createBuildServicePriceQuery';

type Options = { organizationId: string; serviceId: string; minutes: number; canAdd: boolean; canEdit: boolean };

/** Remembers for the clinic how long appointments for a service take, as far as the member may. */
export const saveServiceDuration = (
  db: Kysely<ClinicDatabase>,
  { organizationId, serviceId, minutes, canAdd, canEdit }: Options,
): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    const now = new Date().toISOString();
    const settled = await createBuildServicePriceQuery(organizationId, serviceId)(transaction).executeTakeFirst();
    if (settled && canEdit) {
      await transaction
        .updateTable('treatment_type_organization_customizations')
        .set({ default_duration_minutes: minutes, updated_at: now })
        .where('id', '=', settled.id)
        .execute();
    }
    if (!settled && canAdd) {
      const row = {
        id: createId(),
        treatment_type_id: serviceId,
        organization_id: organizationId,
        default_duration_minutes: minutes,
        archived: 0,
        created_at: now,
        updated_at: now,
      };
      await transaction
        .insertInto('treatment_type_organization_customizations')
        .values(row as StoredRow<'treatment_type_organization_customizations'>)
        .execute();
    }
  });
