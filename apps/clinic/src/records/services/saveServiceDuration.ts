import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createBuildServicePriceQuery } from './createBuildServicePriceQuery';
import { settleService } from './settleService';

type Options = { organizationId: string; serviceId: string; minutes: number; canAdd: boolean; canEdit: boolean };

/** Remembers for the clinic how long appointments for a service take, as far as the member may. */
export const saveServiceDuration = (
  db: Kysely<ClinicDatabase>,
  { organizationId, serviceId, minutes, canAdd, canEdit }: Options,
): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    const settled = await createBuildServicePriceQuery(organizationId, serviceId)(transaction).executeTakeFirst();
    if (settled ? !canEdit : !canAdd) return;
    await settleService(transaction, { organizationId, serviceId }, { default_duration_minutes: minutes });
  });
