/*
 * Saves a service's default duration for a clinic, with the permission check and the write in one
 * transaction.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createBuildServicePriceQuery } from './createBuildServicePriceQuery';
import { upsertServiceCustomization } from './upsertServiceCustomization';

type Options = { organizationId: string; serviceId: string; minutes: number; canAdd: boolean; canEdit: boolean };

/** Stores a service's default duration of appointments, if the member has the right to. */
export const saveServiceDuration = (
  db: Kysely<ClinicDatabase>,
  { organizationId, serviceId, minutes, canAdd, canEdit }: Options,
): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    const settled = await createBuildServicePriceQuery(organizationId, serviceId)(transaction).executeTakeFirst();
    // An existing row needs `canEdit`, a missing one `canAdd`: with `canAdd` alone, a member can
    // create the row but not change it later. A refusal resolves normally, with nothing written.
    if (settled ? !canEdit : !canAdd) return;
    await upsertServiceCustomization(transaction, { organizationId, serviceId }, { default_duration_minutes: minutes });
  });
